/*
 * Checks that preferences survive restarts, failed writes, damaged files and a process killed in
 * the middle of a flush. The tests change one Preferences object, flush it and read the same path
 * through a new object, so they compare what reached the disk. Several also count the entries of
 * the data folder, where unfinished writes and damaged files set aside would show up; this needs a
 * folder that is empty at the start.
 */
#include "engine/platform/preferences.h"

#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <fstream>
#include <random>

#include "engine/platform/files.h"

namespace {
const Files::Path& File() {
  // Fixed at the first call; a later change of the data folder doesn't move it.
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
    // Compared exactly below, so enough digits have to be written to give back the same float.
    first.SetFloat("third", 1 / 3.f);
    first.SetString("text", text);
    // The first byte isn't valid UTF-8. Only the rest of the text is expected back.
    first.SetString("no text", "\xff!");
    // JSON has no way to write this number. It must not spoil the file for the other values.
    first.SetFloat("no number", std::nanf(""));
    first.SetInt("gone", 1);
    first.Delete("gone");
    first.Flush();
    first.SetInt("int", 5);  // not flushed
  }
  Preferences second(File());
  // The 5 set after the flush is gone, so destroying the object doesn't write.
  EXPECT_EQ(second.GetInt("int"), -2147483647);
  EXPECT_EQ(second.GetFloat("round"), 3);
  EXPECT_EQ(second.GetFloat("third"), 1 / 3.f);
  EXPECT_EQ(second.GetString("text"), text);
  EXPECT_TRUE(second.GetString("no text").ends_with("!"));
  EXPECT_FALSE(second.Has("gone"));
  EXPECT_EQ(FileCount(), 1u);

  // The 3 was set as a float and must not pass for an int, so the file has to keep the two apart.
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
  // With the file gone, any further write would bring it back. Setting the value it already has
  // and deleting a missing key must not count as changes.
  std::filesystem::remove(File());
  preferences.SetInt("a", 1);
  preferences.Delete("b");
  preferences.Flush();
  EXPECT_FALSE(std::filesystem::exists(File()));
}

