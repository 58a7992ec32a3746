#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"

// The logo on top of a window: large by itself, or small beside a second picture.
class HeaderBlockController : public Component {
 public:
  REFLECT(HeaderBlockController, _bigLogoImage, _smallLogoImage, _topImage)
  void Setup(const Asset<Texture>& logo, const Asset<Texture>& topImage);

 private:
  Ref<Image> _bigLogoImage, _smallLogoImage, _topImage;
};

// The text in Hindi. Its font has no Latin letters, so the company's name stands beside it, in another.
class HindiBlockController : public Component {
 public:
  REFLECT(HindiBlockController, shortCompanyNameBlock, longCompanyNameBlock, shortCompanyNameTextView,
          longCompanyNameTextView)
  void SetCompanyName(const std::string& companyName);

 private:
  Ref<Node> shortCompanyNameBlock, longCompanyNameBlock;
  Ref<Label> shortCompanyNameTextView, longCompanyNameTextView;
};

// Turns the authored text of the label on its node into the encoding of the Hindi font.
class HindiGlyph : public Component {
 public:
  REFLECT(HindiGlyph)
  void OnCreate() override;
};
