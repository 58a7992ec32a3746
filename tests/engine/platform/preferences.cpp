#include "engine/platform/preferences.h"

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/platform/files.h"

namespace {
class PreferencesTest : public testing::Test {
 protected:
  void SetUp() override { std::filesystem::create_directories(folder_); }
  void TearDown() override { std::filesystem::remove_all(folder_); }
  std::filesystem::path folder_ = std::filesystem::temp_directory_path() / ("preferences-" + std::to_string(getpid()));
  std::string file_ = folder_ / "records.json";
};

TEST_F(PreferencesTest, KeepsItsRecordsByKind) {
  {
    Preferences preferences(file_);
    preferences.SetInt("i", -7);
    preferences.SetFloat("f", 1);  // stays a float
    preferences.SetFloat("tenth", 0.1f);
    preferences.SetString("s", "né\n\"x\"");
    preferences.SetInt("gone", 1);
    preferences.Delete("gone");
    preferences.Flush();
    preferences.SetInt("i", 8);  // never flushed
  }
  Preferences preferences(file_);
  EXPECT_EQ(preferences.GetInt("i"), -7);
  EXPECT_EQ(preferences.GetFloat("f"), 1);
  EXPECT_EQ(preferences.GetFloat("tenth"), 0.1f);
  EXPECT_EQ(preferences.GetString("s"), "né\n\"x\"");
  EXPECT_EQ(preferences.GetInt("f", 3), 3);
  EXPECT_FALSE(preferences.Has("gone"));
  preferences.Clear();
  preferences.Flush();
  EXPECT_FALSE(Preferences(file_).Has("i"));
}

TEST_F(PreferencesTest, SetsADamagedFileAside) {
  for (const char* content : {"{\"a\": 1", "[1]", "{\"a\": {}}", ""}) {
    Files::WriteAtomically(file_, content);
    Preferences preferences(file_);
    EXPECT_FALSE(preferences.Has("a"));
    preferences.SetInt("b", 1);
    preferences.Flush();
    bool isKept = false;
    for (const auto& entry : std::filesystem::directory_iterator(folder_))
      isKept = isKept || (entry.path() != file_ && Files::Read(entry.path()) == content);
    EXPECT_TRUE(isKept) << content;
  }
}

// Whenever the process dies, the old records or the new ones are there, all of them.
TEST_F(PreferencesTest, SurviveAKillInTheMiddleOfAFlush) {
  constexpr int kRecords = 40;
  const auto write = [&](int round) {
    Preferences preferences(file_);
    for (int k = 0; k < kRecords; ++k) preferences.SetInt("r" + std::to_string(k), round);
    preferences.Flush();
  };
  write(0);
  int last = 0, killed = 0;
  for (int round = 1; round <= 1000; ++round) {
    const pid_t child = fork();
    if (child == 0) {
      for (int next = round;; ++next) write(next);
    }
    usleep(static_cast<useconds_t>(round % 50 * 20));
    kill(child, SIGKILL);
    int status = 0;
    waitpid(child, &status, 0);
    killed += WIFSIGNALED(status);
    const Preferences preferences(file_);
    const int value = preferences.GetInt("r0", -1);
    ASSERT_GE(value, 0) << round;
    for (int k = 1; k < kRecords; ++k) ASSERT_EQ(preferences.GetInt("r" + std::to_string(k), -1), value) << round;
    last = std::max(last, value);
  }
  EXPECT_EQ(killed, 1000);
  EXPECT_GT(last, 0);
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder_), {}) <= 2, true);  // none was damaged
}
}  // namespace
