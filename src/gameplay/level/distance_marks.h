#pragma once
#include <vector>

#include "engine/scene/template.h"

class Level;
class ParticleSystemHandler;
struct League;

// The flag at the best distance, or a glowing line across the road.
class DistanceMark : public Component {
 public:
  REFLECT(DistanceMark, hasGlow, crossingTimeScale, crossingTimeScaleDuration)
  void Init(Vec2 relativeSpeed, float distanceForReach);
  void UpdateMark(Vec2 offset);
  void Cross();  // the penguin is there: sparks, and a moment in slow motion
  void StartReflectionEffect();
  float LineDistanceForReach() const { return distanceForReach_; }

 private:
  bool hasGlow = false;
  float crossingTimeScale = 0.4f, crossingTimeScaleDuration = 0.2f;
  Vec2 relativeSpeed_;
  float distanceForReach_ = 0;
  Ref<ParticleSystemHandler> idle_, reflection_;
};

// Marks of the best distance and of the leagues ahead.
class DistanceMarks {
 public:
  REFLECT(DistanceMarks, (bestScoreFlagTemplate, .optional = true), (bestScoreLineTemplate, .optional = true),
          (leagueLineTemplate, .optional = true))

  void Init(Level& level, Vec2 relativeSpeed, float startX);  // for a new run
  void ScaleChanged();                                        // more distance for each step of the way
  void Update(Vec2 offset);
  void CreateLeagueLines();
  void CheckCrossings();
  void IceHoleEntered(float right, float left);
  void Clear();
  // Where something at that distance stands now, while the road moves with the penguin.
  float XAt(float atDistance) const;

 private:
  static constexpr float kReach = 1000;  // ahead of the penguin, in distance
  void CreateBestScoreMarks();
  DistanceMark* Create(const Asset<Template>& from, float atDistance) const;
  static void Celebrate(DistanceMark& mark);

  Asset<Template> bestScoreFlagTemplate, bestScoreLineTemplate, leagueLineTemplate;
  Level* level_ = nullptr;
  Vec2 relativeSpeed_;
  float startX_ = 0;
  Ref<DistanceMark> flag_, line_;
  std::vector<Ref<DistanceMark>> leagueLines_;  // in order of distance
  std::vector<const League*> comingLeagues_;
  std::size_t nextLeagueLine_ = 0;
  bool isBestScoreReached_ = false;
};
