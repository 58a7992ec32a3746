/*
 * Starts the services for the user id, the advertising id and notifications, one per step.
 * Construct must come before LoadStepInternal, which relies on the stored pointer. Each step ends
 * by giving up a frame, so in a Sync group the next one starts no sooner than the following frame.
 */
#include "app/loader/steps/identity_steps.h"

#include "core/platform/advertising_identifier_service.h"
#include "core/platform/local_notification_manager.h"
#include "engine/scene/services.h"
#include "engine/time/waits.h"
#include "services/analytics/user_identifier_service.h"

template struct Registered<UserAppIdStep>;
template struct Registered<AdvertisingIdentifierServiceLoadingStep>;
template struct Registered<NotificationManagerLoadingStep>;

void UserAppIdStep::Construct(Services& services) { userIdentifierService_ = &services.Get<IUserIdentifierService>(); }
Task<> UserAppIdStep::LoadStepInternal() {
  // Awaited, unlike the two services below: the step isn't done until the id service has finished
  // initialising.
  co_await userIdentifierService_->Initialize();
  co_await NextFrame();
}

void AdvertisingIdentifierServiceLoadingStep::Construct(Services& services) {
  advertisingIdentifierService_ = &services.Get<AdvertisingIdentifierService>();
}
Task<> AdvertisingIdentifierServiceLoadingStep::LoadStepInternal() {
  advertisingIdentifierService_->InitializeService();
  co_await NextFrame();
}

void NotificationManagerLoadingStep::Construct(Services& services) {
  notificationManager_ = &services.Get<LocalNotificationManager>();
}
Task<> NotificationManagerLoadingStep::LoadStepInternal() {
  notificationManager_->InitializeService();
  co_await NextFrame();
}
