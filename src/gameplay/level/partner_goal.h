#pragma once
#include "engine/animation/skeleton_animation.h"
#include "engine/scene/template.h"
#include "engine/ui/label.h"

class Level;
class ZivazadDistanceProvider;
class ZivazadHandler;

// A gate over the road, or balloons in the sky, with the distance that the partner rewards.
class PartnerMarker : public Component {
 public:
  REFLECT(PartnerMarker, distanceLabel, skeleton)
  void Init(int distance);
  void PenguinAt(float x);

 private:
  Ref<Label> distanceLabel;
  Ref<SkeletonAnimation> skeleton;
  bool isPassed_ = false;
};

// The partner's goal in a throw. Who passes it is told so, flies by a marker, and gets a code.
class PartnerGoal {
 public:
  REFLECT(PartnerGoal, (_zivazadTemplate, .optional = true), (_spaceZivazadTemplate, .optional = true))
  void Construct(Services& services);
  void Prepare();  // for a new throw
  void Check(Level& level);
  void Update(const Level& level, float deltaTime, Vec2 roadOffset);
  void Clear();

 private:
  void FollowPenguin(const Level& level, float deltaTime);

  Asset<Template> _zivazadTemplate, _spaceZivazadTemplate;
  ZivazadHandler* handler_ = nullptr;
  const ZivazadDistanceProvider* distances_ = nullptr;
  std::optional<int> distance_;  // not yet passed
  Ref<PartnerMarker> gate_, balloons_;
  float balloonsAhead_ = 0;  // of the penguin
  bool isFlyingDown_ = false;
};
