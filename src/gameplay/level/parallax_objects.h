#pragma once
#include <vector>

#include "engine/scene/node.h"

// Single things that move with the road, such as what is left of an obstacle.
class ParallaxObjects : public Component {
 public:
  REFLECT(ParallaxObjects)
  void AddParallaxObject(Node& object, float speedCoefficient);  // it becomes a child of this node
  bool RemoveParallaxObject(const Node& object);
  void UpdateParallaxObjects(Vec2 offset);

 private:
  struct ParallaxObject {
    float speedCoefficient;
    Ref<Node> object;
  };
  std::vector<ParallaxObject> objects_;
};
