#pragma once
#include "app/loader/game_loading_step.h"

class AdvertisingNecessaryGameData;
class AdDataOverrides;
class CustomAdvertisingManager;
class IGadsmeService;
class IUserIdentifierService;
class RemoteConfigService;
struct MediaSourcesConfig;
class MaxAdvertisingServiceImplementor;

// Starts the library that serves ads: the mediation itself, or the one that stands before it.
class ApplovinLoadingStep : public GameLoadingStep {
 public:
  REFLECT(ApplovinLoadingStep)
  void Construct(Services& services) override;

 protected:
  Task<> LoadStepInternal() override;

 private:
  Task<> KeepStarting(bool isMetica);  // until it works: the computer may go online later
  Task<bool> StartMax();
  Task<bool> StartMetica();

  IUserIdentifierService* userIdentifierService_ = nullptr;
  MaxAdvertisingServiceImplementor* maxAdvertisingServiceImplementor_ = nullptr;
};

class CustomAdvertisingManagerLoadingStep : public GameLoadingStep {
 public:
  REFLECT(CustomAdvertisingManagerLoadingStep)
  void Construct(Services& services) override;

 protected:
  Task<> LoadStepInternal() override;

 private:
  CustomAdvertisingManager* customAdvertisingManager_ = nullptr;
};

class AdvertisingSettingsRefreshLoadingStep : public GameLoadingStep {
 public:
  REFLECT(AdvertisingSettingsRefreshLoadingStep)
  void Construct(Services& services) override;

 protected:
  Task<> LoadStepInternal() override;

 private:
  AdvertisingNecessaryGameData* advertisingInfo_ = nullptr;
};

// Sets the pace of interstitials by where the player came from. It may wait for ever.
class AttributionAdsLoadingStep : public GameLoadingStep {
 public:
  REFLECT(AttributionAdsLoadingStep)
  void Construct(Services& services) override;

 protected:
  Task<> LoadStepInternal() override;

 private:
  MediaSourcesConfig* mediaSourcesConfig_ = nullptr;
  AdDataOverrides* adDataOverrides_ = nullptr;
  RemoteConfigService* remoteConfigService_ = nullptr;
};

class GadsmeLoadingStep : public GameLoadingStep {
 public:
  REFLECT(GadsmeLoadingStep)
  void Construct(Services& services) override;

 protected:
  Task<> LoadStepInternal() override;

 private:
  IGadsmeService* gadsmeService_ = nullptr;
};
