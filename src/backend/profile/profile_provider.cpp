/*
 * Keeps the account's key in the secrets and its id in the preferences, with a copy of both in
 * memory for the getters.
 */
#include "backend/profile/profile_provider.h"

#include "core/prefs/custom_prefs.h"
#include "engine/log.h"
#include "engine/platform/secrets.h"

namespace {
constexpr auto SaveKey = "velko_backend_secret_key";
constexpr auto SaveId = "velko_backend_id";
}  // namespace

bool PrefsProfileProvider::IsUsableKey(const std::string& key) {
  // Printable ASCII, from space to tilde. The test holds whether char is signed or not.
  return !key.empty() && std::ranges::all_of(key, [](char c) { return c >= 0x20 && c <= 0x7E; });
}

Task<bool> PrefsProfileProvider::Load() {
  if (isLoaded_) co_return true;
  auto key = co_await Secrets::Read(SaveKey);
  // No value means the secrets couldn't be read, which differs from an empty key. isLoaded_ stays
  // false, so a later call tries again.
  if (!key) co_return false;
  if (const auto unprotected = CustomPrefs::GetString(SaveKey); key->empty() && !unprotected.empty()) {
    Secrets::Store(SaveKey, unprotected);
    key = co_await Secrets::Read(SaveKey);
    // The copy in the preferences goes only after the secrets have given back the same key, so a
    // failed move loses nothing.
    if (key != unprotected) co_return false;
    CustomPrefs::DeleteKey(SaveKey);
  }
  if (IsUsableKey(*key))
    secretKey_ = *key;
  else if (!key->empty())
    LogWarning("[UserProfileService] The stored key is damaged");
  id_ = CustomPrefs::GetString(SaveId);
  isLoaded_ = true;
  co_return true;
}

void PrefsProfileProvider::Store(const std::string& secretKey, const std::string& id) {
  secretKey_ = secretKey;
  id_ = id;
  Secrets::Store(SaveKey, secretKey);
  CustomPrefs::SetString(SaveId, id, true);
}
