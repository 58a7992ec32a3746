#include "gameplay/level/fatality/fatality_manager.h"

#include "core/util/collections.h"
#include "gameplay/boards/falling_board.h"
#include "gameplay/flight/flyer/flying_character.h"

template struct Registered<FatalityManager>;

namespace {
FatalityType TypeOf(const Asset<Template>& scene) { return scene->Root().Get<FatalityBase>()->Type(); }
}  // namespace

bool FatalityManager::IsFatalityAvailable(FatalityType type, const FlyingCharacter& flyingCharacter) const {
  const std::string pose = flyingCharacter.CurrentAnimationName();
  if (type == FatalityType::Shark) return Contains(flyingCharacterFatalitySharkAnimationNames, pose);
  return type != FatalityType::None && !Contains(flyingCharacterNonFatalityTwerkAnimationNames, pose);
}

bool FatalityManager::StartFatality(const FlyingCharacter& flyingCharacter, bool isRecordFatality) {
  if (flyingCharacter.DeathType() == FlyingCharacterDeathType::FlagMario || Random::Unit() >= fatalityChance)
    return false;
  auto available = isRecordFatality ? recordFatalities : nonRecordFatalities;
  std::erase_if(available, [&](const auto& scene) {
    return TypeOf(scene) == lastActiveFatalityType_ || !IsFatalityAvailable(TypeOf(scene), flyingCharacter);
  });
  auto necessary = available;
  std::erase_if(necessary, [&](const auto& scene) { return !Contains(necessaryFatalitiesTypes, TypeOf(scene)); });
  const auto chosen = RandomObject(necessary.empty() ? available : necessary);
  if (!chosen) return false;
  activeFatality_ = GetWorld().Instantiate(*chosen, GetNode()).Get<FatalityBase>();
  lastActiveFatalityType_ = activeFatality_->Type();
  if (lastActiveFatalityType_ != FatalityType::Shark) {  // the guests look over the top of the board
    const float scale = FallingBoard::ScaleForWindow();
    activeFatality_->GetNode().SetScale({scale, scale});
  }
  const Vec2 penguin = flyingCharacter.GetNode().WorldPosition();
  if (lastActiveFatalityType_ == FatalityType::Shark)
    flyingCharacter.Animations().SetAnimation(FlyingCharacterAnimationType::FatalityShark, false);
  activeFatality_->StartFatality(lastActiveFatalityType_ == FatalityType::Shark ? penguin : Vec2{penguin.x, 0});
  return true;
}

void FatalityManager::StopFatality() {
  if (!activeFatality_) return;
  activeFatality_->StopFatality();
  activeFatality_->GetNode().Destroy();
}
