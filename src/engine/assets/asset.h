#pragma once
#include <map>
#include <memory>
#include <stdexcept>
#include <string>

#include "engine/reflect/json.h"

// A file of `assets/`, named by its path there: a path in the data, a ready object in the code.
// Loaded once, on the main thread, and kept; a missing or wrong file throws with its path.
//
// A type with a loader of its own specialises AssetLoader beside its declaration. Any other
// reflected class is a settings asset: { "type": "JumpSettings", "upOffset": 700 }.
template <class T>
struct AssetLoader;

template <class T>
class Asset {
 public:
  Asset() = default;
  explicit Asset(const std::string& path) : path_(path), object_(Load(path)) {}

  T* Get() const { return object_; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (object_) return *object_;
    throw std::logic_error("an asset was used that the data left out");
  }
  explicit operator bool() const { return object_ != nullptr; }
  const std::string& Path() const { return path_; }
  // Makes an object known under a path without a file.
  static void Provide(const std::string& path, std::shared_ptr<T> object) { Loaded()[path] = std::move(object); }
  bool operator==(const Asset& other) const { return object_ == other.object_; }

 private:
  using LoadedObjects = std::map<std::string, std::shared_ptr<T>, std::less<>>;
  static LoadedObjects& Loaded() {
    // Never destroyed: what it holds may be used until the very end.
    static auto& loaded = *std::make_unique<LoadedObjects>().release();
    return loaded;
  }
  static T* Load(const std::string& path) {
    if (const auto found = Loaded().find(path); found != Loaded().end()) return found->second.get();
    auto object = AssetLoader<T>::Load(path);
    return Loaded().emplace(path, std::move(object)).first->second.get();
  }
  std::string path_;
  T* object_ = nullptr;
};

// Reads a settings file over the object's defaults.
void LoadSettings(const std::string& path, void* object, const Type& type);

template <class T>
struct AssetLoader {
  static_assert(Reflection::Has<T>, "this type is no asset: it has neither a loader nor a REFLECT line");
  static std::shared_ptr<T> Load(const std::string& path) {
    auto object = std::make_shared<T>();
    LoadSettings(path, object.get(), TypeOf<T>());
    return object;
  }
};

// One line in the settings class's source file lets the check of all assets read its files:
//   template struct RegisteredSettings<JumpSettings>;
std::map<std::string_view, void (*)(const std::string& path)>& SettingsTypes();
template <class T>
struct RegisteredSettings {
  static const bool done;
};
template <class T>
const bool RegisteredSettings<T>::done =
    SettingsTypes().emplace(Reflection::Name<T>, [](const std::string& path) { Asset<T>{path}; }).second;
