#include <sys/wait.h>
#include <unistd.h>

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

bool IsOneTest(const std::string& filter) { return filter.find_first_of("*?:-") == std::string::npos; }

// Single instances and events last as long as their process: each test gets one, as from ctest.
int RunEachInItsProcess() {
  constexpr int kNoneLeft = 100;
  const auto& tests = *testing::UnitTest::GetInstance();
  const int count = tests.total_test_count();
  setenv("GTEST_TOTAL_SHARDS", std::to_string(count).c_str(), 1);
  int run = 0, failed = 0;
  for (int i = 0; i < count; ++i, ++run) {
    setenv("GTEST_SHARD_INDEX", std::to_string(i).c_str(), 1);
    std::fflush(nullptr);
    const pid_t child = fork();
    if (child == 0) {
      const int result = RUN_ALL_TESTS();
      std::exit(tests.test_to_run_count() == 0 ? kNoneLeft : result);
    }
    int status = 0;
    if (child < 0 || waitpid(child, &status, 0) < 0) return 1;
    if (WIFEXITED(status) && WEXITSTATUS(status) == kNoneLeft) break;
    failed += status != 0;
  }
  fmt::print("{} tests were run, {} of them failed\n", run, failed);
  return failed != 0;
}
}  // namespace

int main(int count, char** arguments) {
  testing::AddGlobalTestEnvironment(std::make_unique<OwnDataFolder>().release());
  testing::InitGoogleTest(&count, arguments);
  return GTEST_FLAG_GET(list_tests) || IsOneTest(GTEST_FLAG_GET(filter)) ? RUN_ALL_TESTS() : RunEachInItsProcess();
}
