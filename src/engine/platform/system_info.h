#pragma once
#include <string>

// What this computer is, as far as it tells.
struct SystemInfo {
  int ram = 0;  // MB
  std::string gpuName, cpuName;
  int cpuCores = 0, cpuFrequency = 0;  // MHz
  int screenWidth = 0, screenHeight = 0;
  float screenDensity = 0;   // dots per inch
  static SystemInfo Read();  // main thread
};
