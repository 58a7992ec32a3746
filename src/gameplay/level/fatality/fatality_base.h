#pragma once
#include "engine/math/vec2.h"
#include "engine/reflect/enum.h"
#include "engine/scene/component.h"

ENUM(FatalityType, None = 0, Ninja = 1, Shark = 2, Twerk = 3)

// A short comic scene around the resting penguin that closes a match. Its actors are its children and
// begin by themselves.
class FatalityBase : public Component {
 public:
  static inline Event<FatalityType> OnFatalityStarted, OnFatalityEnded;
  REFLECT(FatalityBase, fatalityType, falalitySound)

  void StartFatality(Vec2 position);
  void StopFatality() { OnFatalityEnded.Raise(fatalityType); }
  FatalityType Type() const { return fatalityType; }

  void OnEnable() override;
  void OnStart() override { StopFatality(); }  // by now every actor has begun, which is all that others wait for

 private:
  FatalityType fatalityType = FatalityType::None;
  std::string falalitySound;
};
