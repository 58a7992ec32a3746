#pragma once
#include "app/loader/game_loading_step.h"
#include "economy/bats/bit_service.h"

class IAnalyticsSenderService;
class IAuthenticationService;
class IGamesPlatform;
class IReviveService;
class IUserIdentifierService;
class IZbdCashOutPromptService;
class IZbdPresenter;
class IZbdService;
class RemoteConfigService;
class ZivazadDistanceProvider;
class ZivazadHandler;
struct ZbdSettings;
struct ZivazadRemoteConfig;

// Signs the player in without asking.
class SocialLoadingStep : public GameLoadingStep {
 public:
  REFLECT(SocialLoadingStep)
  void Construct(Services& services) override;

 protected:
  Task<> LoadStepInternal() override;

 private:
  IAuthenticationService* authentication_ = nullptr;
  IGamesPlatform* platform_ = nullptr;
  IAnalyticsSenderService* analytics_ = nullptr;
};

// Prepares what the game scene's own services rest on, and chooses the kind of bats of this run.
class GameServicesLoadingStep : public GameLoadingStep {
 public:
  REFLECT(GameServicesLoadingStep, (BitsFeatureType, .remote = "BitsFeatureType"))
  void Construct(Services& services) override;

 protected:
  Task<> LoadStepInternal() override;

 private:
  template <class Bits>
  Task<> StartBits();

  BitServiceType BitsFeatureType = BitServiceType::Purchasable;
  Services* container_ = nullptr;
};

// Starts the rewards program where it is switched on.
class ZbdSdkLoadingStep : public GameLoadingStep {
 public:
  REFLECT(ZbdSdkLoadingStep, _androidAppId)
  void Construct(Services& services) override;

 protected:
  Task<> LoadStepInternal() override;

 private:
  std::string _androidAppId;
  IZbdService* zbdService_ = nullptr;
  IZbdPresenter* zbdPresenter_ = nullptr;
  IZbdCashOutPromptService* zbdCashOutPromptService_ = nullptr;
  IUserIdentifierService* userIdentifierService_ = nullptr;
  ZbdSettings* zbdSettings_ = nullptr;
  RemoteConfigService* remoteConfigService_ = nullptr;
};

// Starts the partner's promotion, which goes on by itself: the game never waits for the partner.
class ZivazadLoadingStep : public GameLoadingStep {
 public:
  REFLECT(ZivazadLoadingStep)
  void Construct(Services& services) override;

 protected:
  Task<> LoadStepInternal() override;

 private:
  ZivazadHandler* zivazadHandler_ = nullptr;
  ZivazadRemoteConfig* zivazadRemoteConfig_ = nullptr;
  RemoteConfigService* remoteConfigService_ = nullptr;
  ZivazadDistanceProvider* zivazadDistanceProvider_ = nullptr;
};
