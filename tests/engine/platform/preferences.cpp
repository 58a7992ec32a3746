#include "engine/platform/preferences.h"

#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <fstream>
#include <random>

#include "engine/platform/files.h"

namespace {
const Files::Path& File() {
  static const Files::Path file = Files::DataFolder() / "preferences.json";
  return file;
}
void Put(const std::string& content) { std::ofstream(File(), std::ios::binary) << content; }
std::size_t FileCount() {
  return static_cast<std::size_t>(std::ranges::distance(std::filesystem::directory_iterator(Files::DataFolder())));
}

TEST(Preferences, KeepEachTypeAcrossStarts) {
  const std::string text = "\"ü\n<b> \\ 🐧";
  {
    Preferences first(File());
    first.SetInt("int", -2147483647);
    first.SetFloat("round", 3);
    first.SetFloat("third", 1 / 3.f);
    first.SetString("text", text);
    first.SetString("no text", "\xff!");
    first.SetFloat("no number", std::nanf(""));
    first.SetInt("gone", 1);
    first.Delete("gone");
    first.Flush();
    first.SetInt("int", 5);  // not flushed
  }
  Preferences second(File());
  EXPECT_EQ(second.GetInt("int"), -2147483647);
  EXPECT_EQ(second.GetFloat("round"), 3);
  EXPECT_EQ(second.GetFloat("third"), 1 / 3.f);
  EXPECT_EQ(second.GetString("text"), text);
  EXPECT_TRUE(second.GetString("no text").ends_with("!"));
  EXPECT_FALSE(second.Has("gone"));
  EXPECT_EQ(FileCount(), 1u);

  EXPECT_EQ(second.GetInt("round", 7), 7) << "another type gives the fallback";
  EXPECT_EQ(second.GetString("int", "none"), "none");
  EXPECT_EQ(second.GetInt("missing", 8), 8);

  second.Clear();
  second.Flush();
  EXPECT_FALSE(Preferences(File()).Has("int"));
}

TEST(Preferences, FlushWritesOnlyChanges) {
  Preferences preferences(File());
  preferences.Flush();
  EXPECT_FALSE(std::filesystem::exists(File()));
  preferences.SetInt("a", 1);
  preferences.Flush();
  std::filesystem::remove(File());
  preferences.SetInt("a", 1);
  preferences.Delete("b");
  preferences.Flush();
  EXPECT_FALSE(std::filesystem::exists(File()));
}

TEST(Preferences, FailedFlushIsTriedAgain) {
  const Files::Path inTheWay = File().string() + ".new";
  std::filesystem::create_directory(inTheWay);
  Preferences preferences(File());
  preferences.SetInt("a", 1);
  preferences.Flush();
  EXPECT_FALSE(std::filesystem::exists(File()));
  std::filesystem::remove(inTheWay);
  preferences.Flush();
  EXPECT_EQ(Preferences(File()).GetInt("a"), 1);
}

TEST(Preferences, DamagedFilesAreSetAside) {
  const std::vector<std::string> damaged = {"", "{\"coins\": 12", "[1, 2]", "{\"coins\": {}}", std::string(100, '\0')};
  for (const auto& content : damaged) {
    Put(content);
    Preferences preferences(File());
    EXPECT_FALSE(preferences.Has("coins")) << content;
    preferences.SetInt("coins", 1);
    preferences.Flush();
  }
  std::vector<std::string> kept;
  for (const auto& entry : std::filesystem::directory_iterator(Files::DataFolder()))
    if (entry.path() != File()) kept.push_back(Files::Read(entry.path()));
  EXPECT_TRUE(std::ranges::is_permutation(kept, damaged));
}

// All records of a flush carry the same number, so that a mixture of two shows.
TEST(Preferences, KilledWhileFlushing) {
  const std::vector<std::string> keys = {"a", "b", "c", "d", "e", "f", "g", "h"};
  const std::string padding(1000, '.');
  std::mt19937 random(1);
  int last = 0, advanced = 0;
  for (int run = 0; run < 1000; ++run) {
    std::array<int, 2> started{};
    ASSERT_EQ(pipe(started.data()), 0);
    const pid_t child = fork();
    ASSERT_GE(child, 0);
    if (child == 0) {
      Preferences preferences(File());
      for (int number = last + 1;; ++number) {
        for (const auto& key : keys) preferences.SetString(key, std::to_string(number) + padding);
        if (number == last + 1 && write(started[1], "!", 1) != 1) _exit(1);
        preferences.Flush();
      }
    }
    char sign = 0;
    ASSERT_EQ(read(started[0], &sign, 1), 1);
    for (auto spins = random() % 100'000; spins > 0; --spins) std::atomic_signal_fence(std::memory_order_seq_cst);
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    close(started[0]);
    close(started[1]);

    const Preferences preferences(File());
    const std::string text = preferences.GetString("a", "0");
    for (const auto& key : keys) ASSERT_EQ(preferences.GetString(key, "0"), text);
    ASSERT_GE(std::stoi(text), last) << "a flush was lost";
    advanced += std::stoi(text) > last;
    last = std::stoi(text);
  }
  EXPECT_GT(advanced, 100);
  EXPECT_LE(FileCount(), 2u) << "nothing was damaged";
}

TEST(Files, OneProcessOwnsTheDataFolder) {
  ASSERT_TRUE(Files::LockDataFolder());
  const auto folder = Files::DataFolder();
  const auto tryInAnother = [] {
    const pid_t child = fork();
    if (child == 0) _exit(Files::LockDataFolder() ? 1 : 0);
    int status = 0;
    waitpid(child, &status, 0);
    return WEXITSTATUS(status) == 1;
  };
  EXPECT_FALSE(tryInAnother());
  Files::SetDataFolder(folder / "other");
  EXPECT_TRUE(tryInAnother());
}
}  // namespace
