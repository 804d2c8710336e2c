#include "sdk/analytics/Tracker.h"

#include <fcntl.h>
#include <sys/statvfs.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <filesystem>
#include <vector>

#include "base/Errors.h"
#include "base/MainThread.h"
#include "base/Record.h"
#include "base/SharedTask.h"
#include "base/Time.h"
#include "engine/platform/Files.h"
#include "sdk/analytics/AnalyticsApi.h"
#include "sdk/analytics/AnalyticsLogger.h"
#include "sdk/analytics/DeviceUtils.h"
#include "sdk/analytics/KelRejectedEventFileHandler.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/LogCategory.h"
#include "sdk/facade/MorvikTevla.h"

namespace sdk {
namespace fs = std::filesystem;

struct Tracker::Shared {
  static constexpr int MAX_SUSPEND_SENDING_COUNT = 16;
  // Files that are sent at the same time. After days without the server there are hundreds: all of them at once would
  // take much memory, and burden the server.
  static constexpr int mostUnderWay = 5;
  inline static std::atomic<std::int64_t> filesMade = 0;  // in this process; keeps file names unique

  Shared(AnalyticsConfig wantedConfig, Settings wantedSettings)
      : config(std::move(wantedConfig)), settings(std::move(wantedSettings)) {}
  ~Shared() { CloseFile(); }

  void CloseFile() {
    if (file >= 0) close(file);
    file = -1;
  }

  bool Append(const std::string& line) {
    std::unique_lock lock(mutex);
    const std::int64_t now = base::Date::UtcNow().UnixSeconds();
    if (file >= 0 && (events >= config.maxNumberOfEventsPerFile || opened + config.fileIntervalInSeconds < now))
      QueueFile();
    const bool isOpen = file >= 0 || OpenFile(now);
    if (isOpen && Write(line)) {
      ++events;
      isFailing = false;
      return true;
    }
    const std::error_code reason(errno, std::generic_category());
    if (std::exchange(isFailing, true)) return false;  // log once, not for each event on a full disk
    const char* loss = isOpen ? "an event is lost, since the event file cannot be written"
                              : "an event is lost, since the event file cannot be created";
    const fs::filesystem_error error(loss, path, reason);
    lock.unlock();  // a subscriber to errors may track an event itself
    AnalyticsLogger::WrappedCustomLogException("Tracker", std::make_exception_ptr(error));
    return false;
  }

  // The last megabyte of a disk is reserved for the player's progress.
  bool LeavesRoom() const {
    constexpr std::uint64_t megabyte = 1024 * 1024;
    struct statvfs disk{};
    if (fstatvfs(file, &disk) != 0 || std::uint64_t{disk.f_bavail} * disk.f_frsize >= megabyte) return true;
    errno = ENOSPC;
    return false;
  }

  // Writes the whole line or nothing: the next event begins a new line.
  bool Write(const std::string& line) {
    if (!LeavesRoom()) return false;
    for (std::size_t done = 0; done < line.size();) {
      const ssize_t count = write(file, line.data() + done, line.size() - done);
      if (count < 0 && errno == EINTR) continue;
      if (count <= 0) {
        if (ftruncate(file, size) != 0) QueueFile();
        return false;
      }
      done += static_cast<std::size_t>(count);
    }
    size += static_cast<off_t>(line.size());
    return true;
  }

