#pragma once
#include <deque>
#include <memory>
#include <optional>
#include <stop_token>

#include "engine/scene/object.h"
#include "engine/time/task.h"
#include "services/ads/posters/advertising_placement.h"

// The billboards of one kind. Whoever needs one gets it with something on it and brings it back.
class PlacementContainer {
 public:
  struct Counts {
    int preloading = 1;  // how many are filled when a single one was asked for in vain
    int max = 1;         // that ever exist
    float patience = 1;  // seconds of the game for a billboard to prove that there is something on it
  };
  PlacementContainer(IPlacementFactory& factory, Counts counts) : factory_(factory), counts_(counts) {}

  Task<> Initialize(int count);
  Task<> Preload(int count, std::stop_token cancellation);
  // Null when there is none. With `preload`, one that may still be loading gets its chance; else loading begins, for
  // the next who asks. What a cancelled request was about to get stays in the pool.
  Task<IAdvertisingPlacement*> TryGetReadyPlacement(std::stop_token cancellation, bool preload);
  // Whether all came. What did come is in the list either way, and the caller's to release.
  Task<bool> TryGetReadyPlacements(int count, std::vector<IAdvertisingPlacement*>& placements,
                                   std::stop_token cancellation, bool preload);
  void Release(IAdvertisingPlacement& placement);
  int GetReadyCount() const;

 private:
  struct Entry {
    Ref<IAdvertisingPlacement> placement;
    Subscription readiness = {};  // while it is in the pool
    int readySince = 0;           // 0: it isn't ready; the smallest is handed out first
    bool IsPooled() const { return placement && bool(readiness); }
    bool IsReady() const { return IsPooled() && readySince > 0; }
  };
  int Missing(int count) const;
  Task<> Create(int count);
  void CreateOne();
  void TakeBack(Entry& entry);
  void ReadyChanged(Entry& entry, bool isReady);
  Entry* OldestReady();
  Task<Entry*> Select(std::stop_token cancellation, bool preload);
  Task<bool> Prove(Entry& entry, std::stop_token cancellation);

  IPlacementFactory& factory_;
  const Counts counts_;
  std::deque<Entry> entries_;  // all that were ever made, in that order
  int lastReady_ = 0;
  std::optional<Task<>> creation_;
};
