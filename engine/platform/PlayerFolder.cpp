#include "engine/platform/PlayerFolder.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <string>
#include <utility>
#include <vector>

#include "base/Log.h"
#include "base/Text.h"
#include "engine/platform/Files.h"

namespace engine {
namespace fs = std::filesystem;

namespace {
bool keepsOthersOut = false;
int lock = -1;  // the opened folder; the system releases the lock when the program ends in any way

// Returns false on a system without locks.
bool IsInUse() {
  if (!keepsOthersOut || lock >= 0) return false;
  lock = open(Files::PlayerFolder().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (lock < 0 || flock(lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return false;
  close(std::exchange(lock, -1));
  return true;
}

struct Fault {
  std::string path;
  int error;
  bool IsDamage() const { return error == EIO || error == EUCLEAN || error == EBADMSG; }
  std::string ToText() const { return base::Format("{}: cannot be read now: {}", path, std::strerror(error)); }
};

// Returns 0 if the whole file can be read or no longer exists, else errno.
int ErrorOf(const std::string& path) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return errno == ENOENT ? 0 : errno;
  static char part[65536];
  ssize_t count = 1;
  while (count > 0 || (count < 0 && errno == EINTR)) count = read(file, part, sizeof part);
  const int error = count < 0 ? errno : 0;
  close(file);
  return error;
}

std::vector<Fault> FindFaults() {
  std::vector<Fault> faults;
  std::error_code refused, unknown;
  const std::string folder = Files::PlayerFolder();
  for (fs::recursive_directory_iterator place(folder, refused), end; !refused && place != end;
       place.increment(refused)) {
    if (!place->is_regular_file(unknown) || place->path().extension() == Files::damaged) continue;
    if (const int error = ErrorOf(place->path())) faults.push_back({place->path(), error});
  }
  if (refused && refused != std::errc::no_such_file_or_directory) faults.push_back({folder, refused.value()});
  return faults;
}
}  // namespace

void PlayerFolder::KeepOthersOut() { keepsOthersOut = true; }

PlayerFolder::State PlayerFolder::Check() {
  static std::string told;
  if (IsInUse()) return State::InUse;
  const std::vector<Fault> faults = FindFaults();
  const std::string reason = faults.empty() ? "" : faults.front().ToText();
  if (std::exchange(told, reason) != reason && !reason.empty()) base::LogError("{}", reason);
  return faults.empty() ? State::Ready : State::Unreadable;
}

void PlayerFolder::SetDamagedAside() {
  const std::vector<Fault> faults = FindFaults();
  const auto isReadable = [&](const std::string& path) {
    return fs::exists(path) && std::ranges::find(faults, path, &Fault::path) == faults.end();
  };
  const std::string path = Files::PlayerFolder() + "/" + preferences;
  if (!isReadable(path) && !isReadable(path + ".bak")) return;
  for (const Fault& fault : faults) {
    if (!fault.IsDamage()) continue;
    base::LogWarning("{} is damaged, and is renamed", fault.path);
    Files::SetAside(fault.path);
  }
}

}  // namespace engine
