/*
 * Runs the consent flow and holds the loading until the sender reports the consent resolved. The
 * end of the flow leads to OnFlowFinished, which applies the answer, has the buffered events sent
 * and then listens for changes, so that a later answer takes the same way through ApplyConsent.
 */
#include "app/loader/steps/user_consent_loading_step.h"

#include "engine/scene/services.h"
#include "engine/time/waits.h"
#include "services/ads/max_advertising_service_implementor.h"
#include "services/consent/user_consent_manager.h"

template struct Registered<UserConsentLoadingStep>;

void UserConsentLoadingStep::Construct(Services& services) {
  maxAdvertisingService_ = &services.Get<MaxAdvertisingServiceImplementor>();
  analyticsSender_ = &services.Get<IAnalyticsSenderService>();
  globalParametersCollector_ = &services.Get<IGlobalParametersCollector>();
}

Task<> UserConsentLoadingStep::LoadStepInternal() {
  auto& manager = UserConsentManager::Instance();
  // The callback uses this step, so the returned id is kept for OnDestroy to remove it.
  toggleParameters_ = manager.AddDataCollectionToggleParameters(
      [this](AnalyticsParameters& parameters) { globalParametersCollector_->CollectParameters(parameters); });
  const Ref<UserConsentLoadingStep> self = this;  // the player may quit while he is asked
  manager.StartFlow(
      [self] {
        if (self) self->OnFlowFinished();
      },
      false);
  co_await Until([this] { return analyticsSender_->IsUserConsentResolved(); });
  co_await NextFrame();
}

void UserConsentLoadingStep::OnDestroy() {
  UserConsentManager::Instance().RemoveDataCollectionToggleParameters(toggleParameters_);
}

void UserConsentLoadingStep::OnFlowFinished() {
  ApplyConsent(UserConsentManager::Instance().GdprConsent());
  // Comes after ApplyConsent, so the sender has been told the answer before the buffer goes out.
  analyticsSender_->SendBuffer();
  Listen(UserConsentManager::Instance().GdprConsentChanged, &UserConsentLoadingStep::ApplyConsent);
}
void UserConsentLoadingStep::ApplyConsent(bool consent) {
  analyticsSender_->ResolveUserConsent(consent);
  maxAdvertisingService_->SetUserConsent(consent);
}
