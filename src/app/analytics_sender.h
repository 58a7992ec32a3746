/*
 * Declares a scene component that gathers its services in Construct and keeps one listener method
 * for each source: match, record, menus, ads and billboards. The report methods are private, so
 * outside code reaches it only through the component's own hooks. Between events it remembers
 * whether it was initialised, whether a level began, and the last screen, reason and popup source.
 */
#pragma once
#include "core/gui/gui_popup.h"
#include "core/gui/gui_screen.h"
#include "services/ads/posters/advertising_placement_events.h"
#include "services/analytics/common_events.h"

// The members hold these services by pointer, so names are enough here; code that calls into them
// has to include their headers.
class AppsFlyerService;
class IBitService;
class ZivazadHandler;
class Level;

// Turns what happens in the game into the events of analytics. A match that the end of the program cut off is told
// at the next start.
class AnalyticsSender : public Component {
 public:
  REFLECT(AnalyticsSender)
  void Construct(Services& services) override;
  void OnEnable() override;

 private:
  void Init();
  void ListenToMatch();
  void ListenToRecord();
  void ListenToMenus();
  void ListenToAds();
  void ListenToBillboards();

  void Send(const std::string& name, AnalyticsParameters parameters, bool isPushed = false) const;
  void SendTechnicalStep(const std::string& stepName);
  void SendTechData();

  void OnLevelStart();
  void OnLevelFinish(int seconds, LevelResult result);
  void SendUnfinishedLevel() const;
  AnalyticsParameters LevelParameters(const std::string& result, int seconds) const;
  std::string BatId() const;

  void SendCoinMilestones(float coins) const;
  void OnScreenShow(GUIScreenType type, const std::string& reason);
  void SendPopup(GUIPopupType type, const std::string& reason, const std::string& result);
  void SendAd(const std::string& name, const ADSAnalyticsInfo& info) const;
  void SendBillboard(const std::string& name, const GadsmePlacementAdInfo& info, AnalyticsParameters more = {}) const;
  void SendImpression(const GadsmePlacementAdImpressionInfo& info);

  // All four pointers are null until filled, so nothing may report through them before that.
  IAnalyticsSenderService* analyticsSender_ = nullptr;
  const AppsFlyerService* appsFlyer_ = nullptr;
  IBitService* bitService_ = nullptr;
  const ZivazadHandler* zivazadHandler_ = nullptr;
  bool isInitialized_ = false, levelStarted_ = false;
  GUIScreenType lastScreenOpened_ = GUIScreenType::None;
  std::string lastShowReason_, lastPopupSource_;
};
