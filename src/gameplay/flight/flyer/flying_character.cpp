// The flyer's states, and the way from its jump to its end.
#include "gameplay/flight/flyer/flying_character.h"

#include "core/audio/audio_manager.h"
#include "core/keys/audio_keys.h"
#include "core/util/collections.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/scene/services.h"
#include "engine/time/waits.h"
#include "gameplay/flight/collidables/egg_character.h"
#include "gameplay/flight/collidables/ice_hole_obstacle.h"

template struct Registered<FlyingCharacter>;

using State = FlyingCharacterState;
using Death = FlyingCharacterDeathType;
using Table = FlyingCharacterAnimationCache;

// ---- life ----
void FlyingCharacter::Construct(Services& services) { bitService_ = services.Find<IBitService>(); }
void FlyingCharacter::OnCreate() {
  // ability_ may be missing and is tested before a dash can begin; scaler_ is used untested, so a
  // ScaleCharacterHelper has to exist in this node's tree, active or not.
  visuals_ = Get<FlyingCharacterVisuals>();
  ability_ = Get<FlyingCharacterRizadoZivevAbility>();
  scaler_ = GetNode().GetInChildren<ScaleCharacterHelper>(Node::Inactive::Include);
}
void FlyingCharacter::OnEnable() {
  Listen(IceHoleObstacle::OnFlyingCharacterReached, [this] {
    if (state_ != State::Swimming) return;
    body_.velocity = {};
    SetState(State::DeathSwimmingSliding);
  });
  Listen(IceHoleObstacle::OnFlyingCharacterKilled, [this] {
    animations->SetAnimation(AnimationType::Skeleton, false);
    Visuals().PlaySkeletonBubbles();
  });
  Listen(Table::OnSkeletonAnimationEnd, [this] { SetState(State::Finish); });
  Listen(Table::OnWhackAnimationEnd, [] { OnWhackFinished.Raise(); });
  Listen(Table::OnCrapStarted, [] { OnCrapStart.Raise(); });
  Listen(Table::OnFlagMarionEnterEnded, [this] { descent_.isAllowed = true; });
  Listen(Table::OnDescentFromFlagEnded, [this] { descent_.isAllowed = true; });
  Listen(Table::OnEggReady, &FlyingCharacter::LayEgg);
  Listen(Table::OnFatalitySharkJump, [this] {
    Visuals().SetShadowVisible(false);
    animations->Body().isMirrored = false;
  });
  Listen(UpgradeManager::OnUpgradeLeveledUp, [this] { InitSpeedCap(); });
  if (bitService_) Listen(bitService_->OnBitChanged, &FlyingCharacter::InitSpeedCap);
}

void FlyingCharacter::InitFlyingCharacter(bool isCharacterFlipped) {
  RestoreBody();
  Visuals().Init();
  animations->Body().isMirrored = isCharacterFlipped;
  isFiery_ = false;
  lastCollideXVelocity_ = 0;
  deathType_ = Death::None;
  isKicked_ = false;
  fartsCount_ = 0;
  raycastEnabled_ = true;
  EnableColliders(true);
  DeleteEgg();
  SetState(State::BeforeJumpDown);
  SetSkin(FlyingCharacterSkinType::Default);
  // Has to follow SetState(): entering BeforeJumpDown with no death type and an active body turns
  // the shadow on.
  Visuals().SetShadowVisible(false);
  InitSpeedCap();
  Visuals().ApplyActiveBoosters();
}

// Recomputes the limits from scratch, so running it again after a level-up or a booster change
// doesn't multiply them twice. Without the upgrade the tuning's value stands in.
void FlyingCharacter::InitSpeedCap() {
  const auto valueOf = [](UpgradeType type, float otherwise) {
    const auto upgrade = UpgradeManager::Instance()->GetUpgradeInfo(type);
    return upgrade ? upgrade->CurrentValue() : otherwise;
  };
  const bool isFasterBat = bitService_ && bitService_->IsBoosterAvailable(BitBoosterType::Velocity);
  const float bat = isFasterBat ? bitService_->GetBoosterMultiplier(BitBoosterType::Velocity) : 1;
  speedCap_.decreaseTime = valueOf(UpgradeType::MaxVelocityDecreaseTime, tuning.maxVelocityDecreaseTime);
  // The flyer moves towards negative x, hence the sign. A value of 2500 and a multiplier of 2 give
  // a target of -5000, and with the default coefficient of 1.2 a drag limit of -6000.
  speedCap_.target = -std::abs(bat * valueOf(UpgradeType::MaxVelocity, tuning.maxXVelocity));
  startDraggingVelocity_ = 0;
  maxXVelocityToDrag_ = speedCap_.target * tuning.xVelocityDraggingForCoefficient;
}

