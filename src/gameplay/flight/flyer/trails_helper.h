#pragma once
#include "core/effects/particle_system_manager.h"

ENUM(TrailType, None = 0, Fire = 1, AirDefault = 2, AirSpeed = 3, Water = 4, Ability = 5, SnowBall = 6, FireStar = 7,
     Hearts = 8)

struct TrailInfo {
  TrailType trailType = TrailType::None;
  int priority = 0;
  std::string trailName;  // of the effect
  bool isNeedLoop = true;
  bool canDisableTrail = true;  // at once; otherwise what is in the air may finish
  Ref<Node> parentTransform;
  REFLECT(TrailInfo, trailType, priority, trailName, isNeedLoop, canDisableTrail, parentTransform)

  void PlayTrail();
  void StopPlayTrail(bool isNeedDisableTrailObject);
  bool IsActive() const { return isActive_; }

 private:
  Ref<ParticleSystemHandler> particleSystemHandler_;
  bool isActive_ = false;
};

// The trails behind the flyer, of which one shows at a time. One of a lower priority is refused.
class TrailsHelper {
 public:
  REFLECT(TrailsHelper, trails)
  void CreateTrails();  // makes every effect, so that none is made in flight
  void PlayTrail(TrailType trailType, bool isNeedDisableCurrentTrailObject);
  void StopPlayTrail(TrailType trailType, bool isNeedDisableTrailObject);
  void StopPlayCurrentActiveTrail(bool isNeedDisableTrailObject);
  bool IsTrailActive(TrailType trailType) const;

 private:
  static constexpr std::size_t kNone = ~std::size_t{0};
  std::size_t Find(TrailType trailType) const;
  std::vector<TrailInfo> trails;
  std::size_t current_ = kNone;
};
