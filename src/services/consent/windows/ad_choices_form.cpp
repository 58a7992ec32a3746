/*
 * Shows two toggles on what ads may know and keeps the answer as four digits in the main
 * preferences, under the key of FirebaseConsentManager. OnEnable fills the form from that string,
 * without an Initialize from outside; Save writes it back and closes. A form that goes away by
 * another path stores nothing.
 */
#include "services/consent/windows/ad_choices_form.h"

#include "engine/platform/preferences.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "services/consent/firebase_consent_manager.h"
#include "services/consent/user_consent_manager.h"

template struct Registered<AdChoicesForm>;

namespace {
constexpr auto kPurposes = FirebaseConsentManager::PurposesKey;
constexpr std::size_t kCounting = 0, kPersonal = 3;  // the first and the fourth purpose
}  // namespace

Ref<AdChoicesForm> AdChoicesForm::Open() {
  return World::Current().Instantiate(*Asset<Template>("templates/consent/ad-choices.json")).Get<AdChoicesForm>();
}

void AdChoicesForm::OnEnable() {
  WriteTexts();
  const std::string purposes = Preferences::Main().GetString(kPurposes, "0000");
  // A stored string may be shorter than four digits, so its length is checked before a digit is
  // read: "1" ticks counting and leaves personal off.
  countingToggle->SetOn(purposes.size() > kCounting && purposes[kCounting] == '1');
  personalToggle->SetOn(purposes.size() > kPersonal && purposes[kPersonal] == '1');
  Listen(saveButton->clicked, &AdChoicesForm::Save);
  // There is no cancelling here: Escape leaves the form open.
  Appear(saveButton.Get(), false);
}
void AdChoicesForm::WriteTexts() {
  const auto& language = UserConsentManager::Instance().Localization().GetLocalization();
  const auto script = ScriptOf(language);
  Write(*title, language.ConsentSettings(), script);
  Write(*info, language.Rtl(language.AdsInfo), script);
  Write(*personalText, language.Rtl(language.AdsPersonal), script);
  Write(*personalInfo, language.Rtl(language.AdsPersonalInfo), script);
  Write(*countingText, language.Rtl(language.AdsCounting), script);
  Write(*countingInfo, language.Rtl(language.AdsCountingInfo), script);
  Write(*saveText, language.Rtl(language.AdsSave), script);
  if (!script.isRightToLeft) return;
  for (const auto& [toggle, texts] : {std::pair(personalToggle, std::array{personalText, personalInfo}),
                                      std::pair(countingToggle, std::array{countingText, countingInfo})}) {
    for (const auto& text : texts) Mirror(*text);
    Mirror(*toggle);
  }
}

void AdChoicesForm::Save() {
  // Starting from zeros keeps the second and third digits at '0' whatever was stored before; both
  // toggles on give "1001".
  std::string purposes = "0000";
  if (countingToggle->IsOn()) purposes[kCounting] = '1';
  if (personalToggle->IsOn()) purposes[kPersonal] = '1';
  Preferences::Main().SetString(kPurposes, purposes);
  Preferences::Main().Flush();
  Close();
}
