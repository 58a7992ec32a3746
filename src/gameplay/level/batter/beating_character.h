#pragma once
#include "economy/record/vibration_manager.h"
#include "engine/animation/sequence.h"
#include "engine/math/vec2.h"
#include "gameplay/level/batter/beating_character_animation_cache.h"

class ICheatsService;

// One way to swing. Heights are of the world and ascending: below the first and above the last the bat
// misses; the two between divide low, medium and high swings.
struct BeatAnimationSettings {
  std::vector<float> beatYOffsets;
  BeatingCharacterAnimationType beatStartAnimationType = BeatingCharacterAnimationType::StrikeStart;
  BeatingCharacterAnimationType beatLowAnimationType = BeatingCharacterAnimationType::StrikeLower,
                                beatMediumAnimationType = BeatingCharacterAnimationType::StrikeMedium,
                                beatUpAnimationType = BeatingCharacterAnimationType::StrikeUpper,
                                missAnimationType = BeatingCharacterAnimationType::StrikeMiss;
  std::string beatLowEffectName, beatMediumEffectName, beatUpEffectName, missEffectName;
  REFLECT(BeatAnimationSettings, beatYOffsets, beatStartAnimationType, beatLowAnimationType, beatMediumAnimationType,
          beatUpAnimationType, missAnimationType, beatLowEffectName, beatMediumEffectName, beatUpEffectName,
          missEffectName)
  std::string Problem() const;
};

// The bear with the bat. The height of the penguin at the swing decides the angle of its flight.
class BeatingCharacter : public Component {
 public:
  static constexpr float DELAY_BEFORE_BEAT_ANIMATION_EVENT = 0.1f;  // from the tap until the bat is there
  // The bat is there; a whacking blow has ended; it has hit; what became of a kick.
  static inline Event<> OnBeat, OnShot, OnWhack, OnIdealKick, OnNotIdealKick;
  REFLECT(BeatingCharacter, characterAnimationCache, tutorialTransform, beatAnimationSettings, minBeatAngle,
          maxBeatAngle, delayBeforeNextKickAfterMissing, upgradeParentTransform, batEffectParentTransform,
          minIdealAngle, maxIdealAngle, idealKickMultiplier, idealKickTimeScale, idealKickTimeScaleStartDelay,
          idealKickTimeScaleFinishDelay, kickVibration, idealKickVibration, whackVibration, whackCameraShakeDuration,
          whackCameraShakeRadius, _targetTimeAnimations, _rightBorderXOffset, _offsetToEnd, _curveRun,
          leftBorderXOffset, (_tooltipObject, .optional = true), _reviveHitDelay)

  void InitCharacter();
  void BeatStart();                           // the first tap: winds up
  void Beat(float flyingCharacterYPosition);  // the second: the penguin's height when the bat will be there
  std::optional<Vec2> CalculateBeatVelocity(Vec2 targetPosition);  // nothing: a miss
  // `canUpdatePosition`: the road carries the bear away.
  void UpdateBeatingCharacter(float deltaTime, Vec2 offset, float rightCameraXPosition, bool canUpdatePosition);

  std::optional<float> BeatingAngleForYPosition(float yPosition) const;  // nothing outside the bat's reach
  bool IsIdealKickWithYPosition(float yPosition) const;
  float BeatForce() const;
  bool IsIdealKick() const { return isIdealKick_; }
  bool IsMainAnimationAvailable() const { return characterAnimationCache->IsMainAnimationAvailable(); }
  Vec2 TutorialPosition() const;

  // ---- after a miss ----
  void WhackAMoleAim(bool isFirstShot);
  void WhackAMole(bool isFirstShot);
  void WhackToIdle();

  // ---- a revive ----
  Task<> MoveFromRightToPosition(Vec2 target);
  Task<> BeatFromFloor(Vec2 position);
  Task<> RunAway();  // out of the view, to the right
  void EnableTextObject();
  void DisableTextObject();

  // ---- reactions ----
  void ReactToCrap();
  void PlayUpgradeJoyAnimation();
  void ReceiveNewBit();

  void Construct(Services& services) override;
  void OnCreate() override;
  void OnEnable() override;

 private:
  using AnimationType = BeatingCharacterAnimationType;
  void PlayBeatAnimationForYOffset(float yPosition);
  Sequence RunTo(float x);
  void PlayBearHit(Vec2 position);
  std::string HitSound(const char* ofPlainBat) const;
  bool HasBonus(BitBoosterType type) const { return bitService_ && bitService_->IsBoosterAvailable(type); }
  void StartEffect(const std::string& name, Node* parent, Vec2 position = {});
  void ClearParticles();
  void EndSlowMotion();

  Ref<BeatingCharacterAnimationCache> characterAnimationCache;
  Ref<Node> tutorialTransform;
  std::vector<BeatAnimationSettings> beatAnimationSettings;
  float minBeatAngle = 10, maxBeatAngle = 80;
  float delayBeforeNextKickAfterMissing = 1;
  Ref<Node> upgradeParentTransform, batEffectParentTransform;
  float minIdealAngle = 40, maxIdealAngle = 45;
  float idealKickMultiplier = 1.15f, idealKickTimeScale = 0.3f;
  float idealKickTimeScaleStartDelay = 0.1f, idealKickTimeScaleFinishDelay = 0.6f;
  HapticType kickVibration = HapticType::MediumImpact, idealKickVibration = HapticType::HeavyImpact,
             whackVibration = HapticType::MediumImpact;
  float whackCameraShakeDuration = 0.2f, whackCameraShakeRadius = 15;
  float _targetTimeAnimations = 1;                      // of the run to a resting penguin
  float _rightBorderXOffset = 200, _offsetToEnd = 200;  // it starts so far outside the view and ends behind the penguin
  Curve _curveRun = Curve::FromText("quadOut");
  float leftBorderXOffset = 600;  // out of view by so much, it is hidden
  Ref<Node> _tooltipObject;
  float _reviveHitDelay = 0.2f;

  IBitService* bitService_ = nullptr;
  ICheatsService* cheats_ = nullptr;
  const BeatAnimationSettings* currentBeatSettings_ = nullptr;
  float delayBeforeKickAvailable_ = 0;
  Vec2 blow_;  // where the bat meets the penguin
  bool isIdealKick_ = false;
  bool isSlowMotion_ = false;  // this swing's
  std::vector<Ref<ParticleSystemHandler>> usedParticles_;
  Vec2 tooltipScale_;
};
