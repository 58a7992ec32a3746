#pragma once
#include <map>
#include <string>
#include <vector>

#include "core/util/app_version.h"

// Chooses by the platform's version how a player is asked about data: with the system's own prompt, or with
// our window.
class AbTestPopupData {
 public:
  std::string AttPopupTargetIosVersion() const { return targetIosVersion_.Text(); }
  void SetAttPopupTargetIosVersion(const std::string& version);  // throws for what is no version
  AppVersion CurrentIosVersion() const { return *AppVersion::FromText("1.0"); }
  bool IsShowAttPopup() const { return CurrentIosVersion() >= targetIosVersion_; }
  bool IsShowGdprPopup() const { return !IsShowAttPopup(); }

 private:
  AppVersion targetIosVersion_ = *AppVersion::FromText("14.5");
};

// Which events a back end gets only a sample of.
struct SamplingAbTestData {
  static const std::vector<std::string> kDropEvents;
  int SamplingDropPercent = 95;
  std::vector<std::string> SamplingDropEvents = kDropEvents;
};
struct ModulesSamplingAbTestData {
  bool IsSamplingMigrationAllowed = false;
  std::map<std::string, SamplingAbTestData> SamplingTestDataPerModule = {
      {"Modules.AppsFlyer.AppsFlyerAnalyticsServiceImplementor", {}},
      {"Modules.Firebase.FirebaseAnalyticsServiceImplementor", {0, {}}}};
};
