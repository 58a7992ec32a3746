#pragma once
#include "engine/ui/image.h"
#include "gameplay/level/locations/background.h"

// A bar that shows where each location of the run lies, in its own colour. It is as long as the way to the
// league's goal, and grows with the flight beyond that.
class ProgressBarColor : public Component {
 public:
  struct ProgressBarInfo {
    BackgroundType backgroundType = BackgroundType::StartLocation;
    Ref<Image> progressBarImage;
    float nextDistance = 0;  // where the next location begins
    REFLECT(ProgressBarInfo, backgroundType, progressBarImage)
  };
  REFLECT(ProgressBarColor, progressBarInfos, minFill, maxFill)
  void Initialize();
  void UpdateFill(float distance);

 private:
  std::vector<ProgressBarInfo> progressBarInfos;  // one for each kind of location
  float minFill = 0.1f, maxFill = 0.9f;
  std::vector<ProgressBarInfo> progressBarDistanceInfos_;  // in the order of the run
  float topDistance_ = 1;
};
