/*
 * Finds the container of billboards for a class and hands the request on to it. The class given at
 * Register is the key for all the rest, so Register comes first; without it, requests end at once
 * with nothing.
 */
#pragma once
#include <map>
#include <typeindex>

#include "services/ads/posters/placement_container.h"

// Where the game gets billboards, by the class of their placements. Of a class that no factory registered there are
// none, which is no mistake.
class AdvertisingPlacementService {
 public:
  template <class T>
  void Register(IPlacementFactory& factory, PlacementContainer::Counts counts) {
    // A second registration of the same class changes nothing: the first factory and counts stay.
    containers_.try_emplace(typeid(T), factory, counts);
  }
  template <class T>
  Task<> Initialize(int count) {
    if (auto* container = Find(typeid(T))) co_await container->Initialize(count);
  }
  template <class T>
  Task<> Preload(int count, std::stop_token cancellation) {
    if (auto* container = Find(typeid(T))) co_await container->Preload(count, cancellation);
  }
  template <class T>
  Task<T*> TryGetPlacement(std::stop_token cancellation, bool preload) {
    auto* container = Find(typeid(T));
    if (!container) co_return nullptr;
    // The cast isn't checked, so the factory registered for T must create T.
    co_return static_cast<T*>(co_await container->TryGetReadyPlacement(cancellation, preload));
  }
  template <class T>
  Task<bool> TryGetPlacements(int count, std::vector<IAdvertisingPlacement*>& placements, std::stop_token cancellation,
                              bool preload) {
    auto* container = Find(typeid(T));
    co_return container&& co_await container->TryGetReadyPlacements(count, placements, cancellation, preload);
  }
  template <class T>
  int GetReadyCount() {
    const auto* container = Find(typeid(T));
    return container ? container->GetReadyCount() : 0;
  }
  void Release(IAdvertisingPlacement& placement) {
    // Looks up the object's actual class, so a class derived from the registered one isn't found.
    if (auto* container = Find(typeid(placement))) container->Release(placement);
  }

 private:
  PlacementContainer* Find(std::type_index type) {
    const auto found = containers_.find(type);
    return found == containers_.end() ? nullptr : &found->second;
  }
  // A map keeps its elements in place, so a container found before a co_await stays valid while
  // other classes are registered.
  std::map<std::type_index, PlacementContainer> containers_;
};
