#include "engine/platform/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <mutex>
#include <optional>
#include <set>
#include <stdexcept>

#include "base/Log.h"

namespace engine {
namespace {
std::string playerFolder, assetFolder = "assets";
std::optional<std::string> tuningFile;

[[noreturn]] void Fail(const std::string& path, const char* what) {
  throw std::runtime_error(path + ": " + what + ": " + std::strerror(errno));
}

class Handle {
 public:
  Handle(const std::string& path, int flags) : path_(path), number_(open(path.c_str(), flags | O_CLOEXEC, 0600)) {
    if (number_ < 0) Fail(path, "cannot open");
  }
  ~Handle() { close(number_); }
  Handle(const Handle&) = delete;
  Handle& operator=(const Handle&) = delete;

  void Write(const std::string& content) {
    std::size_t done = 0;
    while (done < content.size()) {
      const ssize_t count = write(number_, content.data() + done, content.size() - done);
      if (count < 0 && errno != EINTR) Fail(path_, "cannot write");
      if (count > 0) done += static_cast<std::size_t>(count);
    }
  }
  void Overwrite(const std::string& content) {
    struct stat status{};
    if (fstat(number_, &status) != 0) Fail(path_, "cannot read the file's size");
    if (static_cast<std::size_t>(status.st_size) < content.size()) {
      errno = ENOSPC;
      Fail(path_, "cannot overwrite");
    }
    std::size_t done = 0;
    while (done < content.size()) {
      const ssize_t count = pwrite(number_, content.data() + done, content.size() - done, static_cast<off_t>(done));
      if (count < 0 && errno != EINTR) Fail(path_, "cannot write");
      if (count > 0) done += static_cast<std::size_t>(count);
    }
    if (ftruncate(number_, static_cast<off_t>(done)) != 0) Fail(path_, "cannot shorten the file");
  }
  void ToDisk() {
    if (fsync(number_) != 0) Fail(path_, "cannot be written through to the disk");
  }

 private:
  std::string path_;
  int number_;
};
}  // namespace

std::string Files::PlayerFolder() {
  if (playerFolder.empty()) {
    const char* home = std::getenv("HOME");
    SetPlayerFolder(std::string(home ? home : ".") + "/.local/share/tower");
  }
  return playerFolder;
}
void Files::SetPlayerFolder(const std::string& path) {
  namespace fs = std::filesystem;
  playerFolder = path;
  std::error_code error;
  // only the owner may open it
  if (fs::create_directories(path, error)) fs::permissions(path, fs::perms::owner_all, error);
  if (error) base::LogError("Cannot create the folder {}, so no progress will be stored: {}", path, error.message());
}
std::string Files::AssetFolder() { return assetFolder; }
void Files::SetAssetFolder(const std::string& path) { assetFolder = path; }
std::string Files::TuningFile() { return tuningFile.value_or(assetFolder + "/tuning/live.json"); }
void Files::SetTuningFile(const std::string& path) { tuningFile = path; }

std::string Files::Read(const std::string& path) {
  std::FILE* file = std::fopen(path.c_str(), "rb");
  if (!file) Fail(path, "cannot open");
  std::string content;
  char part[65536];
  while (const std::size_t count = std::fread(part, 1, sizeof part, file)) content.append(part, count);
  const bool failed = std::ferror(file) != 0;
  std::fclose(file);
  if (failed) Fail(path, "cannot read");
  return content;
}
std::string Files::ReadAsset(const std::string& name) { return Read(assetFolder + "/" + name); }

// Writes the folder to the disk. On file systems that cannot do this, a power cut may bring back the old file.
static void FolderToDisk(const std::string& path) {
  static std::atomic<bool> told = false;
  const std::string folder = std::filesystem::path(path).parent_path().string();
  try {
    Handle(folder.empty() ? "." : folder, O_RDONLY | O_DIRECTORY).ToDisk();
  } catch (const std::exception& error) {
    if (!told.exchange(true)) base::LogWarning("{}", error.what());
  }
}

// Calls `beforeMove` when the new file is complete and the old file is still in place.
template <class Call>
static void WriteThenMove(const std::string& path, const std::string& content, Call beforeMove) {
  const std::string fresh = path + ".tmp";
  try {
    Handle file(fresh, O_WRONLY | O_CREAT | O_TRUNC);
    file.Write(content);
    file.ToDisk();
    beforeMove();
    if (std::rename(fresh.c_str(), path.c_str()) != 0) Fail(path, "cannot replace");
  } catch (...) {
    unlink(fresh.c_str());  // a partial file would waste space on a full disk
    throw;
  }
  FolderToDisk(path);
}

void Files::Write(const std::string& path, const std::string& content) {
  WriteThenMove(path, content, [] {});
}

// Logs each unreadable file once: the save is written every few seconds.
static void TellUnreadable(const std::string& path, const std::exception& error) {
  static std::mutex mutex;
  static std::set<std::string>& told = *new std::set<std::string>;
  const std::lock_guard lock(mutex);
  if (told.insert(path).second) base::LogWarning("{}; its old backup is kept", error.what());
}

// Keeps the old file as PATH.bak. If there was a backup, there is one at every moment.
static void KeepBackup(const std::string& path) {
  const std::string backup = path + ".bak", old = path + ".old";
  unlink(old.c_str());
  const bool kept = link(path.c_str(), old.c_str()) == 0 && std::rename(old.c_str(), backup.c_str()) == 0;
  unlink(old.c_str());  // rename does nothing if both names are links to the same file
  if (kept || !std::filesystem::exists(path)) return;
  std::string content;  // phones refuse links: copies the file instead
  try {
    content = Files::Read(path);
  } catch (const std::exception& error) {
    return TellUnreadable(path, error);
  }
  Files::Write(backup, content);
}

void Files::Overwrite(const std::string& path, const std::string& content) {
  Handle file(path, O_WRONLY);
  file.Overwrite(content);
  file.ToDisk();
}

void Files::ToDisk(const std::string& path) { Handle(path, O_RDONLY).ToDisk(); }

void Files::SetAside(const std::string& path) {
  std::error_code error;
  std::filesystem::rename(path, path + damaged, error);
  if (error) base::LogError("{} is damaged, and cannot be renamed: {}", path, error.message());
}

void Files::Replace(const std::string& path, const std::string& content) {
  WriteThenMove(path, content, [&path] { KeepBackup(path); });
}

}  // namespace engine
