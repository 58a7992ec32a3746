#pragma once
#include "core/types/background_type.h"
#include "engine/scene/component.h"

// Among the stars and in the village a flight has a tune of its own. A short visit doesn't change it.
class FlightMusic : public Component {
 public:
  float spaceHeight = 3000;
  float patience = 1;  // seconds
  REFLECT(FlightMusic, spaceHeight, patience)

  void OnEnable() override;
  void Tick(float dt) override;

 private:
  const char* PlaceTune() const;
  BackgroundType place_ = BackgroundType::StartLocation;
  bool isFlying_ = false;
  std::string tune_;
  float otherwise_ = 0;  // seconds for which another one would have suited
};
