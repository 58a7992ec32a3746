#include <unistd.h>

#include <cstdlib>

#include "engine/platform/files.h"

namespace {
// Every test starts with an empty data folder of its own, never with the player's; in memory, where
// flushing takes no time.
class OwnDataFolder : public testing::Environment {
 public:
  void SetUp() override {
    const Files::Path memory = "/dev/shm";
    const auto parent = access(memory.c_str(), W_OK) == 0 ? memory : std::filesystem::temp_directory_path();
    std::string name = parent / "penguin-test-XXXXXX";
    ASSERT_NE(mkdtemp(name.data()), nullptr);
    Files::SetDataFolder(name);
    folder_ = name;
  }
  void TearDown() override {
    std::error_code error;
    std::filesystem::remove_all(folder_, error);
  }

 private:
  Files::Path folder_;
};
[[maybe_unused]] const auto* const environment =
    testing::AddGlobalTestEnvironment(std::make_unique<OwnDataFolder>().release());
}  // namespace
