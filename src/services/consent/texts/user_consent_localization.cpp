/*
 * Picks the texts for the player's language and gets them ready to draw. UseDeviceLanguage asks
 * the platform, turns to English when nothing fits, and hands the code to SetLanguage, which keeps
 * the code of the entry it finds; GetLocalization looks that entry up anew at each call. The
 * entry's own methods then trim its texts and turn those in Arabic and Hebrew. Both SetLanguage
 * and GetLocalization throw when no entry fits, so the list needs an English one.
 */
#include "services/consent/texts/user_consent_localization.h"

#include "core/util/strings.h"
#include "engine/assets/asset.h"
#include "engine/platform/locale.h"
#include "engine/ui/markup.h"
#include "services/consent/consent_log.h"
#include "services/consent/texts/text_rtl_converter.h"
#include "services/consent/ucm_config.h"

template struct RegisteredSettings<UserConsentLocalization>;

namespace {
// In the order in which it is seen, so that the company's name can stand in it.
constexpr auto kHebrewCompany = "Velko Games";
constexpr auto kHebrewDescription =
    "ינא ,וז היצקילפאב שומיש ידי לע\n"
    "שומישה יאנתל יתמכסה תא עיבמ\n"
    "רשאמו Velko Games לש\n"
    ".תויטרפה תוינידמ תא יתארקש";
}  // namespace

// ---- one language ----
std::string UserConsentLanguage::Rtl(const std::string& text, const std::string& fallback) const {
  const std::string trimmed = Trimmed(text);
  // A blank text counts as missing. The fallback isn't turned, so it must be given in the order in
  // which it is drawn.
  if (trimmed.empty()) return fallback;
  return IsArabic()   ? TextRtlConverter::ShapeArabic(trimmed)
         : IsHebrew() ? TextRtlConverter::SwitchRTL(trimmed)
                      : trimmed;
}
std::string UserConsentLanguage::FallbackIso(const std::string& languageIso) {
  return Lowered(languageIso.substr(0, languageIso.find('-')));
}
std::string UserConsentLanguage::PrivacySettingsPlain() const {
  const std::string title = Trimmed(PrivacySettingsTitle);
  return title.empty() ? "Privacy Settings" : title;
}
std::string UserConsentLanguage::Description(const std::string& companyName) const {
  // GDPRDescription isn't used for Hebrew. This text is already turned, and SwitchRTL would turn
  // it back.
  if (IsHebrew()) return Replaced(kHebrewDescription, kHebrewCompany, companyName);
  if (IsArabic()) return ArabicDescription(companyName);
  return Trimmed(Replaced(GDPRDescription, PlaceholderCompany, companyName));
}

// The label can't wrap a text whose end comes first. It is cut where the company's name begins and at the first TAH,
// and its lines change places.
std::string UserConsentLanguage::ArabicDescription(const std::string& companyName) const {
  constexpr std::u32string_view kTah = U"\u0637\ufec1\ufec2\ufec3\ufec4";  // alone or joined
  constexpr std::size_t kLongName = 12;
  auto text = LettersOf(TextRtlConverter::ShapeArabic(Replaced(GDPRDescription, PlaceholderCompany, companyName)));
  // The left part of the turned text is read last. The break goes one letter ahead of the match,
  // so that the blank before a name moves down with it; a match at 0 has nothing ahead of it and
  // is left alone.
  const auto cutBefore = [&](std::u32string_view letters) {
    if (const auto at = text.find_first_of(letters); at != text.npos && at > 0) text.insert(at - 1, 1, U'\n');
  };
  const std::u32string company = LettersOf(companyName);
  if (!company.empty()) cutBefore(company.substr(0, 1));
  if (company.size() >= kLongName) text.insert(text.rfind(company.back()) + 1, 1, U'\n');
  cutBefore(kTah);
  std::u32string turned;
  // What is read first stands last, so each line is put ahead of those before it: C, B, A becomes
  // A, B, C. The description should have no line breaks of its own: ShapeArabic keeps those in
  // reading order, and they would be turned here.
  for (const auto line : std::views::split(text, U'\n'))
    turned = std::u32string(line.begin(), line.end()) + U'\n' + turned;
  return Trimmed(Utf8(turned));
}

// ---- all of them ----
std::string UserConsentLocalization::GetLanguageIso() {
  std::string language = Locale::Language();
  if (language.empty()) return "";
  if (Lowered(language) == "he") language = "iw";  // the texts keep the older code
  const std::string country = Locale::Country();
  return Lowered(country.empty() ? language : language + "-" + country);
}

void UserConsentLocalization::UseDeviceLanguage() {
  const std::string device = GetLanguageIso();
  if (!device.empty() && !Find(device)) ConsentLog::Error("Can't find language with iso {}!", device);
  SetLanguage(Find(device) ? device : EnglishIso);
}
const UserConsentLanguage* UserConsentLocalization::Find(const std::string& languageIso) const {
  const auto by = [&](auto property) {
    return std::ranges::find(localizations, property(languageIso),
                             [&](const UserConsentLanguage& l) { return property(l.languageIso); });
  };
  // Two passes, so that a full match wins wherever it stands: with pt-PT listed before pt-BR,
  // pt-br finds the second, while pt-ao matches by language alone and takes the first.
  auto found = by(&Lowered);
  if (found == localizations.end()) found = by(&UserConsentLanguage::FallbackIso);
  return found == localizations.end() ? nullptr : &*found;
}
void UserConsentLocalization::SetLanguage(const std::string& languageIso) {
  const auto* found = Find(languageIso);
  if (!found) throw std::runtime_error("there are no texts of consent in \"" + languageIso + "\"");
  // Keeps the code of the entry, not the one asked for: de-at may end as de-de. A pointer from
  // Find would become invalid when localizations grows, so it isn't stored.
  currentLanguage_ = Lowered(found->languageIso);
}
const UserConsentLanguage& UserConsentLocalization::GetLocalization() const {
  if (const auto* found = Find(currentLanguage_)) return *found;
  throw std::runtime_error("there are no texts of consent in \"" + currentLanguage_ + "\"");
}

std::string UserConsentLocalization::InTwoLines(const std::string& text) {
  constexpr std::size_t kLongCaption = 18;
  const auto space = text.rfind(' ');
  // Counts letters, not bytes. "Terms and Conditions" has 20 and breaks before its last word.
  if (LettersOf(text).size() < kLongCaption || space == text.npos) return text;
  return Trimmed(text.substr(0, space) + "\n" + text.substr(space + 1));
}
std::string UserConsentLocalization::OneLine(std::string text) {
  std::erase(text, '\r');
  std::ranges::replace(text, '\n', ' ');
  return Trimmed(text);
}
