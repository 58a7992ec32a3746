/*
 * Declares the start-up steps of three analytics back ends. Construct has to fill the pointers
 * before LoadStepInternal uses them. The steps share one sender, so consent resolved there by
 * another step releases the ones that wait for it.
 */
#pragma once
#include "app/loader/game_loading_step.h"

class AppMetricaServiceImplementor;
class AppsFlyerAnalyticsServiceImplementor;
class FirebaseAnalyticsServiceImplementor;
class IAnalyticsSenderService;
class IUserIdentifierService;

// Start the back ends of analytics. What reports on the player by itself waits for the answer on consent.

class AppMetricaAnalyticsProcessorLoadingStep : public GameLoadingStep {
 public:
  REFLECT(AppMetricaAnalyticsProcessorLoadingStep)
  void Construct(Services& services) override;

 protected:
  Task<> LoadStepInternal() override;

 private:
  // Not owned: the services belong to the container and have to outlive the step's work.
  AppMetricaServiceImplementor* appMetricaAnalytics_ = nullptr;
  IAnalyticsSenderService* analyticsSender_ = nullptr;
  IUserIdentifierService* userIdentifierService_ = nullptr;
};

class AppsFlyerAnalyticsProcessorLoadingStep : public GameLoadingStep {
 public:
  REFLECT(AppsFlyerAnalyticsProcessorLoadingStep)
  void Construct(Services& services) override;

 protected:
  Task<> LoadStepInternal() override;

 private:
  AppsFlyerAnalyticsServiceImplementor* appsFlyerAnalytics_ = nullptr;
  IAnalyticsSenderService* analyticsSender_ = nullptr;
  IUserIdentifierService* userIdentifierService_ = nullptr;
  // Held while the start of AppsFlyer waits for the GDPR answer, and emptied by the handler after
  // the first one. It is a member because LoadStepInternal ends before that answer comes.
  Subscription answer_;
};

class FirebaseAnalyticsProcessorLoadingStep : public GameLoadingStep {
 public:
  REFLECT(FirebaseAnalyticsProcessorLoadingStep)
  void Construct(Services& services) override;

 protected:
  Task<> LoadStepInternal() override;

 private:
  FirebaseAnalyticsServiceImplementor* firebaseAnalytics_ = nullptr;
  IAnalyticsSenderService* analyticsSender_ = nullptr;
};
