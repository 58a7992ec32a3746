/*
 * Lends out billboards with something on them and takes them back. An entry is in the pool while
 * its readiness subscription lives: Select drops it to reserve the entry, TakeBack renews it. A
 * request takes the billboard that has been ready longest and lets it prove itself, or starts
 * loading for a later caller. The longer methods are coroutines, so entries can change during each
 * wait.
 */
#include "services/ads/posters/placement_container.h"

#include <algorithm>

#include "engine/time/waits.h"

// ---- making and filling ----

int PlacementContainer::Missing(int count) const {
  // Lent billboards count too, and the result can be negative. With a maximum of 5 and 3 entries,
  // a count of 9 gives 5 - 3 = 2 and a count of 2 gives -1.
  return std::min(count, counts_.max) - static_cast<int>(entries_.size());
}
void PlacementContainer::CreateOne() {
  IAdvertisingPlacement& placement = factory_.Create();
  placement.Initialize();
  TakeBack(entries_.emplace_back(&placement));
}
Task<> PlacementContainer::Create(int count) {
  // Asked anew after each frame, so billboards that CreateOne added elsewhere meanwhile are
  // counted.
  while (Missing(count) > 0) {
    CreateOne();
    co_await NextFrame();
  }
}
Task<> PlacementContainer::Initialize(int count) { return Create(count); }

// One after the other.
Task<> PlacementContainer::Preload(int count, std::stop_token cancellation) {
  // What is ready or already loading in the pool is subtracted: of 3 asked for, with 1 ready and 1
  // loading, 1 remains to be loaded.
  int wanted = count - GetReadyCount() - static_cast<int>(std::ranges::count_if(entries_, [](const Entry& e) {
                 return e.IsPooled() && !e.IsReady() && e.placement->IsLoading();
               }));
  for (std::size_t i = 0; wanted > 0 && i < entries_.size(); ++i) {
    Entry& entry = entries_[i];
    if (!entry.IsPooled() || entry.placement->IsLoading() || entry.placement->Provider().CheckReady()) continue;
    entry.placement->Load();
    // Ends on cancellation, when the entry leaves the pool, or when loading succeeds or fails. A
    // failure also uses up one of the wanted.
    co_await Until([&] { return cancellation.stop_requested() || !entry.IsPooled() || !entry.placement->IsLoading(); });
    if (cancellation.stop_requested()) co_return;
    --wanted;
    co_await NextFrame();
  }
}

void PlacementContainer::ReadyChanged(Entry& entry, bool isReady) {
  // A repeated true keeps its number, and so its place. If A has 1 and B has 2, and A empties and
  // fills again, A gets 3 and B goes first.
  if (!isReady)
    entry.readySince = 0;
  else if (!entry.readySince)
    entry.readySince = ++lastReady_;
  if (isReady)
    entry.placement->OnLoaded();
  else if (entry.placement->IsLoading())
    entry.placement->OnLoadFailed();
}
void PlacementContainer::TakeBack(Entry& entry) {
  IAdvertisingProvider& provider = entry.placement->Provider();
  // The callback refers to the entry itself, which works because a deque growing at its end
  // doesn't move its elements.
  entry.readiness = provider.ReadyChanged.Subscribe([this, &entry](bool isReady) { ReadyChanged(entry, isReady); });
  entry.readySince = 0;
  // The event tells of changes only, so a billboard that comes back ready is entered by hand,
  // behind the others.
  if (provider.IsReady()) ReadyChanged(entry, true);
}

// ---- handing out and taking back ----

int PlacementContainer::GetReadyCount() const {
  return static_cast<int>(std::ranges::count_if(entries_, &Entry::IsReady));
}
PlacementContainer::Entry* PlacementContainer::OldestReady() {
  Entry* oldest = nullptr;
  for (Entry& entry : entries_)
    if (entry.IsReady() && (!oldest || entry.readySince < oldest->readySince)) oldest = &entry;
  return oldest;
}

Task<IAdvertisingPlacement*> PlacementContainer::TryGetReadyPlacement(std::stop_token cancellation, bool preload) {
  if (!preload && !GetReadyCount()) {
    if (std::ranges::none_of(entries_, &Entry::IsPooled) && Missing(counts_.max) > 0) CreateOne();
    co_await Preload(counts_.preloading, cancellation);
    co_return nullptr;
  }
  const Entry* entry = co_await Select(cancellation, preload);
  co_return entry ? entry->placement.Get() : nullptr;
}

Task<bool> PlacementContainer::TryGetReadyPlacements(int count, std::vector<IAdvertisingPlacement*>& placements,
                                                     std::stop_token cancellation, bool preload) {
  if (!preload && GetReadyCount() < count) {
    // While an earlier creation runs, the request ends at once, and creation_ isn't overwritten.
    if (creation_ && !creation_->Done()) co_return false;
    if (Missing(count) > 0) creation_ = Create(count);
    co_await Preload(count, cancellation);
    co_return false;
  }
  for (int i = 0; i < count; ++i) {
    const Entry* entry = co_await Select(cancellation, preload);
    if (!entry) co_return false;
    placements.push_back(entry->placement.Get());
  }
  co_return true;
}

// The ready ones first, oldest first; when there are none, with `preload`, whichever fills in time.
Task<PlacementContainer::Entry*> PlacementContainer::Select(std::stop_token cancellation, bool preload) {
  // Settled once for the whole search: either the oldest ready one is asked for each time, or the
  // entries are tried by index. The number of entries limits the attempts in both cases, even if
  // rejected billboards come back as ready.
  const bool isAnyReady = OldestReady() != nullptr;
  for (std::size_t i = 0; i < entries_.size() && !cancellation.stop_requested(); ++i) {
    Entry* entry = isAnyReady ? OldestReady() : &entries_[i];
    if (!entry || (!isAnyReady && !preload)) break;
    if (!entry->IsPooled()) continue;
    entry->readiness = {};  // nobody else gets it meanwhile
    const bool isProven = co_await Prove(*entry, cancellation);
    // The reference is tested again, as it can have become empty during the frames of waiting.
    if (!entry->placement) continue;
    if (isProven && !cancellation.stop_requested()) {
      entry->placement->Select();
      co_return entry;
    }
    Release(*entry->placement);
  }
  co_return nullptr;
}
Task<bool> PlacementContainer::Prove(Entry& entry, std::stop_token cancellation) {
  for (const double start = Clock::Main().Now(); Clock::Main().Now() - start < static_cast<double>(counts_.patience);) {
    co_await NextFrame();
    if (!entry.placement || entry.placement->CheckReady() || cancellation.stop_requested()) break;
  }
  // The loop also ends when time runs out, so the billboard is asked once more.
  co_return entry.placement&& entry.placement->CheckReady();
}

void PlacementContainer::Release(IAdvertisingPlacement& placement) {
  const auto entry = std::ranges::find(entries_, &placement, [](const Entry& e) { return e.placement.Get(); });
  // A billboard already in the pool or unknown here is ignored, so a second release does nothing.
  if (entry == entries_.end() || entry->IsPooled()) return;
  TakeBack(*entry);
  factory_.Return(placement);
  placement.Release();
}
