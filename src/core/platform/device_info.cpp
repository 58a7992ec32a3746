#include "core/platform/device_info.h"

#include "core/prefs/custom_prefs.h"
#include "engine/math/random.h"

void DeviceInfo::RequestDeviceId(const std::function<void(const std::string&)>& callback) {
  constexpr auto kDeviceIdKey = "deviceIdKey";
  std::string id = CustomPrefs::GetString(kDeviceIdKey);
  if (id.empty()) {
    while (id.size() < 40) id += fmt::format("{:x}", Random::Range(0, 16));
    CustomPrefs::SetString(kDeviceIdKey, id);
  }
  callback(id);
}
