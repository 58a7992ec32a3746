#pragma once
#include <string>

// Facts of this build. The build sets the flags; only tests change them.
struct BuildInfo {
#ifdef DEBUG_TARGET
  static inline bool IsDebugBuild = true;
#else
  static inline bool IsDebugBuild = false;
#endif
  static inline bool IsUaBuild = false, IsChinaBuild = false;

  static constexpr auto BuildNumberKey = "BuildNumber", BranchKey = "GitBranch", GitCommitHashKey = "GitCommitHash";
  // What the machine that made the build wrote into assets/jenkins_build_info.json, a table of texts; empty when it
  // didn't say.
  static std::string GetInfoByKey(const std::string& key);
};
