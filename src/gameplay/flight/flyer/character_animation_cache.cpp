#include "gameplay/flight/flyer/character_animation_cache.h"

#include "economy/record/statistics_manager.h"
#include "engine/platform/input.h"
#include "engine/scene/world.h"

template struct Registered<FakeCharacter>;

void FakeCharacter::OnEnable() {
  Listen(characterAnimation->Player().completed, [this] {
    // Equality, not >=, makes the counter raise the event once, even if more completions follow.
    if (++currentIdlesCount_ == idleAnimationsCount) OnIdleFinished.Raise();
  });
}
void FakeCharacter::OnStart() {
  // With no idle to play no completion would come, so the wait ends here.
  if (idleAnimationsCount < 1) OnIdleFinished.Raise();
  for (int i = 0; i < idleAnimationsCount; ++i)
    i == 0 ? characterAnimation->Play(idleAnimationName, false) : characterAnimation->Queue(idleAnimationName, false);
}

void CharacterAnimationCache::OnCreate() {
  if (!fakeCharacterTemplate || !StatisticsManager::Instance()->CanUseFakeFlyingCharacter) return;
  Node& fake = GetWorld().Instantiate(*fakeCharacterTemplate, GetNode());
  fake.SetPosition({});
  currentFakeCharacter_ = fake.Get<FakeCharacter>();
  isMainAnimationAvailable = false;
  characterAnimation->isShown = false;
  fakeCharacter_ = currentFakeCharacter_->OnIdleFinished.Subscribe([this] { FakeCharacter_OnIdleFinished(); });
}

void CharacterAnimationCache::OnEnable() {
  Listen(characterAnimation->Player().completed, [this](const Clip& clip) {
    if (!isMainAnimationAvailable && clip.name == transitionAnimationName) isMainAnimationAvailable = true;
  });
  Listen(Input::pointer, [this](const PointerEvent& event) {
    if (isMainAnimationAvailable || event.phase != PointerPhase::Down) return;
    if (currentFakeCharacter_) currentFakeCharacter_->OnIdleFinished.Raise();
    isMainAnimationAvailable = true;  // the same tap may start a match
  });
}

void CharacterAnimationCache::SetSkin(const std::string& skinName) {
  characterAnimation->Player().SetSkin(skinName);
  if (currentFakeCharacter_) currentFakeCharacter_->SetSkin(skinName);
}

void CharacterAnimationCache::FakeCharacter_OnIdleFinished() {
  // The subscription goes first, so a later raise can't start the hand-over again.
  fakeCharacter_ = {};
  currentFakeCharacter_->GetNode().Destroy();
  characterAnimation->isShown = true;
  if (transitionAnimationName.empty()) {
    isMainAnimationAvailable = true;
    characterAnimation->Play(idleAnimationName, true);
    return;
  }
  characterAnimation->Play(transitionAnimationName, false);
  characterAnimation->Queue(idleAnimationName, true);
}