  bool OpenFile(std::int64_t now) {
    std::error_code ignored;
    fs::create_directories(settings.folder, ignored);  // may have failed earlier on a full disk
    path = base::Format("{}/events_{}_{}.json", settings.folder, TimeUtils::NowInMilliseconds(), ++filesMade);
    file = open(path.c_str(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC, 0600);
    opened = now;
    events = 0;
    size = 0;
    return file >= 0;
  }

  void QueueFile() {
    if (file < 0) return;
    CloseFile();
    if (size > 0) return queue.push_back(path);
    std::error_code ignored;  // an empty file is never sent, and takes space on an almost full disk
    fs::remove(path, ignored);
  }

  // Does nothing if DeleteEvents has deleted the file.
  void QueueAgain(const std::string& failed) {
    std::error_code unknown;
    if (!fs::exists(failed, unknown)) return;
    const std::lock_guard lock(mutex);
    queue.push_back(failed);
  }

  // Returns the files of all events, the oldest first.
  std::deque<std::string> Files() const {
    std::vector<std::pair<fs::file_time_type, std::string>> files;
    std::error_code missing;
    for (fs::directory_iterator one(settings.folder, missing), end; !missing && one != end; one.increment(missing)) {
      std::error_code unreadable;  // an unreadable file does not keep the other files back
      if (!one->is_regular_file(unreadable) || one->path().filename().string().starts_with(".")) continue;
      files.emplace_back(one->last_write_time(unreadable), one->path().string());
    }
    std::ranges::sort(files);
    std::deque<std::string> paths;
    for (auto& [time, one] : files) paths.push_back(std::move(one));
    return paths;
  }

  void SlowDown() {  // several requests may fail at the same time
    int now = everyTick;
    while (!everyTick.compare_exchange_weak(now, now == 0 ? 2 : std::min(2 * now, MAX_SUSPEND_SENDING_COUNT))) {
    }
  }

  const AnalyticsConfig config;
  const Settings settings;
  const base::CancellationSource stop;
  std::mutex mutex;  // guards the members below
  int file = -1;
  off_t size = 0;
  bool isFailing = false;
  std::string path;
  std::int64_t opened = 0;
  int events = 0;
  std::deque<std::string> queue;   // closed files that are not being sent
  std::atomic<int> starts = 0;     // number of calls of Start and Stop; a loop of Start ends when this has changed
  std::atomic<int> everyTick = 0;  // after failures, the tracker sends only every so many ticks
  std::atomic<int> underWay = 0;   // number of files that are being sent
};

Tracker::Tracker(AnalyticsConfig config, Settings settings)
    : shared_(std::make_shared<Shared>(std::move(config), std::move(settings))) {
  AnalyticsApi::SetAnalyticsGatewayUrl(shared_->settings.gatewayUrl);
  AnalyticsApi::SetProxyServer(shared_->settings.proxyServer);
  AnalyticsApi::SetRequestTimeout(shared_->settings.requestTimeoutSeconds);
  shared_->queue = shared_->Files();
}

Tracker::~Tracker() { shared_->stop.Cancel(); }

bool Tracker::TrackEvent(const std::string& name, std::string line) {
  const std::string& enabled = shared_->config.enabledEvents;
  if (!enabled.empty() && ("|" + enabled + "|").find("|" + name + "|") == std::string::npos) {
    AnalyticsLog().InfoTag("Tracker", "Event ignored: {}", name);
    return false;
  }
  std::erase(line, '\n');
  return !line.empty() && shared_->Append(line + "\n");
}

// Disk errors are normal on phones. Every other error is a bug.
static void Report(const std::exception_ptr& error) {
  if (base::As<std::runtime_error>(error)) return AnalyticsLogger::WrappedCustomLogException("Tracker", error);
  base::MainThread::Post([error] { MorvikTevla::LogException(error); });
}

void Tracker::Start() { Forget(SendRegularly(shared_, ++shared_->starts)); }
void Tracker::Stop() { ++shared_->starts; }
void Tracker::SendEvents() { SendAll(shared_); }
void Tracker::DeleteEvents() {
  std::deque<std::string> files;
  {
    const std::lock_guard lock(shared_->mutex);
    shared_->CloseFile();
    shared_->queue.clear();
    files = shared_->Files();
  }
  for (const std::string& file : files) DeleteEventFile(file);
}

base::FreeTask<> Tracker::SendRegularly(std::shared_ptr<Shared> shared, int start) {
  bool hasLooked = false;
  for (int ticks = 1;; ++ticks) {
    co_await base::Delay(std::int64_t{1000} * shared->config.waitIntervalSeconds, shared->stop.Token());
    if (start != shared->starts) co_return;
    if (ticks < shared->everyTick) continue;
    // The first pass runs even without an address, since it deletes files that are too old.
    if (std::exchange(hasLooked, true) && AnalyticsApi::AnalyticsGatewayUrl().empty()) continue;
    try {
      SendAll(shared);
    } catch (...) {  // a failure does not end the ticks
      Report(std::current_exception());
    }
    ticks = 0;
  }
}

void Tracker::SendAll(const std::shared_ptr<Shared>& shared) {
  std::deque<std::string> paths;
  // How many files to send now. While the server fails, only one, to see whether it still fails. The other files wait,
  // and the open file stays open for new events.
  int room = shared->everyTick > 0 ? 1 : Shared::mostUnderWay - shared->underWay;
  {
    const std::lock_guard lock(shared->mutex);
    const bool hasRoom = room > static_cast<int>(shared->queue.size());
    if (hasRoom && !AnalyticsApi::AnalyticsGatewayUrl().empty()) shared->QueueFile();
    paths.swap(shared->queue);
  }
  constexpr int longestLife = 10'000;  // days; file times cover only a few centuries
  const int life = std::clamp(shared->config.eventLifeTimeInDays, 0, longestLife);
  const auto oldest = fs::file_time_type::clock::now() - std::chrono::hours(24 * life);
  for (const std::string& path : paths) {
    std::error_code error;
    if (const auto time = fs::last_write_time(path, error); !error && time < oldest) {
      DeleteEventFile(path);
    } else if (AnalyticsApi::AnalyticsGatewayUrl().empty() || room <= 0) {
      shared->QueueAgain(path);
    } else {
      --room;
      Forget(SendFile(shared, path));
    }
  }
}

namespace {
struct Events {
  std::vector<std::string> lines;  // each is a complete JSON object
  int malformed = 0;
};

Events ReadEvents(const std::string& path) {
  const std::string file = engine::Files::Read(path);
  Events events;
  for (std::size_t start = 0; start < file.size();) {
    const std::size_t end = std::min(file.find('\n', start), file.size());
    std::string line = file.substr(start, end - start);
    start = end + 1;
    if (line.empty()) continue;
    base::IsJsonObject(line) ? events.lines.push_back(std::move(line)) : void(++events.malformed);
  }
  if (events.malformed) {
    AnalyticsLog().WarnTag("Tracker", "Dropped {0} malformed line(s) from '{1}'", events.malformed,
                           fs::path(path).filename().string());
  }
  return events;
}
}  // namespace

base::SharedTask<> Tracker::SendFile(std::shared_ptr<Shared> shared, std::string path) {
  ++shared->underWay;
  const std::shared_ptr<void> end(nullptr, [shared](void*) { --shared->underWay; });  // also after a failure
  co_await base::OnWorker();
  Events events;
  try {
    events = ReadEvents(path);
  } catch (...) {  // the file stays for the next start, unless DeleteEvents has deleted it
    std::error_code unknown;
    if (fs::exists(path, unknown)) Report(std::current_exception());
    co_return;
  }
  if (events.lines.empty()) {
    if (events.malformed) DeleteEventFile(path);
    co_return;
  }
  const auto completed = [shared, path, end, lines = events.lines](bool succeeded, std::optional<int> status) {
    if (succeeded) {
      shared->everyTick = 0;
      DeleteEventFile(path);
    } else if (status == 400) {
      KelRejectedEventFileHandler::HandleBadRequest(path, lines);
    } else {
      shared->SlowDown();
      shared->QueueAgain(path);
    }
  };
  AnalyticsApi::SendEvents(std::move(events.lines), shared->settings.bundleId, completed, shared->stop.Token());
}

}  // namespace sdk