// The state's step runs first, so the shadow is updated after the move. The predictions come last
// and the request is cleared before they run, so several requests within a frame cost one
// calculation, made from the velocity reached by then.
void FlyingCharacter::UpdateFlyingCharacter(float deltaTime) {
  if (timeBeforeNextGroundCollision_ >= 0) timeBeforeNextGroundCollision_ -= deltaTime;
  if (step_) (this->*step_)(deltaTime);
  if (scaler_->CanScale()) scaler_->UpdateScale(deltaTime);
  Visuals().UpdateShadow();
  if (ability_) ability_->UpdateAbility(deltaTime);
  if (currentEgg_) currentEgg_->UpdateEggCharacter(deltaTime);
  if (std::exchange(isNeedRecalculatePredictions_, false)) PredictFlyingPositions();
}

// ---- states ----
bool FlyingCharacter::IsIn(std::initializer_list<State> states) const {
  return std::ranges::find(states, state_) != states.end();
}

// Changes state in a fixed order: drop the old step, settle shadow and ability, enter the new
// state, then tell listeners, who thus find the new step in place. Setting the current state again
// does nothing, so it can't restart an animation. Whoever changes deathType_ has to do so before
// calling this, since the shadow and the entry to Finish read it.
void FlyingCharacter::SetState(State state) {
  if (state == state_) return;
  state_ = state;
  step_ = nullptr;
  const bool isUnderWater = IsIn({State::Swimming, State::DeathSwimming, State::DeathSwimmingSliding});
  static constexpr std::array kWithoutShadow = {Death::Eaten,     Death::StoneStick, Death::IceHillStoneStick,
                                                Death::FlagMario, Death::AssStick,   Death::IceArcherStick};
  const bool isOffTheGround = std::ranges::find(kWithoutShadow, deathType_) != kWithoutShadow.end();
  Visuals().SetShadowVisible(!isUnderWater && !isOffTheGround && animations->Body().GetNode().IsActive());
  Visuals().CheckTrailsVisibility();
  isAbilityAvailable_ = IsIn({State::Flying, State::SpaceLaunch, State::AbilityRizadoZivev});
  // Entering a state outside the three above ends a running dash, however the flyer got there.
  if (ability_ && !isAbilityAvailable_) ability_->StopAbility();
  step_ = Enter(state);
  Visuals().SetDeathSlidingEffectActive(state == State::DeathSliding);
  OnFlyingCharacterStateChanged.Raise(*this, state);
}

