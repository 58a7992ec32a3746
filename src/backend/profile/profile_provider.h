#pragma once
#include <string>

#include "engine/time/task.h"

// Keeps the player's credentials on the backend: both of them or none.
class IProfileProvider {
 public:
  virtual ~IProfileProvider() = default;
  virtual Task<bool> Load() = 0;  // whether it is known by now what is stored
  virtual const std::string& SecretKey() const = 0;
  virtual const std::string& Id() const = 0;
  virtual void Store(const std::string& secretKey, const std::string& id) = 0;
};

// The key lies among the desktop's secrets and is never logged, the id in the preferences.
class PrefsProfileProvider : public IProfileProvider {
 public:
  Task<bool> Load() override;
  const std::string& SecretKey() const override { return secretKey_; }
  const std::string& Id() const override { return id_; }
  void Store(const std::string& secretKey, const std::string& id) override;

  // A key travels as a header, and the wire takes nothing else there.
  static bool IsUsableKey(const std::string& key);

 private:
  bool isLoaded_ = false;
  std::string secretKey_, id_;
};
