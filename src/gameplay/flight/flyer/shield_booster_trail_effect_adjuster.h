#pragma once
#include "economy/boosters/booster.h"
#include "engine/render/particle_trail.h"

// Behind an armed shield the penguin's wake is as wide as the shield.
class ShieldBoosterTrailEffectAdjuster : public Component {
 public:
  REFLECT(ShieldBoosterTrailEffectAdjuster, _trailRenderer1, _trailRenderer2, _shieldBoosterType)
  void OnCreate() override;
  void OnEnable() override;

 private:
  struct Look {
    float width;
    Vec2 position;
    static Look Of(const Trail& trail);
    void ApplyTo(Trail& trail) const;
  };
  void Adjust(bool isShielded);

  Ref<Trail> _trailRenderer1, _trailRenderer2;
  BoosterType _shieldBoosterType = BoosterType::Shield;
  Look usual1_{}, usual2_{};
};
