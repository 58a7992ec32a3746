/*
 * Answers for the consent platform on this computer: an update sets a flag, and from then on the
 * status is read from whether the purposes key exists in the preferences.
 */
#include "services/consent/consent_platform.h"

#include "core/util/outside_service.h"
#include "engine/platform/preferences.h"
#include "services/consent/firebase_consent_manager.h"
#include "services/consent/windows/ad_choices_form.h"

std::unique_ptr<IConsentPlatform> IConsentPlatform::current = std::make_unique<LocalConsentPlatform>();

Task<> LocalConsentPlatform::UpdateConsentInformation() {
  // A refusal throws before the flag is set, so the status stays as it was.
  if (!co_await Outside::Ask(OutsideService::Consent)) throw std::runtime_error("the platform refuses");
  isUpdated_ = true;
}
CmpConsentStatus LocalConsentPlatform::ConsentStatus() const {
  if (!isUpdated_) return CmpConsentStatus::Unknown;
  // Presence counts, not content: a stored string of refusals is Obtained too.
  const bool isAnswered = Preferences::Main().Has(FirebaseConsentManager::PurposesKey);
  return isAnswered ? CmpConsentStatus::Obtained : CmpConsentStatus::Required;
}
Task<> LocalConsentPlatform::LoadForm() {
  if (!co_await Outside::Ask(OutsideService::Consent)) throw std::runtime_error("the platform has no form");
}
Task<> LocalConsentPlatform::ShowForm() {
  const auto form = AdChoicesForm::Open();
  co_await Until([=] { return !form; });
}
void LocalConsentPlatform::Reset() {
  // Both go together: the status is Unknown until the next update, and Required after it.
  isUpdated_ = false;
  Preferences::Main().Delete(FirebaseConsentManager::PurposesKey);
  Preferences::Main().Flush();
}
