#pragma once

// Facts of this build. The build sets the flag; only tests change it.
struct BuildInfo {
#ifdef DEBUG_TARGET
  static inline bool IsDebugBuild = true;
#else
  static inline bool IsDebugBuild = false;
#endif
};
