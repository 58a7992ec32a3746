#pragma once
#include "core/gui/button_audio_reactor.h"
#include "core/singletons/settings_singleton.h"

// Where the texts on the player's rights are to be read: web addresses, or pages that come with the game.
struct LegalLinks : SettingsSingleton<LegalLinks> {
  std::string privacyPolicyLink, termsOfUseLink;
  REFLECT(LegalLinks, privacyPolicyLink, termsOfUseLink)
  static bool Open(const std::string& link);
};

// Opens the links "PrivacyPolicy" and "TermsOfUse" in the text on its node.
class TextLinksReactor : public Component, public PointerTarget {
 public:
  static inline Event<UISoundType> LinkClicked;
  REFLECT(TextLinksReactor, _soundType)
  void OnPointerUp(Vec2 point) override { point_ = point; }
  void OnClick() override;

 private:
  UISoundType _soundType = UISoundType::Button;
  Vec2 point_;
};
