/*
 * Lays filled images over each other, so that each location shows where the shorter ones before it
 * end. Initialize puts them in the order of the run and takes the bar's length from the league;
 * UpdateFill turns distances into fills.
 */
#include "ui/widgets/progress_bar_color.h"

#include "gameplay/level/locations/background_manager.h"
#include "meta/leagues/league_manager.h"

template struct Registered<ProgressBarColor>;

void ProgressBarColor::Initialize() {
  std::vector<BackgroundChangeInfo> run{{BackgroundType::StartLocation, 0}};
  std::ranges::copy(BackgroundManager::Instance()->BackgroundsChangeInfos(), std::back_inserter(run));
  // The last location has no next one, so its share is clamped to 1 and it reaches maxFill.
  run.back().distanceForNextBackground = std::numeric_limits<float>::max();
  progressBarDistanceInfos_.clear();
  for (const auto& [type, nextDistance] : run) {
    const auto info = std::ranges::find(progressBarInfos, type, &ProgressBarInfo::backgroundType);
    if (info == progressBarInfos.end()) {
      CustomDebug::LogError("{}: no colour for {}", GetNode().name, NameOf(type));
      continue;
    }
    progressBarDistanceInfos_.push_back({type, info->progressBarImage, nextDistance});
    info->progressBarImage->fillAmount = minFill;
    info->progressBarImage->GetNode().SetSiblingIndex(0);  // below the shorter ones before it
  }
  const float goal = LeagueManager::Instance()->MaxDistance();
  topDistance_ = goal > 0 ? goal : 1;
  // UpdateFill turns away smaller distances but not the goal itself, so this draws the first
  // layout.
  UpdateFill(topDistance_);
}

void ProgressBarColor::UpdateFill(float distance) {
  if (distance < topDistance_) return;
  // With the default fills, a nextDistance of 250 and a distance of 999 give 250 / 1000 = 0.25 and
  // a fill of 0.3.
  for (const auto& info : progressBarDistanceInfos_)
    info.progressBarImage->fillAmount = Lerp(minFill, maxFill, Clamp01(info.nextDistance / (distance + 1)));
}
