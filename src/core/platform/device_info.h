#pragma once
#include <functional>
#include <string>

namespace DeviceInfo {
// Gives the id of this installation, 40 hexadecimal digits, before it returns.
void RequestDeviceId(const std::function<void(const std::string&)>& callback);
}  // namespace DeviceInfo
