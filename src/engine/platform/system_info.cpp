/*
 * Gathers facts about the machine from SDL, OpenGL and /proc/cpuinfo into one SystemInfo. What
 * can't be learned stays empty or 0, so a reader must expect gaps.
 */
#include "engine/platform/system_info.h"

#include <SDL.h>

#include <cmath>
#include <fstream>

namespace {
// The first value of that name in /proc/cpuinfo.
std::string CpuFact(std::string_view name) {
  std::ifstream facts("/proc/cpuinfo");
  for (std::string line; std::getline(facts, line);) {
    const auto colon = line.find(": ");
    // "model name : X" gives "X". Processors repeat the same names, and the first match ends the
    // search.
    if (line.starts_with(name) && colon != line.npos) return line.substr(colon + 2);
  }
  return "";
}
std::string GpuName() {
  constexpr unsigned kRenderer = 0x1F01;  // GL_RENDERER
  // OpenGL can name its renderer only while a context is current on this thread.
  if (!SDL_GL_GetCurrentContext()) return "";
  using GetString = const char* (*)(unsigned);
  const auto getString = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
  const char* name = getString ? getString(kRenderer) : nullptr;
  return name ? name : "";
}
}  // namespace

SystemInfo SystemInfo::Read() {
  // Without a "cpu MHz" line strtod gets an empty text and gives 0; 2400.5 is cut to 2400.
  SystemInfo info{.ram = SDL_GetSystemRAM(),
                  .gpuName = GpuName(),
                  .cpuName = CpuFact("model name"),
                  .cpuCores = SDL_GetCPUCount(),
                  .cpuFrequency = static_cast<int>(std::strtod(CpuFact("cpu MHz").c_str(), nullptr))};
  if (SDL_DisplayMode mode; SDL_GetCurrentDisplayMode(0, &mode) == 0) {
    info.screenWidth = mode.w;
    info.screenHeight = mode.h;
  }
  if (SDL_GetDisplayDPI(0, &info.screenDensity, nullptr, nullptr) != 0) info.screenDensity = 0;
  return info;
}
