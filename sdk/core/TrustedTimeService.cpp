#include "sdk/core/TrustedTimeService.h"

#include <curl/curl.h>

#include <chrono>
#include <ctime>
#include <filesystem>

#include "base/Log.h"
#include "base/Record.h"
#include "base/Time.h"

namespace sdk {
namespace {
constexpr double refreshSeconds = 14400;

struct ServerTime {
  std::int64_t epoch_seconds = 0;
  static const base::Record& Fields();
};
RECORD_FIELDS(ServerTime, epoch_seconds)

std::int64_t FromHeader(const std::string& url, const HttpResponse& response) {
  if (!response.IsSuccess()) throw std::runtime_error("ERROR in Trusted Time from " + url + ": " + response.reason);
  const std::string date = response.Header("date");
  const std::time_t seconds = curl_getdate(date.c_str(), nullptr);
  if (seconds < 1) throw std::runtime_error("ERROR parsing date header from " + url + ": " + date);
  return seconds;
}

std::int64_t FromServer(const std::string&, const HttpResponse& response) {
  ServerTime time;
  if (!response.IsSuccess()) throw std::runtime_error("ERROR in Morvik Trusted Time: " + response.reason);
  if (!base::FromJson(response.body, time) || time.epoch_seconds < 1) {
    throw std::runtime_error("ERROR invalid epoch settings in Morvik response: " + response.body.substr(0, 200));
  }
  return time.epoch_seconds;
}

// The name behind the link of the system's time zone, such as "Europe/Paris".
std::string DeviceZone() {
  const char* setting = std::getenv("TZ");
  std::string name = setting ? setting : "";
  if (name.empty()) {
    std::error_code error;
    const std::string path = std::filesystem::read_symlink("/etc/localtime", error).string();
    const std::size_t start = path.find("zoneinfo/");
    if (start != path.npos) name = path.substr(start + 9);
  }
  return name == "Local" || name.find(' ') != name.npos ? "" : name;
}
}  // namespace

std::string ITrustedTimeService::GetRemainingTimeFormatted(std::int64_t timestamp) const {
  const std::int64_t left = std::max<std::int64_t>(timestamp - Timestamp(), 0);
  return base::Format("{:02}:{:02}:{:02}", left / 3600 % 24, left / 60 % 60, left % 60);
}

double TrustedTimeService::SecondsSinceBoot() {
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

TrustedTimeService::TrustedTimeService(std::shared_ptr<OstraLifecycleService> lifecycle,
                                       std::shared_ptr<IConnectivityService> connectivity, Sources sources,
                                       std::function<double()> secondsSinceBoot)
    : lifecycle_(std::move(lifecycle)),
      connectivity_(std::move(connectivity)),
      sources_(std::move(sources)),
      secondsSinceBoot_(std::move(secondsSinceBoot)) {
  RefreshZone(true);
  Restart();
  lifecycle_->OnUpdate.Add(this, &TrustedTimeService::Update);
  lifecycle_->OnApplicationPauseEvent.Add(this, &TrustedTimeService::SetPause);
  lifecycle_->OnApplicationFocusEvent.Add(this, &TrustedTimeService::RefreshZone);
  connectivity_->OnConnectivityChanged.Add<&TrustedTimeService::SetConnectivity>(this);
}

TrustedTimeService::~TrustedTimeService() {
  connectivity_->OnConnectivityChanged.Remove<&TrustedTimeService::SetConnectivity>(this);
}

void TrustedTimeService::Restart() {
  trusted_ = false;
  seconds_ = base::Date::UtcNow().UnixSeconds();
  fraction_ = 0;
  countedTo_ = base::Uptime();
  untilSync_ = 0;
}

void TrustedTimeService::Advance(double seconds) {
  fraction_ += seconds;
  const auto whole = static_cast<std::int64_t>(fraction_);
  fraction_ -= static_cast<double>(whole);
  if (whole != 0) seconds_ += whole;
}

void TrustedTimeService::Update() {
  const double now = base::Uptime(), passed = now - countedTo_;
  countedTo_ = now;
  Advance(passed);
  untilSync_ -= passed;
  if (untilSync_ > 0 || sync_.IsRunning()) return;
  untilSync_ = refreshSeconds;
  sync_ = base::Routines::Start(Synchronize(), this);
}

// There are no frames during a pause, and the device may sleep: count that time once, and ask the servers again.
void TrustedTimeService::SetPause(bool paused) {
  if (paused) {
    pauseStart_ = secondsSinceBoot_();
  } else if (pauseStart_) {
    Advance(std::max(secondsSinceBoot_() - *std::exchange(pauseStart_, std::nullopt), 0.0));
    countedTo_ = base::Uptime();
    untilSync_ = 0;
  }
}

void TrustedTimeService::SetConnectivity(NetworkState state) {
  if (state == NetworkState::Connected) Restart();
}

void TrustedTimeService::AddDebugTime(std::int64_t seconds) { seconds_ += seconds; }

void TrustedTimeService::SetGameTimeEndpoint(const std::string& address) {
  if (!address.empty() && !address.starts_with("https://")) {
    return base::LogWarning("[TrustedTime] Ignoring game time endpoint '{}': an absolute https URL is required.",
                            address);
  }
  if (std::exchange(gameEndpoint_, address) != address && !address.empty() && !trusted_) untilSync_ = 0;
}

base::Routine TrustedTimeService::Synchronize() {
  struct Source {
    std::string url;
    const char* method;
    std::int64_t (*read)(const std::string&, const HttpResponse&);
  };
  std::vector<Source> sources;
  for (const std::string& url : sources_.headerUrls) sources.push_back({url, "HEAD", FromHeader});
  for (const std::string& url : {gameEndpoint_, sources_.serverUrl}) {
    if (!url.empty()) sources.push_back({url, "GET", FromServer});
  }
  for (const Source& source : sources) {
    try {
      const HttpResponse response =
          co_await Http::Send({.url = source.url, .method = source.method, .timeoutSeconds = 30});
      SetSynced(source.read(source.url, response));
      co_return;
    } catch (const std::exception& error) {
      trusted_ = false;
      base::LogWarning("[TrustedTime] {}. Falling back.", error.what());
    }
  }
}

void TrustedTimeService::SetSynced(std::int64_t seconds) {
  seconds_ = seconds;
  fraction_ = 0;
  trusted_ = true;
  OnServerTimeSynced.Raise(seconds);
}

void TrustedTimeService::RefreshZone(bool) {
  const std::lock_guard lock(zoneMutex_);
  zone_ = DeviceZone();
}

std::string TrustedTimeService::TimeZoneId() const {
  const std::lock_guard lock(zoneMutex_);
  return zone_;
}

}  // namespace sdk
