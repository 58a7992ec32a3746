#pragma once
#include <unistd.h>

#include "engine/platform/files.h"

// A data folder of the test's own, gone afterwards. Make it before anything reads the preferences.
class OwnData {
 public:
  OwnData() { Files::SetDataFolder(folder_); }
  ~OwnData() { std::filesystem::remove_all(folder_); }
  OwnData(const OwnData&) = delete;
  OwnData& operator=(const OwnData&) = delete;

 private:
  std::filesystem::path folder_ = std::filesystem::temp_directory_path() / ("penguin-test-" + std::to_string(getpid()));
};