TEST(Preferences, FailedFlushIsTriedAgain) {
  // A directory with the name of the temporary file makes the write fail. Flush must not throw,
  // and it must keep the change pending for the next call.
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
  // An empty file, one cut short, one that isn't an object, zero bytes, and brackets nested
  // 300,000 deep, which could exhaust the stack of a recursive parser.
  const std::vector<std::string> damaged = {"", "{\"coins\": 12", "[1, 2]", std::string(100, '\0'),
                                            R"({"a": )" + std::string(300'000, '[') + std::string(300'000, ']') + "}"};
  for (const auto& content : damaged) {
    Put(content);
    Preferences preferences(File());
    EXPECT_FALSE(preferences.Has("coins")) << content;
    // Writes a good file again, which the next round overwrites with other damage. Each damaged
    // file therefore needs a name of its own when it is set aside.
    preferences.SetInt("coins", 1);
    preferences.Flush();
  }
  std::vector<std::string> kept;
  for (const auto& entry : std::filesystem::directory_iterator(Files::DataFolder()))
    if (entry.path() != File()) kept.push_back(Files::Read(entry.path()));
  // The order of directory entries isn't specified, so only the contents are compared.
  EXPECT_TRUE(std::ranges::is_permutation(kept, damaged));
}

TEST(Preferences, ADamagedValueCostsOnlyItself) {
  // Types that can't be stored, integers beyond 32 bits, and 1e39, which is above the largest
  // float of about 3.4e38.
  for (const char* wrong : {"true", "[1]", "{}", "3000000000", "-3000000000", "18446744073709551615", "1e39"}) {
    Put(fmt::format(R"({{"a": "kept", "b": {}, "coins": 777}})", wrong));
    Preferences preferences(File());
    EXPECT_FALSE(preferences.Has("b")) << wrong;
    EXPECT_EQ(preferences.GetString("a"), "kept") << wrong;
    EXPECT_EQ(preferences.GetFloat("coins"), 777) << wrong;
  }
  // The file as a whole was readable, so it must not have been set aside.
  EXPECT_EQ(FileCount(), 1u);
}

TEST(Preferences, AFileThatCantBeReadIsLeftAlone) {
  std::filesystem::create_directory(File());  // unreadable even for root
  // It must throw and not start out empty, or the next flush could replace what is there.
  EXPECT_THROW(Preferences{File()}, std::exception);
  EXPECT_TRUE(std::filesystem::exists(File()));
  EXPECT_EQ(FileCount(), 1u);
}

// All records of a flush carry the same number, so that a mixture of two shows.
void FlushNumber(Preferences& preferences, int number) {
  for (const char* key : {"a", "b", "c", "d"})
    preferences.SetString(key, std::to_string(number) + std::string(2000, '.'));
  preferences.Flush();
}
int FlushedNumber() {
  const Preferences preferences(File());
  const auto text = preferences.GetString("a", "0");
  for (const char* key : {"b", "c", "d"}) EXPECT_EQ(preferences.GetString(key, "0"), text);
  // stoi stops at the first dot, so "12..." gives 12. Without a file the fallback gives 0.
  return std::stoi(text);
}

TEST(Preferences, KilledWhileFlushing) {
  using Watch = std::chrono::steady_clock;
  Preferences mine(File());
  // The first ten flushes warm up; the next ten are timed, and their average sets the scale for
  // the kills below.
  for (int number = 1; number <= 10; ++number) FlushNumber(mine, number);
  const auto start = Watch::now();
  for (int number = 11; number <= 20; ++number) FlushNumber(mine, number);
  const std::chrono::duration<double> flushTime = (Watch::now() - start) / 10;

  std::array<int, 2> started{};
  ASSERT_EQ(pipe(started.data()), 0);
  std::mt19937 random(1);
  int last = FlushedNumber(), interrupted = 0;
  for (int run = 0; run < 1000; ++run) {
    const pid_t child = fork();
    ASSERT_GE(child, 0);
    if (child == 0) {
      // One whole flush comes before the sign, so the parent knows that at least last + 1 is on
      // the disk. After that the child flushes until it is killed.
      FlushNumber(mine, last + 1);
      if (write(started[1], "!", 1) != 1) _exit(1);
      for (int number = last + 2;; ++number) FlushNumber(mine, number);
    }
    char sign = 0;
    ASSERT_EQ(read(started[0], &sign, 1), 1);
    // Waits 0 to 4.995 flush times, so that the kills fall on all stages of a flush. The loop
    // spins because a sleep would be too coarse.
    const auto end = Watch::now() + flushTime * (random() % 1000 * 0.005);
    while (Watch::now() < end) continue;
    kill(child, SIGKILL);
    // The child must be gone before the file is read, or it could still be writing.
    waitpid(child, nullptr, 0);
    const int number = FlushedNumber();
    // If last was 20, the child had flushed 21 before its sign, so 21 is the least that may be
    // found.
    ASSERT_GT(number, last) << "a flush was lost";
    last = number;
    interrupted += FileCount() > 1;  // what it was writing is left behind
  }
  EXPECT_GT(interrupted, 0);
  // One entry is the file itself and one may be an unfinished write, whose name is used again. A
  // damaged file set aside would add a third.
  EXPECT_LE(FileCount(), 2u) << "nothing was damaged";
}

TEST(Files, OneProcessOwnsTheDataFolder) {
  ASSERT_TRUE(Files::LockDataFolder());
  const auto tryInAnother = [] {
    const pid_t child = fork();
    // The exit code carries the answer: 1 if the child got the lock. The lock must hold against a
    // forked child too, although that inherits the parent's open files.
    if (child == 0) _exit(Files::LockDataFolder() ? 1 : 0);
    int status = 0;
    waitpid(child, &status, 0);
    return WEXITSTATUS(status) == 1;
  };
  EXPECT_FALSE(tryInAnother());
  // The lock belongs to the folder it was taken for. Nobody holds the new one, so another process
  // can have it.
  Files::SetDataFolder(Files::DataFolder() / "other");
  EXPECT_TRUE(tryInAnother());
}
}  // namespace
