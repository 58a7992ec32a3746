/*
 * Joins a provider and a visible node into a billboard that a container can lend out, and supplies
 * the factory for such billboards. The factory registers itself with the placement service under
 * its type T, along with its limits. It makes billboards under a container node and puts returned
 * ones back there.
 */
#pragma once
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "services/ads/posters/advertising_placement_service.h"
#include "services/ads/posters/gadsme_placement_provider.h"

// A billboard of the world. It stands out of sight while it fills, and disappears until somebody needs it.
class GadsmeAdvertisingPlacementBehaviour : public Component, public IAdvertisingPlacement {
 public:
  REFLECT(GadsmeAdvertisingPlacementBehaviour, placementProvider, targetSceneObject)
  IAdvertisingProvider& Provider() const override { return *placementProvider; }
  bool IsLoading() const override { return isLoading_; }
  bool IsSelected() const override { return isSelected_; }

  // Both flags are still false at first, so a new billboard starts out of sight.
  void Initialize() override { Hide(); }
  void Select() override;
  void Release() override;
  void Restart() override { placementProvider->Restart(); }
  void Load() override;
  void OnLoaded() override;
  // Clears the flag alone, so that the next Load asks the provider again; the node stays as it is.
  void OnLoadFailed() override { isLoading_ = false; }
  bool CheckReady() override;
  void SetScale(float scale) { targetSceneObject->SetScale({scale, scale}); }
  void SetInteractable(bool interactable) { placementProvider->SetInteractable(interactable); }

 private:
  void Show() { targetSceneObject->SetActive(true); }
  void Hide();

  Ref<GadsmePlacementProvider> placementProvider;
  Ref<Node> targetSceneObject;  // what can be seen of it
  bool isLoading_ = false, isSelected_ = false;
};

// Makes the billboards of one kind and keeps those that nobody needs.
class MonoPlacementFactory : public Component, public IPlacementFactory {
 public:
  REFLECT(MonoPlacementFactory, container, placement, preloadingCount, maxCount, waitInterval)

 protected:
  // The order is that of the fields in Counts, so waitInterval becomes the patience.
  PlacementContainer::Counts Counts() const { return {preloadingCount, maxCount, waitInterval}; }
  Ref<Node> container;  // far outside the view
  Asset<Template> placement;

 private:
  int preloadingCount = 1, maxCount = 1;
  float waitInterval = 1;  // seconds of the game
};

// T has to be a component on the template's instance and an IAdvertisingPlacement, with a Restart
// of its own.
template <class T>
class MonoPlacementFactoryTyped : public MonoPlacementFactory {
 public:
  void Construct(Services& services) override {
    if (auto* service = services.Find<AdvertisingPlacementService>()) service->Register<T>(*this, Counts());
  }
  IAdvertisingPlacement& Create() override { return *GetWorld().Instantiate(*placement, *container).template Get<T>(); }
  void Return(IAdvertisingPlacement& returned) override {
    // The cast gives null for a billboard of another type, which is then left untouched.
    auto* own = dynamic_cast<T*>(&returned);
    if (!own) return;
    own->GetNode().SetParent(*container);
    own->GetNode().SetPosition({});
    own->Restart();
  }
};
