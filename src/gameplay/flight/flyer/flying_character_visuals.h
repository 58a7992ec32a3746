/*
 * Declares the component that draws everything around the flyer and keeps the handles for it. The
 * reflected structs hold what is set up from outside: shadow ranges, places for effects and
 * booster animations. The private members hold what runs now, namely particle effects, the dust
 * flag and the boosters worn. The flyer's movement code calls the public methods, and the
 * component asks the flyer on its node for state and speed.
 */
#pragma once
#include "core/scheduling/scheduler.h"
#include "economy/boosters/booster.h"
#include "engine/render/sprite_renderer.h"
#include "gameplay/flight/flyer/flying_character_types.h"
#include "gameplay/flight/flyer/trails_helper.h"

class FlyingCharacter;
class SkeletonAnimation;

// What is seen around the flyer: trails, dust, hearts and rainbows, the shadow, the boosters it wears.
class FlyingCharacterVisuals : public Component {
 public:
  struct Shadow {
    Ref<SpriteRenderer> sprite;  // below the flyer
    // In these pairs min and max name the ends of the height range, not the smaller value: alpha
    // falls from 1 near the ground to 0.2 high up.
    float minShadowHeight = 0, maxShadowHeight = 2000;
    Vec2 minShadowScale{1, 1}, maxShadowScale{0.4f, 0.4f};
    float minShadowAlpha = 1, maxShadowAlpha = 0.2f;
    float shadowYPosition = -10;
    REFLECT(Shadow, (sprite, .optional = true), minShadowHeight, maxShadowHeight, minShadowScale, maxShadowScale,
            minShadowAlpha, maxShadowAlpha, shadowYPosition)
  };
  // Where effects hang; several tears fall at once.
  struct EffectPlaces {
    Ref<Node> fart, upgrade, rainbow, hearts, bubbles;
    std::vector<Ref<Node>> tears;
    REFLECT(EffectPlaces, fart, upgrade, rainbow, hearts, bubbles, tears)
  };
  // The spring has two animations, one while it is worn and one for its use; RemoveSpring hides
  // both.
  struct BoosterAnimations {
    Ref<SkeletonAnimation> shield, baseSpring, useSpring, bomb, magnet;
    REFLECT(BoosterAnimations, shield, baseSpring, useSpring, bomb, magnet)
  };
  REFLECT(FlyingCharacterVisuals, trailsHelper, shadow, places, boosters)

  void Init();  // for a new match
  void SetDeathSlidingEffectActive(bool isActive);
  void UpdateShadow();

  // ---- trails ----
  void CheckTrailsVisibility();
  // Goes straight to the helper, so unlike SetTrailActive it chooses no next trail.
  void DisableAllTrails() { trailsHelper.StopPlayCurrentActiveTrail(true); }
  void SetTrailActive(TrailType trailType, bool isActive);
  void SetAirTrailActive(bool isActive);
  void RestartAirTrail();  // as fast or slow as the flyer is now
  void SetShadowVisible(bool isVisible);

  // ---- effects ----
  void PlayFart();
  void StopRainbow(bool isReturnedToPool = false);
  void StopHearts();
  void PlaySkeletonBubbles();
  void PlayUpgradeJoy();
  void EndUpgradeJoy();
  void UseBomb();

  // ---- boosters ----
  void UpdateBoosterVisuals(BoosterType boosterType, BoosterState boosterState);
  void ApplyActiveBoosters();  // those of the coming match
  void RemoveSpring();
  void UseSpring();

  void OnEnable() override;
  void OnDisable() override;

 private:
  // For boosters that leave with a clip: whether it is worn, and the task that will switch its
  // animation off.
  struct WornBooster {
    bool isApplied = false;
    // Kept so that the hiding can be called off when the booster comes back.
    std::shared_ptr<SchedulerTask> hiding;
  };
  using Effect = Ref<ParticleSystemHandler>;
  FlyingCharacter& Flyer() const;
  bool IsAirTrailActive() const;
  static void PlayAt(Effect& effect, const char* name, bool isLooped, const Ref<Node>& place);
  static void Return(Effect& effect);
  void Wear(const Ref<SkeletonAnimation>& animation);
  void TakeOff(const Ref<SkeletonAnimation>& animation, WornBooster& worn, const char* clip);
  static void CancelHiding(WornBooster& worn);

  TrailsHelper trailsHelper;
  Shadow shadow;
  EffectPlaces places;
  BoosterAnimations boosters;

  // Empty until first played.
  Effect deathSliding_, rainbow_, hearts_, bubbles_;
  // Tears are reused place by place, while joys grow by one with each upgrade until they are
  // ended.
  std::vector<Effect> tears_, upgradeJoys_;
  bool isDeathSlidingEffectActive_ = false;
  WornBooster shield_, magnet_;
};
