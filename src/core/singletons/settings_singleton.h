#pragma once
#include "core/logging/custom_debug.h"
#include "engine/assets/asset.h"
#include "engine/platform/files.h"

// The base of every settings class of which one exists, read from settings/<name of the class>.json.
// Without that file the defaults hold.
template <class T>
class SettingsSingleton {
 public:
  static T& Instance() {
    if (!Find()) {
      CustomDebug::LogWarning("No instance of {} found, using default values", FileName());
      static T defaults;
      cached_ = &defaults;
    }
    return *cached_;
  }
  static bool DoesInstanceExist() { return Find() != nullptr; }
  static std::string FileName() { return Reflection::Name<T>; }

 private:
  static T* Find() {
    [[maybe_unused]] const bool& isKnown = RegisteredSettings<T>::done;  // to the check of all assets
    const std::string path = "settings/" + FileName() + ".json";
    if (!cached_ && std::filesystem::exists(Files::AssetFolder() / path)) cached_ = Asset<T>(path).Get();
    return cached_;
  }
  static inline T* cached_ = nullptr;
};
