/*
 * Starts three analytics back ends and adds each to the shared sender as the last thing before
 * giving up a frame. AppMetrica goes straight through, while the AppsFlyer and Firebase steps poll
 * the sender until the consent is resolved, so they can't finish before something else resolves
 * it.
 */
#include "app/loader/steps/analytics_steps.h"

#include "engine/scene/services.h"
#include "engine/time/waits.h"
#include "services/analytics/analytics_implementors.h"
#include "services/analytics/user_identifier_service.h"
#include "services/consent/user_consent_manager.h"

template struct Registered<AppMetricaAnalyticsProcessorLoadingStep>;
template struct Registered<AppsFlyerAnalyticsProcessorLoadingStep>;
template struct Registered<FirebaseAnalyticsProcessorLoadingStep>;

void AppMetricaAnalyticsProcessorLoadingStep::Construct(Services& services) {
  appMetricaAnalytics_ = &services.Get<AppMetricaServiceImplementor>();
  analyticsSender_ = &services.Get<IAnalyticsSenderService>();
  userIdentifierService_ = &services.Get<IUserIdentifierService>();
}
Task<> AppMetricaAnalyticsProcessorLoadingStep::LoadStepInternal() {
  appMetricaAnalytics_->SetUserId(userIdentifierService_->UserId());
  appMetricaAnalytics_->Initialize(userIdentifierService_->UserId());
  analyticsSender_->AddImplementor(AnalyticsServiceType::AppMetrica, *appMetricaAnalytics_);
  co_await NextFrame();
}

void AppsFlyerAnalyticsProcessorLoadingStep::Construct(Services& services) {
  appsFlyerAnalytics_ = &services.Get<AppsFlyerAnalyticsServiceImplementor>();
  analyticsSender_ = &services.Get<IAnalyticsSenderService>();
  userIdentifierService_ = &services.Get<IUserIdentifierService>();
}
Task<> AppsFlyerAnalyticsProcessorLoadingStep::LoadStepInternal() {
  appsFlyerAnalytics_->SetUserId(userIdentifierService_->UserId());
  // Consent being resolved for the sender doesn't by itself mean that the GDPR question was
  // answered, hence the separate check below.
  co_await Until([this] { return analyticsSender_->IsUserConsentResolved(); });
  auto& consent = UserConsentManager::Instance();
  if (consent.IsGdprAnswered()) {
    co_await appsFlyerAnalytics_->InitializeAsync();
  } else {
    LogInfo("[Appsflyer] No GDPR answer yet: AppsFlyer starts once the user answers.");
    // Leaves the start to the answer, whichever it is, and lets the loading go on. Dropping the
    // subscription afterwards keeps a later change of mind from starting AppsFlyer a second time.
    answer_ = consent.GdprConsentChanged.Subscribe([this] {
      Start(appsFlyerAnalytics_->InitializeAsync());
      answer_ = {};
    });
  }
  // Reached on both paths, so without an answer the sender holds this back end before its start.
  analyticsSender_->AddImplementor(AnalyticsServiceType::Appsflyer, *appsFlyerAnalytics_);
  co_await NextFrame();
}

void FirebaseAnalyticsProcessorLoadingStep::Construct(Services& services) {
  firebaseAnalytics_ = &services.Get<FirebaseAnalyticsServiceImplementor>();
  analyticsSender_ = &services.Get<IAnalyticsSenderService>();
}
Task<> FirebaseAnalyticsProcessorLoadingStep::LoadStepInternal() {
  // Firebase itself is initialised before the wait for consent; only its joining the sender comes
  // after.
  co_await firebaseAnalytics_->Initialize();
  co_await Until([this] { return analyticsSender_->IsUserConsentResolved(); });
  analyticsSender_->AddImplementor(AnalyticsServiceType::Firebase, *firebaseAnalytics_);
  co_await NextFrame();
}
