/*
 * Declares three steps that each start one identity or platform service: Construct looks it up and
 * LoadStepInternal starts it.
 */
#pragma once
#include "app/loader/game_loading_step.h"

class AdvertisingIdentifierService;
class IUserIdentifierService;
class LocalNotificationManager;

// Finds out who the player is to outside services.
class UserAppIdStep : public GameLoadingStep {
 public:
  REFLECT(UserAppIdStep)
  void Construct(Services& services) override;

 protected:
  Task<> LoadStepInternal() override;

 private:
  // Borrowed from the container in Construct; null until then, and never freed here.
  IUserIdentifierService* userIdentifierService_ = nullptr;
};

// The service starts with a plain call that gives nothing to await, so the step adds just one
// frame to it.
class AdvertisingIdentifierServiceLoadingStep : public GameLoadingStep {
 public:
  REFLECT(AdvertisingIdentifierServiceLoadingStep)
  void Construct(Services& services) override;

 protected:
  Task<> LoadStepInternal() override;

 private:
  AdvertisingIdentifierService* advertisingIdentifierService_ = nullptr;
};

class NotificationManagerLoadingStep : public GameLoadingStep {
 public:
  REFLECT(NotificationManagerLoadingStep)
  void Construct(Services& services) override;

 protected:
  Task<> LoadStepInternal() override;

 private:
  LocalNotificationManager* notificationManager_ = nullptr;
};
