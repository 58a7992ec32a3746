/*
 * The base class holds a flag, and the derived one works it out from what hangs on its placement.
 * IsReady repeats the last answer, while CheckReady in the derived class looks again and may raise
 * ReadyChanged on the way.
 */
#pragma once
#include "engine/scene/component.h"
#include "services/ads/posters/advertising_placement.h"
#include "services/ads/posters/gadsme_placement.h"

// Tells a billboard's pool whether there is something on it.
class AdvertisingProvider : public Component, public IAdvertisingProvider {
 public:
  REFLECT(AdvertisingProvider)
  bool IsReady() const override { return isReady_; }
  void Load() override {}
  bool CheckReady() override { return isReady_; }
  virtual void SetInteractable(bool /*interactable*/) {}
  virtual void Restart() {}

 protected:
  void SetReady(bool isReady) {
    // The new value is stored before the event goes out, so a listener that asks IsReady gets it.
    // A repeated value raises nothing.
    if (std::exchange(isReady_, isReady) != isReady) ReadyChanged.Raise(isReady);
  }

 private:
  bool isReady_ = false;
};

class GadsmePlacementProvider : public AdvertisingProvider {
 public:
  REFLECT(GadsmePlacementProvider, placementName, placement)
  const std::string& PlacementName() const { return placementName; }
  GadsmePlacement& Placement() const { return *placement; }

  bool CheckReady() override;
  void SetInteractable(bool interactable) override { placement->SetClickable(interactable); }
  void Restart() override { placement->SetClickable(interactableDefault_); }

  void OnCreate() override;

 private:
  void PlacementChanged();
  Task<> TryChangeState();

  std::string placementName;  // the game's own name of the place, for analytics
  Ref<GadsmePlacement> placement;
  // Taken from the placement in OnCreate; Restart puts it back after SetInteractable.
  bool interactableDefault_ = false;
};
