#include "core/platform/device_info.h"

#include <sys/utsname.h>
#include <unistd.h>

#include <fstream>
#include <random>

#include "core/prefs/custom_prefs.h"
#include "core/util/hash_utilities.h"

namespace {
constexpr auto kDeviceIdKey = "deviceIdKey";
// Must never change: ids are derived anew after a reset of the preferences.
constexpr auto kDeviceIdHashSalt = "q7m2x9v4k1t8r5w3z6p0n4c8h2j7d1ys";
}  // namespace

// Different for each user of the computer. Chance decides where the system names none.
std::string DeviceInfo::UUID() {
  std::string id;
  std::ifstream("/etc/machine-id") >> id;
  if (!id.empty()) return fmt::format("{}-{}", id, getuid());
  std::random_device chance;
  return fmt::format("{:x}{:x}{:x}{:x}", chance(), chance(), chance(), chance());
}

void DeviceInfo::RequestDeviceId(const std::function<void(const std::string&)>& callback) {
  std::string id = CustomPrefs::GetString(kDeviceIdKey);
  if (id.empty()) {
    id = HashUtilities::Sha1Hash(UUID(), kDeviceIdHashSalt);
    CustomPrefs::SetString(kDeviceIdKey, id);
  }
  if (callback) callback(id);
}
Task<std::string> DeviceInfo::RequestDeviceIdAsync() {
  std::string answer;
  RequestDeviceId([&](const std::string& id) { answer = id; });
  co_return answer;
}

std::string DeviceInfo::OperationSystemVersion() {
  utsname system{};
  return uname(&system) == 0 ? system.release : "";
}
