#pragma once
#include "gameplay/posters/billboard_updater.h"

class AirPlacement;
class FlyingCharacter;

// A plane or a balloon for a penguin that flies high and level.
class AirBillboardUpdater : public BillboardUpdater {
 public:
  REFLECT(AirBillboardUpdater)

 protected:
  void PostLoad() override;

 private:
  Task<> Initialize();
  void DistanceChanged();
  Task<> Create();
  bool IsInAirZone() const;
  void ReleasePassed(const FlyingCharacter& flyer);
  void Follow(const FlyingCharacter& flyer);
  void Release();

  Ref<AirPlacement> current_;
  float offsetFromFlyer_ = 0;
  bool isCreating_ = false;
};