// Does a state's one-time work and returns the step that UpdateFlyingCharacter() then calls; null
// means that the state does nothing by itself and waits for an outside call or event.
FlyingCharacter::Step FlyingCharacter::Enter(State state) {
  switch (state) {
    case State::BeforeJumpDown:
      animations->SetAnimation(AnimationType::Idle, true);
      groundCollisionXPositions_.clear();
      return nullptr;
    case State::JumpDown:
      animations->SetAnimation(Random::Chance(0.5) ? AnimationType::Jump : AnimationType::Diving, true);
      AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::PENGUIN_JUMP);
      Visuals().EndUpgradeJoy();
      return &FlyingCharacter::UpdateJumpState;
    case State::Flying:
    case State::SpaceLaunch:
      animations->PlayRandomFlyAnimation(false, body_.velocity.y > tuning.minYVelocityForSpecialAnimation);
      fartsCount_ = 0;
      return state == State::Flying ? &FlyingCharacter::UpdateFlyingState : &FlyingCharacter::UpdateSpaceLaunchState;
    case State::AbilityRizadoZivev:
      return &FlyingCharacter::UpdateAbilityRizadoZivev;
    case State::Swimming:
      animations->SetAnimation(Random::Chance(0.5) ? AnimationType::Swimming : AnimationType::SwimmingFish, true);
      return &FlyingCharacter::UpdateSwimmingState;
    case State::Rolling:
      animations->SetAnimation(AnimationType::SnowballDefault, true);
      SetAngle(0);
      return &FlyingCharacter::UpdateRollingState;
    case State::DeathSliding:
      return EnterDeathSliding();
    case State::DeathSwimmingSliding:
      way_ = CurvedWay(GetNode().WorldPosition(), tuning.deathSwimmingOffset, tuning.deathSwimmingDuration,
                       tuning.deathSwimmingCurve);
      Visuals().DisableAllTrails();
      return &FlyingCharacter::UpdateDeathSwimmingState;
    case State::DeathFalling:
      return &FlyingCharacter::UpdateDeathFallingState;
    case State::DeathFlagFalling:
      SetAngle(0);
      Visuals().DisableAllTrails();
      return &FlyingCharacter::UpdateDeathFlagFallingState;
    case State::Finish:
      if (deathType_ == Death::Stick) FlightEvents::OnShake.Raise(tuning.stickShakeDuration, tuning.stickShakeRadius);
      body_.velocity = {};
      SetAngle(0);
      EnableColliders(false);
      Visuals().DisableAllTrails();
      return nullptr;
    case State::None:
    case State::AbilityFlying:
    case State::DeathSwimming:
      return nullptr;
  }
  return nullptr;
}

FlyingCharacter::Step FlyingCharacter::EnterDeathSliding() {
  SetAngle(0);
  // Put on the road before way_ takes its start from the world position; in the other order it
  // would slide from the old height.
  GetNode().SetPosition({GetNode().Position().x, 0});
  way_ = CurvedWay(GetNode().WorldPosition(), tuning.deathSlidingOffset, tuning.deathSlidingDuration,
                   tuning.deathSlidingCurve);
  if (body_.velocity.x == 0) way_.End();
  const AnimationType current = animations->CurrentAnimation();
  if (current == AnimationType::FlyAss || current == AnimationType::FlyAssSway) {
    animations->SetAnimation(AnimationType::SlideAss, true);
  } else {
    struct Slide {
      AnimationType first, rest;
      const char* sound;
    };
    static constexpr std::array kSlides = {
        Slide{AnimationType::SlideSit, AnimationType::DeadSit, AudioKeys::InGame::PENGUIN_SLIDE_SIT},
        Slide{AnimationType::Slide, AnimationType::Dead, AudioKeys::InGame::PENGUIN_SLIDE},
        Slide{AnimationType::Turning, AnimationType::None, ""},  // turns on until it stands
        Slide{AnimationType::Wipe, AnimationType::WipeIdle, ""}};
    const Slide& slide = Random::Pick(kSlides);
    // A slide with nothing after it loops; the others play once and make way for a looping rest.
    animations->SetAnimation(slide.first, slide.rest == AnimationType::None);
    animations->AddAnimation(slide.rest, true);
    if (*slide.sound) AudioManager::Instance()->PlayAudioWithKey(slide.sound);
  }
  VibrationManager::Instance()->PlayVibration(tuning.deathSlidingVibration);
  Visuals().DisableAllTrails();
  return &FlyingCharacter::UpdateDeathSlidingState;
}

void FlyingCharacter::Finish(Death deathType) {
  // Set first, because entering Finish uses it for the shadow and the shake.
  deathType_ = deathType;
  SetState(State::Finish);
}

// ---- jump and kick ----
void FlyingCharacter::Jump(Vec2 finishPosition) {
  Visuals().StopHearts();
  Visuals().StopRainbow();
  if (state_ != State::BeforeJumpDown) return CustomDebug::LogWarning("Flying character can't jump!");
  jumpDownFinishPosition_ = finishPosition;
  // The first stage aims straight up, 700 units by default; finishPosition is merely stored above.
  // The stage is prepared before JumpDown makes its step run.
  StartJumpStage(false, GetNode().WorldPosition() + Vec2{0, tuning.jumpUpOffset});
  SetState(State::JumpDown);
  Visuals().RemoveSpring();
}

