#pragma once
#include <string>
#include <vector>

#include "engine/reflect/reflect.h"

// What the windows of consent say in one language. Its getters give texts ready to be drawn from left to right; those
// in Hindi still need the encoding of their font.
struct UserConsentLanguage {
  static constexpr auto PlaceholderCompany = "<companyname>";
  static constexpr auto ArabicIso = "ar", ThaiIso = "th", HebrewIso = "iw-IL", HindiIso = "hi";

  std::string languageIso;
  std::string GDPRDescription, GDPRAcceptButton, GDPRHeader, GDPRTermsButton, GDPRPrivacyButton;
  std::string PrivacySettingsTitle, ConsentSettingsButton, DataCollectionToggle, BackButton;
  std::string AdsInfo, AdsPersonal, AdsPersonalInfo, AdsCounting, AdsCountingInfo, AdsSave;
  REFLECT(UserConsentLanguage, languageIso, GDPRDescription, GDPRAcceptButton, GDPRHeader, GDPRTermsButton,
          GDPRPrivacyButton, PrivacySettingsTitle, ConsentSettingsButton, DataCollectionToggle, BackButton, AdsInfo,
          AdsPersonal, AdsPersonalInfo, AdsCounting, AdsCountingInfo, AdsSave)

  bool IsArabic() const { return languageIso == ArabicIso; }
  bool IsHebrew() const { return languageIso == HebrewIso; }
  bool IsHindi() const { return languageIso == HindiIso; }
  bool IsThai() const { return languageIso == ThaiIso; }
  bool GoesOverflow() const { return IsArabic() || IsHebrew(); }  // only its own line breaks end lines

  std::string Description(const std::string& companyName) const;
  std::string Rtl(const std::string& text, const std::string& fallback = "") const;
  std::string Header() const { return Rtl(GDPRHeader); }
  std::string Accept() const { return Rtl(GDPRAcceptButton); }
  std::string Terms() const { return Rtl(GDPRTermsButton); }
  std::string Privacy() const { return Rtl(GDPRPrivacyButton); }
  std::string PrivacySettings() const { return Rtl(PrivacySettingsTitle, "Privacy Settings"); }
  std::string ConsentSettings() const { return Rtl(ConsentSettingsButton, "Consent Settings"); }
  std::string DataCollection() const { return Rtl(DataCollectionToggle, "Allow data collection"); }
  std::string Back() const { return Rtl(BackButton, "Back"); }
  std::string PrivacySettingsPlain() const;
  static std::string FallbackIso(const std::string& languageIso);  // the language alone

 private:
  std::string ArabicDescription(const std::string& companyName) const;
};

// The texts of consent in the player's language, or in English.
class UserConsentLocalization {
 public:
  static constexpr auto EnglishIso = "en-US";
  std::vector<UserConsentLanguage> localizations;
  REFLECT(UserConsentLocalization, localizations)

  void UseDeviceLanguage();
  static std::string GetLanguageIso();               // the device's, such as "de-at"; Hebrew is "iw"
  void SetLanguage(const std::string& languageIso);  // throws when there is none like it
  const std::string& CurrentLanguageIso() const { return currentLanguage_; }
  const UserConsentLanguage& GetLocalization() const;

  // Captions of links may take two lines where they are long.
  std::string GetGDPRTermsButtonTextLocalized() const { return InTwoLines(GetLocalization().Terms()); }
  std::string GetGDPRPrivacyButtonTextLocalized() const { return InTwoLines(GetLocalization().Privacy()); }
  std::string GetTermsLinkText() const { return OneLine(GetLocalization().Terms()); }
  std::string GetPrivacyLinkText() const { return OneLine(GetLocalization().Privacy()); }
  static std::string OneLine(std::string text);

 private:
  const UserConsentLanguage* Find(const std::string& languageIso) const;
  static std::string InTwoLines(const std::string& text);
  std::string currentLanguage_ = "en-us";
};
