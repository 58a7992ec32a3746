/*
 * Checks the texts of the consent window: the conversion of Hindi for its font, the turning and
 * joining of right-to-left scripts, the choice of language, and the last touches on descriptions
 * and captions.
 */
#include "engine/assets/asset.h"
#include "services/consent/texts/text_rtl_converter.h"
#include "services/consent/texts/unicode_to_kruti.h"
#include "services/consent/texts/user_consent_localization.h"

namespace {
TEST(ConsentTexts, HindiGetsTheLettersOfItsFont) {
  // The short i goes before its consonant, even before a whole cluster (fd, fLd), and an r that
  // opens a cluster moves behind it as Z. Of two single quotes the first opens and the second
  // closes.
  const std::pair<const char*, const char*> cases[] = {
      {"'abc'", "^abc*"}, {"'", "^"},    {"\"a\"", "ßaÞ"}, {"कि", "fd"}, {"स्कि", "fLd"}, {"कर्म", "deZ"},
      {"र्क", "j~d"},      {"त्त्व", "Ùo"}, {"ज्ञान", "Kku"},  {"१०", "ƒå"}, {"क्या", "D;k"}, {"वर्षों", "o\"kksaZ"}};
  for (const auto& [text, expected] : cases) EXPECT_EQ(UnicodeToKruti::Convert(text), expected) << text;
}

TEST(ConsentTexts, TurnRoundByLetters) {
  EXPECT_EQ(TextRtlConverter::SwitchRTL("abc def"), "fed cba");
  EXPECT_EQ(TextRtlConverter::SwitchRTL("אב\nג"), "ג\nבא");
  EXPECT_EQ(TextRtlConverter::SwitchRTL(""), "");
}

TEST(ConsentTexts, ArabicLettersJoin) {
  // The output is in display order, last letter first. Joining depends on the neighbours: after
  // dal, beh stands alone as FE8F, and lam with alef becomes the one glyph FEFC. The vowel mark
  // falls away, digits and Latin words keep their direction, and lines keep their order, unlike in
  // SwitchRTL.
  const std::pair<const char*, const char*> cases[] = {{"بب", "\uFE90\uFE91"},
                                                       {"دب", "\uFE8F\uFEA9"},
                                                       {"سلام", "\uFEE1\uFEFC\uFEB3"},
                                                       {"بَ", "\uFE8F"},
                                                       {"ب 12 (ب) a b", "a b (\uFE8F) ١٢ \uFE8F"},
                                                       {"ب\nد", "\uFE8F\n\uFEA9"}};
  for (const auto& [text, expected] : cases) EXPECT_EQ(TextRtlConverter::ShapeArabic(text), expected) << text;
}

TEST(ConsentTexts, FollowTheLanguageOfTheDevice) {
  auto texts = *Asset<UserConsentLocalization>("settings/UserConsentLocalization.json");
  const auto use = [&](const char* locale) {
    ::setenv("LC_ALL", locale, 1);
    texts.UseDeviceLanguage();
    return texts.GetLocalization().languageIso;
  };
  EXPECT_EQ(use("pt_BR.UTF-8"), "pt-PT");
  // Hebrew is found under iw, its older code. The region needn't match, and a language without
  // texts ends at en-US.
  EXPECT_EQ(use("he_IL.UTF-8"), "iw-IL");
  EXPECT_EQ(use("ar_EG.UTF-8"), "ar");
  EXPECT_EQ(use("ja_JP.UTF-8"), "en-US");
  EXPECT_EQ(use("C"), "en-US");
  // Asked for by name, a missing language is an error and gets no fallback.
  EXPECT_THROW(texts.SetLanguage("ja"), std::runtime_error);
}

TEST(ConsentTexts, FillInTheCompanyAndCutLongCaptions) {
  UserConsentLanguage language{.languageIso = "en-US", .GDPRDescription = " <companyname>, <companyname> "};
  EXPECT_EQ(language.Description("Us"), "Us, Us");
  EXPECT_EQ(language.PrivacySettings(), "Privacy Settings");
  language.GDPRTermsButton = "Terms of use";
  language.GDPRPrivacyButton = "Our long privacy policy";
  UserConsentLocalization texts;
  texts.localizations = {language};
  EXPECT_EQ(texts.GetGDPRTermsButtonTextLocalized(), "Terms of use");
  // The break takes the place of a space, so no letter is lost.
  EXPECT_EQ(texts.GetGDPRPrivacyButtonTextLocalized(), "Our long privacy\npolicy");
}
}  // namespace