// Succeeds once for a jump, because the kick itself leaves JumpDown; too early or too late it
// returns false and changes nothing.
bool FlyingCharacter::TryKick(Vec2 kickVelocity, bool isIdeal, Lesson lesson) {
  if (state_ != State::JumpDown) return false;
  isKicked_ = true;
  lesson_ = lesson;
  if (isIdeal) SetSkin(FlyingCharacterSkinType::Naked);
  // Ends a height hold, whose easing would otherwise overwrite the kick's vertical speed on the
  // next step.
  body_.Release();
  body_.velocity = kickVelocity;
  scaler_->StartScale(ScalingType::Stretch, kickVelocity);
  UpdateFiery();
  isNeedRecalculatePredictions_ = true;
  SetState(State::SpaceLaunch);
  return true;
}
// Looks ahead on way_ without moving along it; past the end the time is clamped. The death slides
// reuse way_, so the answer belongs to the jump just while the jump lasts.
float FlyingCharacter::CalculateYPositionInMomentOfFallingDown(float time) const { return way_.PositionIn(time).y; }

// ---- once more ----
void FlyingCharacter::RestoreBody() {
  if (home_) GetNode().SetParent(*home_);
  home_ = {};
  GetNode().SetActive(true);
  animations->Body().GetNode().SetActive(true);
  SetAngle(0);
}
// Shared by Relaunch() and Revive(). It switches the colliders off and lifts the flyer 50 units,
// and relies on the caller having started EnableInteractionsDelayed() to switch them on again.
// deathType_ is cleared before SetState(), or the shadow would still follow the old death.
void FlyingCharacter::TakeOffAgain(Vec2 velocity) {
  ++flight_;
  RestoreBody();
  animations->Body().isMirrored = false;
  EnableColliders(false);
  isFiery_ = false;
  lastCollideXVelocity_ = 0;
  body_.Release();
  body_.velocity = velocity;
  GetNode().SetWorldPosition(GetNode().WorldPosition() + Vec2{0, 50});
  scaler_->StartScale(ScalingType::Stretch, velocity);
  isNeedRecalculatePredictions_ = true;
  deathType_ = Death::None;
  SetState(State::Flying);
}

void FlyingCharacter::Relaunch(Vec2 velocity) {
  if (state_ != State::Finish) return;
  // The wait comes first inside, so the colliders go on 0.25 s later, after TakeOffAgain() has
  // switched them off.
  Start(EnableInteractionsDelayed(0.25f));
  TakeOffAgain(velocity);
}
// Does more than Relaunch(): it drops the egg, trails and dash velocity, and clears the raycast
// flag for 0.3 s, where Relaunch() leaves that flag as it was until its delay ends. It checks the
// state alone; whether the kind of death allows a revival is CanRevived()'s question.
bool FlyingCharacter::Revive(Vec2 velocity) {
  if (state_ != State::Finish) return false;
  DeleteEgg();
  Visuals().DisableAllTrails();
  Visuals().StopRainbow(true);
  Visuals().SetTrailActive(TrailType::Water, false);
  dashVelocity_ = {};
  raycastEnabled_ = false;
  Start(EnableInteractionsDelayed(0.3f));
  TakeOffAgain(velocity);
  return true;
}
Task<> FlyingCharacter::EnableInteractionsDelayed(float delay) {
  co_await Delay(delay);
  EnableColliders(true);
  raycastEnabled_ = true;
}
void FlyingCharacter::EnableColliders(bool isEnabled) { characterCollider->SetEnabled(isEnabled); }
bool FlyingCharacter::CanRevived() const {
  return deathType_ != Death::Eaten && deathType_ != Death::AssStick && deathType_ != Death::IceArcherStick;
}

