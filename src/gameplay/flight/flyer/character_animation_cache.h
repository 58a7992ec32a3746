#pragma once
#include "engine/animation/skeleton_animation.h"
#include "engine/reflect/enum.h"
#include "engine/scene/template.h"

// Sleeps in place of the real character after the program has started.
class FakeCharacter : public Component {
 public:
  REFLECT(FakeCharacter, characterAnimation, idleAnimationName, idleAnimationsCount)
  Event<> OnIdleFinished;
  void SetSkin(const std::string& skinName) { characterAnimation->Player().SetSkin(skinName); }
  void OnEnable() override;
  void OnStart() override;

 private:
  Ref<SkeletonAnimation> characterAnimation;
  std::string idleAnimationName;
  int idleAnimationsCount = 1;
  int currentIdlesCount_ = 0;
};

// A skeleton's clips by what they mean to the game. Its file says which clip has which role.
template <class Type>
class ClipsByType {
 public:
  void Read(const Skeleton& skeleton) {
    for (const Type type : ValuesOf<Type>())
      if (const auto& names = skeleton.Role(NameOf(type)); !names.empty())
        clips_.emplace_back(type, skeleton.FindClip(names.front()));
  }
  const Clip* Find(Type type) const {  // null when the skeleton has none
    const auto found = std::ranges::find(clips_, type, &Entry::first);
    return found == clips_.end() ? nullptr : found->second;
  }
  Type TypeOfClip(const Clip* clip) const {
    const auto found = std::ranges::find(clips_, clip, &Entry::second);
    return clip && found != clips_.end() ? found->first : Type::None;
  }

 private:
  using Entry = std::pair<Type, const Clip*>;
  std::vector<Entry> clips_;
};

// The base of the batter's and the flyer's animation tables. Until the first match of a run of the program
// a fake character may stand in; nothing can be played before it has gone. A tap wakes it at once.
class CharacterAnimationCache : public Component {
 public:
  REFLECT(CharacterAnimationCache, characterAnimation, (fakeCharacterTemplate, .optional = true),
          transitionAnimationName, idleAnimationName)
  bool IsMainAnimationAvailable() const { return isMainAnimationAvailable; }
  void SetSkin(const std::string& skinName);

  void OnCreate() override;  // subclasses with hooks of their own call these first
  void OnEnable() override;

 protected:
  Ref<SkeletonAnimation> characterAnimation;
  bool isMainAnimationAvailable = true;

 private:
  void FakeCharacter_OnIdleFinished();
  Asset<Template> fakeCharacterTemplate;
  std::string transitionAnimationName, idleAnimationName;
  Ref<FakeCharacter> currentFakeCharacter_;
  Subscription fakeCharacter_;
};
