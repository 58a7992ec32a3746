#pragma once
#include "services/ads/advertising_editor_settings.h"
#include "services/ads/advertising_service.h"

// Serves the game's own little shows where no real ads are to be had.
class EditorAdvertisingServiceImplementor : public IAdvertisingService {
 public:
  EditorAdvertisingServiceImplementor() : EditorAdvertisingServiceImplementor(AdvertisingEditorSettings::Instance()) {}
  explicit EditorAdvertisingServiceImplementor(const AdvertisingEditorSettings& settings);

  bool IsSupportedByCurrentPlatform() const override;  // never beside real ads
  std::string ServiceName() const override { return "editor"; }
  std::vector<EventAdsImplementor*> SupportedAdsModules() const override;
  void SetReady() override;
  void SetUserConsent(bool) override {}
  void Initialize() override;

 private:
  std::vector<std::unique_ptr<EventAdsImplementor>> modules_;
};
