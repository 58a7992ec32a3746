// What obstacles do with the flyer, and what it can still do on the ground.
#include "core/audio/audio_manager.h"
#include "core/keys/audio_keys.h"
#include "economy/boosters/boosters_inventory.h"
#include "gameplay/flight/collidables/egg_character.h"
#include "gameplay/flight/flyer/flying_character.h"

using State = FlyingCharacterState;
using Death = FlyingCharacterDeathType;

// ---- what obstacles do to it ----
void FlyingCharacter::StartSwimming(const Swim& swim) {
  // A refused call only logs: neither the swim nor the state is touched. Sliding after death is
  // accepted here, while StartRolling refuses it.
  if (!IsIn({State::SpaceLaunch, State::Flying, State::DeathSliding, State::AbilityRizadoZivev}))
    return CustomDebug::Log("Flying character can't swim from state {}", NameOf(state_));
  // UpdateSwimmingState advances this copy, so the caller's swim stays as it was.
  swim_ = swim;
  SetState(State::Swimming);
}

void FlyingCharacter::StartRolling(const Roll& roll) {
  if (!IsIn({State::SpaceLaunch, State::Flying, State::AbilityRizadoZivev}))
    return CustomDebug::Log("Flying character can't roll from state {}", NameOf(state_));
  StopAbility();
  roll_ = roll;
  // The limit works on the signed velocity, so with a negative limit it is the least speed
  // downwards: for -300, a flyer rising at 200 starts at -300 and one falling at -500 keeps -500.
  roll_.fallingVelocity = std::min(body_.velocity.y, roll.maxFallingVelocity);
  // Only the height jumps; x stays, so the roll begins under or over the place of the hit.
  if (roll.isFallingImmediately) GetNode().SetWorldPosition({GetNode().WorldPosition().x, roll.fallingHeight});
  SetState(State::Rolling);
}

void FlyingCharacter::StartDeathFalling(Vec2 startVelocity, float gravityAcceleration, Death deathType) {
  if (!IsIn({State::Flying, State::AbilityRizadoZivev})) return;
  // Asked only after the state check, so a call that is refused anyway can't spend a shield. A
  // used shield leaves the flight as it was.
  if (BoostersInventory::Instance()->TryUseBooster(BoosterType::Shield, true)) return;
  deathFall_ = {startVelocity, gravityAcceleration};
  // From here the fall moves by deathFall_, which has its own velocity and gravity.
  body_.velocity = {};
  deathType_ = deathType;
  animations->Body().isMirrored = true;
  SetState(State::DeathFalling);
}

void FlyingCharacter::SetCharacterPositionAndFinishHim(Vec2 finishPosition) {
  GetNode().SetWorldPosition(finishPosition);
  SetState(State::Finish);
}

// Caught by the flag it slides down the pole, jumps off and stands. Each way waits for its clip.
void FlyingCharacter::StartDeathFlagFalling(float downFlagMarioYPosition, float duration, Node& parent) {
  static constexpr float X_OFFSET_ON_FLAG_MARIO = 0, JUMP_FROM_FLAG_DURATION = 0.5f;
  // Read before the parent changes, or it would name the pole's node instead of the old parent.
  home_ = GetNode().Parent();
  GetNode().SetParent(parent);
  GetNode().SetPosition({0, GetNode().WorldPosition().y});
  deathType_ = Death::FlagMario;
  animations->AddAnimation(AnimationType::CollisionFlagIdle, true);
  // The two ways are chained by their callbacks: the end of the slide starts the jump, and the end
  // of the jump sets Finish. Both are driven by UpdateDeathFlagFallingState.
  StartDescent({X_OFFSET_ON_FLAG_MARIO, downFlagMarioYPosition}, duration, [this] {
    animations->SetAnimation(AnimationType::CollisionFlagJump, false);
    AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::FLAG_MARIO_WHOOSH);
    const float x = GetNode().Position().x - tuning.xOffsetBeforeDescentFromFlagMario;
    StartDescent({x, 0}, JUMP_FROM_FLAG_DURATION, [this] {
      animations->AddAnimation(AnimationType::CollisionFlagResult, true);
      SetState(State::Finish);
    });
  });
  SetState(State::DeathFlagFalling);
}
// Works in positions local to the parent. The way takes an offset and not an end point: from
// height 400 to 100 it gets -300.
void FlyingCharacter::StartDescent(Vec2 endPosition, float duration, std::function<void()> atEnd) {
  static const Curve kEven;
  const Vec2 start = GetNode().Position();
  descent_ = {CurvedWay(start, endPosition - start, duration, kEven), std::move(atEnd)};
}

// ---- fun on the ground ----
bool FlyingCharacter::IsFartAvailable() const {
  // With a maximum of 3, counts 0, 1 and 2 pass. Fart() doesn't check this itself, so callers must
  // ask first.
  return state_ == State::DeathSliding && animations->IsFartAnimationAvailable() &&
         fartsCount_ < tuning.deathSlidingFartMaxCount;
}
void FlyingCharacter::Fart() {
  animations->SetAnimation(AnimationType::Fart, false);
  animations->AddAnimation(AnimationType::Dead, true);
  ++fartsCount_;
  // Moves the end of the very way that UpdateDeathSlidingState follows, so the slide under way
  // changes its length.
  way_.MoveEnd(tuning.deathSlidingFartOffset);
  Visuals().PlayFart();
}

void FlyingCharacter::WhackAMole(bool isImmediately, int count) {
  struct Whack {
    AnimationType first, rest;
  };
  static constexpr std::array kWhacks = {Whack{AnimationType::BitFirstWhack, AnimationType::BitFirstWhackIdle},
                                         Whack{AnimationType::BitSecondWhack, AnimationType::BitSecondWhackIdle},
                                         Whack{AnimationType::BitThirdWhack, AnimationType::BitThirdWhackIdle}};
  // The sound and the event come before the count is looked at, so they also happen for a count
  // that shows no clip.
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::SNOW_COLLISION_STICK);
  OnWhacked.Raise();
  if (isImmediately) {
    animations->SetAnimation(AnimationType::BitKillImmediately, false);
    return Visuals().SetShadowVisible(false);
  }
  // Counts start at 1 and the table at 0: count 3 takes the last entry, while 0 or 4 leaves the
  // animation alone.
  if (count < 1 || count > static_cast<int>(kWhacks.size())) return;
  const Whack& whack = kWhacks[static_cast<std::size_t>(count - 1)];
  animations->SetAnimation(whack.first, false);
  animations->AddAnimation(whack.rest, true);
  if (count > 1) Visuals().SetShadowVisible(false);
}
void FlyingCharacter::ReturnFlyingCharacter() { animations->SetAnimation(AnimationType::Return, false); }

void FlyingCharacter::LayEgg() {
  if (state_ != State::Finish) return;
  Node& egg = GetWorld().Instantiate(*eggTemplate, GetNode());
  egg.SetWorldPosition(eggInitTransform->WorldPosition());
  currentEgg_ = egg.Get<EggCharacter>();
  // The handle is empty if the template has no EggCharacter, hence the check here and in
  // DeleteEgg.
  if (currentEgg_) currentEgg_->Init(IsFlipped());
}
void FlyingCharacter::DeleteEgg() {
  if (currentEgg_) currentEgg_->GetNode().Destroy();
}
