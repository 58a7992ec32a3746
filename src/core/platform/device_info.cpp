#include "core/platform/device_info.h"

#include <glib.h>
#include <unistd.h>

#include <fstream>
#include <random>

#include "core/prefs/custom_prefs.h"

namespace {
constexpr auto kDeviceIdKey = "deviceIdKey";
// Must never change: ids are derived anew after a reset of the preferences.
constexpr auto kDeviceIdHashSalt = "q7m2x9v4k1t8r5w3z6p0n4c8h2j7d1ys";

// Different for each user of the computer. Chance decides where the system names none.
std::string DeviceUniqueIdentifier() {
  std::string id;
  std::ifstream("/etc/machine-id") >> id;
  if (!id.empty()) return fmt::format("{}-{}", id, getuid());
  std::random_device chance;
  return fmt::format("{:x}{:x}{:x}{:x}", chance(), chance(), chance(), chance());
}
std::string Sha1Hash(const std::string& text, const std::string& salt) {
  const std::unique_ptr<char, decltype(&g_free)> hash(
      g_compute_checksum_for_string(G_CHECKSUM_SHA1, (text + salt).c_str(), -1), g_free);
  return hash.get();
}
}  // namespace

void DeviceInfo::RequestDeviceId(const std::function<void(const std::string&)>& callback) {
  std::string id = CustomPrefs::GetString(kDeviceIdKey);
  if (id.empty()) {
    id = Sha1Hash(DeviceUniqueIdentifier(), kDeviceIdHashSalt);
    CustomPrefs::SetString(kDeviceIdKey, id);
  }
  callback(id);
}
