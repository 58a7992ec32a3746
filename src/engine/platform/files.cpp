/*
 * Finds the folders for assets, data, cache and temporary files, and reads and writes files there.
 * The asset folder is searched once and then kept, while data and cache folders live in one shared
 * record that SetDataFolder overwrites. Whoever wants another data folder must set it before
 * others ask for paths, since files already opened or locked don't move along. Writing goes
 * through Descriptor, which closes its file in every case and turns failures into exceptions.
 */
#include "engine/platform/files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <fstream>
#include <system_error>

namespace {
Files::Path FindAssets() {
  std::error_code error;
  for (auto folder = std::filesystem::read_symlink("/proc/self/exe", error).parent_path(); !folder.empty();
       folder = folder.parent_path()) {
    if (std::filesystem::is_directory(folder / "assets", error)) return folder / "assets";
    // The parent of the root is the root itself, so without this the loop would never end.
    if (folder == folder.root_path()) break;
  }
  throw std::runtime_error("the folder \"assets\" is neither beside the program nor in a folder above it");
}
// A folder of the desktop's user, which a variable may put elsewhere.
Files::Path UserFolder(const char* variable, const char* usual) {
  const char* home = std::getenv("HOME");
  // Only an absolute path counts; an empty or relative value falls back to the home folder.
  if (const char* given = std::getenv(variable); given && *given == '/') return Files::Path(given) / "penguin";
  return Files::Path(home && *home ? home : "/tmp") / usual / "penguin";
}
struct Folders {
  Files::Path data = UserFolder("XDG_DATA_HOME", ".local/share"), cache = UserFolder("XDG_CACHE_HOME", ".cache");
};
Folders& Own() {
  static Folders folders;
  return folders;
}
// Reads errno, so it must be called right after the failed call, before anything else can change
// it.
[[noreturn]] void Fail(const std::string& what, const Files::Path& file) {
  throw std::system_error(errno, std::generic_category(), what + " " + file.string());
}

class Descriptor {
 public:
  // O_CLOEXEC keeps the descriptor, and with it a lock, from passing to programs that the game
  // starts. New files are for the user alone.
  Descriptor(const Files::Path& file, int flags) : file_(file), fd_(open(file.c_str(), flags | O_CLOEXEC, 0600)) {
    if (fd_ < 0) Fail("can't open", file);
  }
  ~Descriptor() { close(fd_); }
  Descriptor(const Descriptor&) = delete;
  Descriptor& operator=(const Descriptor&) = delete;
  void Write(std::string_view content) const {
    // One write may take only part of the content, so the rest is offered again; an interruption
    // by a signal is no failure.
    while (!content.empty()) {
      const auto written = write(fd_, content.data(), content.size());
      if (written < 0 && errno == EINTR) continue;
      if (written <= 0) Fail("can't write", file_);
      content.remove_prefix(static_cast<std::size_t>(written));
    }
  }
  // Only a lock held elsewhere counts as a refusal. Where the file system can't lock at all, the
  // answer is true and the game may start.
  bool Lock() const { return flock(fd_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; }
  void Sync() const {
    if (fsync(fd_) != 0) Fail("can't flush", file_);
  }

 private:
  // A reference: the path must outlive the descriptor.
  const Files::Path& file_;
  int fd_;
};
}  // namespace

const Files::Path& Files::AssetFolder() {
  static const Path folder = FindAssets();
  return folder;
}
std::string Files::ReadAsset(const std::string& path) {
  try {
    return Read(AssetFolder() / path);
  } catch (const std::exception&) {
    throw std::runtime_error("no asset \"" + path + "\"");
  }
}
std::vector<std::string> Files::ListAssets(const std::string& folder) {
  std::vector<std::string> all;
  // With an error code, a folder that doesn't exist gives an empty list instead of an exception.
  std::error_code error;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(AssetFolder() / folder, error))
    if (entry.is_regular_file()) all.push_back(entry.path().lexically_relative(AssetFolder()).string());
  std::ranges::sort(all);
  return all;
}

const Files::Path& Files::DataFolder() { return Own().data; }
Files::Path Files::CacheFolder() { return Own().cache; }
void Files::SetDataFolder(Path folder) {
  // Must come before the next line, which moves `folder` away.
  Own().cache = folder / "cache";
  Own().data = std::move(folder);
}
bool Files::LockDataFolder() {
  // Static, so the descriptor stays open and the lock is held until the process ends.
  static std::optional<Descriptor> lock;
  if (!CanWriteData()) return true;
  lock.emplace(DataFolder() / "lock", O_RDWR | O_CREAT);
  return lock->Lock();
}
bool Files::CanWriteData() {
  std::error_code error;
  std::filesystem::create_directories(DataFolder(), error);
  return !error && access(DataFolder().c_str(), W_OK | X_OK) == 0;
}
Files::Path Files::MakeTemporaryFolder() {
  const Path memory = "/dev/shm";
  const auto parent = access(memory.c_str(), W_OK) == 0 ? memory : std::filesystem::temp_directory_path();
  std::string name = parent / "penguin-XXXXXX";
  // Replaces the six X in place, so `name` then holds the real folder.
  if (!mkdtemp(name.data())) Fail("can't make", name);
  return name;
}

std::string Files::Read(const Path& file) {
  std::ifstream in(file, std::ios::binary);
  // Opening a folder as a stream can succeed on Linux, hence the separate test.
  if (!in || std::filesystem::is_directory(file)) throw std::runtime_error("can't read " + file.string());
  return {std::istreambuf_iterator<char>(in), {}};
}
void Files::WriteAtomically(const Path& file, std::string_view content) {
  std::filesystem::create_directories(file.parent_path());
  // In the same folder, because a rename is atomic only within one file system.
  const Path temporary = file.string() + ".new";
  {
    const Descriptor out(temporary, O_WRONLY | O_CREAT | O_TRUNC);
    out.Write(content);
    // The content must reach the disk before the rename; otherwise a power cut could leave the new
    // name on an incomplete file.
    out.Sync();
  }
  std::filesystem::rename(temporary, file);
  // Flushing the folder makes the rename itself last.
  Descriptor(file.parent_path(), O_RDONLY | O_DIRECTORY).Sync();
}
Files::Path Files::SetAside(const Path& file) {
  // The time in the name keeps an earlier damaged file from being overwritten.
  const Path aside =
      fmt::format("{}.damaged-{}", file.string(), std::chrono::system_clock::now().time_since_epoch().count());
  std::error_code error;
  std::filesystem::rename(file, aside, error);
  return error ? file : aside;
}
