#pragma once
#include "gameplay/level/locations/background.h"

ENUM(ElementType, FlyingCharacter = 0, BeatingCharacter = 1, SnowGround = 2, SnowStart = 3, ProposalAnchor = 4,
     Grail = 5, MenuChest = 6)

// Marks where somebody or something stands in the start location.
class ScriptForFindingElements : public Component {
 public:
  ElementType elementTransformType = ElementType::FlyingCharacter;
  REFLECT(ScriptForFindingElements, elementTransformType)
};

// Where every match begins.
class StartBackground : public Background {
 public:
  REFLECT(StartBackground)
  Node* GetCurrentElementTransform(ElementType type) const;  // null when nothing is marked so
  void OnStart() override;
};
