#pragma once
#include <functional>
#include <string>

#include "engine/time/task.h"

namespace DeviceInfo {
// Gives the id of this installation, 40 hexadecimal digits, before it returns.
void RequestDeviceId(const std::function<void(const std::string&)>& callback);
Task<std::string> RequestDeviceIdAsync();
std::string UUID();                    // the system's own id of this computer and user
std::string OperationSystemVersion();  // "6.1.0-18-amd64"
}  // namespace DeviceInfo
