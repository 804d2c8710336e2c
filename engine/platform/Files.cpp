#include "engine/platform/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <optional>
#include <stdexcept>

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
  void ToDisk() {
    if (fsync(number_) != 0) Fail(path_, "cannot reach the disk");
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
  std::filesystem::create_directories(path);
  playerFolder = path;
}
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

void Files::Replace(const std::string& path, const std::string& content) {
  const std::string fresh = path + ".tmp", backup = path + ".bak", old = path + ".old";
  {
    Handle file(fresh, O_WRONLY | O_CREAT | O_TRUNC);
    file.Write(content);
    file.ToDisk();
  }
  // At every moment there is a backup, if there was one.
  unlink(old.c_str());
  if (link(path.c_str(), old.c_str()) == 0) {
    if (std::rename(old.c_str(), backup.c_str()) != 0) Fail(backup, "cannot keep the old file");
  } else if (errno != ENOENT) {
    Fail(old, "cannot keep the old file");
  }
  if (std::rename(fresh.c_str(), path.c_str()) != 0) Fail(path, "cannot replace");
  Handle(std::filesystem::path(path).parent_path().empty() ? "." : std::filesystem::path(path).parent_path().string(),
         O_RDONLY | O_DIRECTORY)
      .ToDisk();
}

}  // namespace engine
