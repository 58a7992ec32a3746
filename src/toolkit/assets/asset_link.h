#pragma once
#include <filesystem>

#include "engine/assets/asset.h"
#include "toolkit/util/frame_tasks.h"

// Assets that are loaded only when somebody needs them.
class LazyAsset {
 public:
  virtual ~LazyAsset() = default;
  virtual bool IsLoaded() const = 0;
  virtual void Load() = 0;                          // throws when the file is missing or wrong
  void LoadAsync(std::function<void()> callback) {  // in the next frame; at once when it is loaded
    FrameTasks::StartTask(
        [this, isFirst = true]() mutable {
          if (IsLoaded()) return true;
          if (!std::exchange(isFirst, false)) Load();
          return IsLoaded();
        },
        std::move(callback));
  }
};

template <class T>
class AssetLink : public LazyAsset {
 public:
  explicit AssetLink(std::string path = {}) : path_(std::move(path)) {}
  std::string Name() const { return std::filesystem::path(path_).stem().string(); }
  bool IsLoaded() const override { return static_cast<bool>(asset_); }
  void Load() override {
    if (!IsLoaded() && !path_.empty()) asset_ = Asset<T>(path_);
  }
  T* GetAsset() {  // null for a link to nothing
    Load();
    return asset_.Get();
  }

 private:
  std::string path_;
  Asset<T> asset_;
};
