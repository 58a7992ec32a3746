/*
 * Fills the parts that the consent windows share: the pictures on top, the company's name beside
 * the Hindi text, and labels whose authored text needs the Hindi encoding.
 */
#include "services/consent/windows/window_blocks.h"

#include "engine/scene/node.h"
#include "engine/ui/markup.h"
#include "services/consent/texts/unicode_to_kruti.h"

template struct Registered<HeaderBlockController>;
template struct Registered<HindiBlockController>;
template struct Registered<HindiGlyph>;

void HeaderBlockController::Setup(const Asset<Texture>& logo, const Asset<Texture>& topImage) {
  // A logo alone is shown large; a top image without a logo shows nothing.
  const bool hasBoth = logo && topImage;
  _bigLogoImage->GetNode().SetActive(logo && !topImage);
  _smallLogoImage->GetNode().SetActive(hasBoth);
  _topImage->GetNode().SetActive(hasBoth);
  _bigLogoImage->texture = _smallLogoImage->texture = logo;
  _topImage->texture = topImage;
}

void HindiBlockController::SetCompanyName(const std::string& companyName) {
  constexpr std::size_t kLongName = 12;
  // Counted in letters, not bytes: 11 take the short block, 12 the long one. The other block is
  // not hidden here.
  const bool isLong = LettersOf(companyName).size() >= kLongName;
  (isLong ? longCompanyNameBlock : shortCompanyNameBlock)->SetActive(true);
  (isLong ? longCompanyNameTextView : shortCompanyNameTextView)->SetText(companyName);
}

// Converts once, at creation; text set on the label later is not converted here.
void HindiGlyph::OnCreate() {
  auto* label = Get<Label>();
  label->SetText(UnicodeToKruti::Convert(label->Text()));
}
