#pragma once
#include <deque>
#include <memory>

#include "toolkit/assets/asset_link.h"

// Assets in the order in which they are wanted. The next one comes out when it is loaded.
class AssetQueue {
 public:
  void Enqueue(std::shared_ptr<LazyAsset> asset) { assets_.push_back(std::move(asset)); }
  std::shared_ptr<LazyAsset> Dequeue() {  // null while it isn't ready
    if (!IsReady()) return nullptr;
    auto first = std::move(assets_.front());
    assets_.pop_front();
    return first;
  }
  bool IsReady() const { return !assets_.empty() && assets_.front()->IsLoaded(); }
  bool IsEmpty() const { return assets_.empty(); }
  std::size_t Count() const { return assets_.size(); }
  void Clear() { assets_.clear(); }

 private:
  std::deque<std::shared_ptr<LazyAsset>> assets_;
};