// ---- the dash ----
void FlyingCharacter::StartAbility() {
  if (!ability_ || !isAbilityAvailable_ || !IsIn({State::SpaceLaunch, State::Flying})) return;
  ability_->StartAbility();
  // The ability may decline to start, so the flight stays as it is until the ability says it is
  // active.
  if (!ability_->IsAbilityActive()) return;
  const AnimationType current = animations->CurrentAnimation();
  const bool isRearFirst = current == AnimationType::FlyAss || current == AnimationType::FlyAssSway;
  dashVelocity_ = {};
  // Stored before the next line cuts it: rising at 800 stores 800 and leaves 0, falling at -300
  // stores 0 and keeps -300.
  velocityBeforeDash_ = {0, std::max(0.f, body_.velocity.y)};  // it starts level
  body_.velocity.y = std::min(0.f, body_.velocity.y);
  const AnimationType dash = Random::Chance(0.5) ? AnimationType::AbilityFirst : AnimationType::AbilitySecond;
  animations->SetAnimation(isRearFirst ? AnimationType::AbilityAss : dash, true);
  SetState(State::AbilityRizadoZivev);
  scaler_->StartScale(ScalingType::XSquash, {5000, 4000});  // long and thin, whatever its speed
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::PENGUIN_ABILITY);
  DiveStarted.Raise();
}
void FlyingCharacter::StopAbility() {
  if (state_ != State::AbilityRizadoZivev) return;
  // Needed here because Flying allows the ability, so SetState() would not stop it.
  ability_->StopAbility();
  isNeedRecalculatePredictions_ = true;
  SetState(State::Flying);
}
void FlyingCharacter::StopCommonAbility() {
  if (ability_ && ability_->AbilityType() == FlyingCharacterAbilityType::Flying) StopAbility();
}

// Whether a dash that starts now would come down on it.
bool FlyingCharacter::IsFlyingCharacterWithRizadoZivevAbilityHitObstacle(const ObstacleGeneral& obstacle,
                                                                         const RoadStep& road) const {
  const Vec2 position = GetNode().WorldPosition(), velocity = body_.velocity;
  const float height = position.y - obstacle.PositiveColliderYPosition();
  if (height < MAX_OBSTACLE_HEIGHT || state_ == State::AbilityRizadoZivev) return false;
  if (state_ == State::SpaceLaunch && lesson_ != Lesson::Dash) return false;
  if (!ability_ || !ability_->IsAbilityAvailable()) return false;
  const Vec2 acceleration = ability_->Acceleration();
  // Solves for the time to fall by height under both accelerations; a rise counts as 0, as
  // StartAbility() cuts it off. From 2500 above, with -1500 from the ability and -3500 of gravity,
  // it takes 1 s; an x velocity of -2000 and an x acceleration of -1000 then lead 2500 towards
  // negative x.
  const auto time =
      LaterRoot((acceleration.y + tuning.gravityAccelerationDownMoving) / 2, std::min(velocity.y, 0.f), height);
  if (!time) return false;
  const float x = position.x + velocity.x * *time + acceleration.x * *time * *time / 2;
  // x leaves out the road's movement, so each border is shifted by the drift until it is met.
  const auto whenMet = [&](float border) { return border - road.DriftUntilMeeting(border); };
  return x >= whenMet(obstacle.LeftColliderXPosition()) && x <= whenMet(obstacle.RightColliderXPosition()) &&
         obstacle.CanTutorialCollide();
}

// ---- looks ----
void FlyingCharacter::SetSkin(FlyingCharacterSkinType skinType) {
  if (skinType == skinType_) return;
  const auto info = std::ranges::find(flyingCharactersSkinsInfos, skinType, &SkinInfo::skinType);
  // An unknown skin leaves skinType_ as it was, so the next request for it searches again.
  if (info == flyingCharactersSkinsInfos.end())
    return CustomDebug::LogWarning("Cant find skin with type : {}", NameOf(skinType));
  skinType_ = skinType;
  animations->Body().Player().SetSkin(info->skinName);
}
bool FlyingCharacter::WasFieryAtLastCollide() const {
  // With the default of -4500, -5000 counts and -4000 doesn't; a body with no horizontal speed
  // never counts, nor does the 0 set at a fresh start.
  return body_.velocity.x != 0 && lastCollideXVelocity_ <= tuning.fieryFlyingCharacterMinSpeed;
}
std::string FlyingCharacter::SpecialDeadAnimationName() const {
  const auto poses = animations->SpecialDeadAnimations();
  const std::string current = CurrentAnimationName();
  // A pose that already is a special one is kept, so the death doesn't switch to another;
  // otherwise one is picked at random.
  return std::ranges::find(poses, current) != poses.end() ? current : RandomObject(poses);
}
