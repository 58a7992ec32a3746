#pragma once
#include "engine/reflect/enum.h"
#include "engine/scene/component.h"

ENUM(FatalityType, None = 0, Ninja = 1, Shark = 2, Twerk = 3)

// A scene that closes a match.
class FatalityBase : public Component {
 public:
  static inline Event<FatalityType> OnFatalityStarted;
  REFLECT(FatalityBase)
};
