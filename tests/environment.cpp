#include "engine/platform/files.h"

namespace {
// Every test starts with an empty data folder of its own, never with the player's.
class OwnDataFolder : public testing::Environment {
 public:
  void SetUp() override { Files::SetDataFolder(folder_ = Files::MakeTemporaryFolder()); }
  void TearDown() override { std::filesystem::remove_all(folder_); }

 private:
  Files::Path folder_;
};
[[maybe_unused]] const auto* const environment =
    testing::AddGlobalTestEnvironment(std::make_unique<OwnDataFolder>().release());
}  // namespace
