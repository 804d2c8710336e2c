#include "sdk/core/TrustedTimeService.h"

#include <curl/curl.h>

#include <ctime>

#include "base/DeviceClock.h"
#include "base/Errors.h"
#include "base/Log.h"
#include "base/ParseNumber.h"
#include "engine/platform/Preferences.h"
#include "sdk/core/UptimeWithSleep.h"

namespace sdk {
using engine::Preferences;

namespace {
constexpr double ServerRefreshInSec = 14400;
constexpr double day = 86400;
constexpr auto offsetKey = "TrustedTime_offset";
constexpr auto overrideKey = "TrustedTime_overrideDateTime";

bool IsConvertible(base::Date date) {
  static const base::Date first = base::Date::Parse("2000-01-01"), last = base::Date::Parse("2200-01-01");
  return date >= first && date <= last;
}

// Does not use gmtime: on 32-bit phones it supports neither the year 1, from which remaining time counts, nor 2040.
std::string FormatDate(std::int64_t unixSeconds, const std::string& format) {
  const base::Date date = base::Date::FromUnixSeconds(unixSeconds);
  const auto second = static_cast<int>(date.SecondsSince(date.Midnight()));
  std::tm parts{};
  parts.tm_year = date.Year() - 1900;
  parts.tm_mon = date.Month() - 1;
  parts.tm_mday = date.Day();
  parts.tm_hour = second / 3600;
  parts.tm_min = second / 60 % 60;
  parts.tm_sec = second % 60;
  parts.tm_wday = date.DayOfWeek();
  parts.tm_yday = date.DayOfYear() - 1;
  char text[256];
  return std::string(text, std::strftime(text, sizeof text, format.c_str(), &parts));
}

double ReadOffset() { return base::ParseNumber(Preferences::GetText(offsetKey)).value_or(0); }

bool IsSecureUrl(const std::string& text) {
  const std::unique_ptr<CURLU, void (*)(CURLU*)> url(curl_url(), curl_url_cleanup);
  if (curl_url_set(url.get(), CURLUPART_URL, text.c_str(), 0) != CURLUE_OK) return false;
  char* scheme = nullptr;
  if (curl_url_get(url.get(), CURLUPART_SCHEME, &scheme, 0) != CURLUE_OK) return false;
  const bool isSecure = std::string_view(scheme) == "https";
  curl_free(scheme);
  return isSecure;
}
}  // namespace

base::Date ITrustedTimeService::UTCToLocal(base::Date date) {
  if (date.In() == base::Date::Zone::Local) return date;
  return IsConvertible(date) ? date.ToLocal() : base::Date();
}
base::Date ITrustedTimeService::LocalToUTC(base::Date date) {
  if (date.In() == base::Date::Zone::Utc) return date;
  return IsConvertible(date) ? date.FromLocal() : base::Date();
}

std::string ITrustedTimeService::ToString(std::int64_t timestamp, const std::string& format) const {
  return FormatDate(timestamp, format);
}

std::string ITrustedTimeService::GetRemainingTimeFormatted(std::int64_t futureTime, const std::string& format) const {
  static const std::int64_t emptyDate = base::Date().UnixSeconds();
  const std::int64_t now = Timestamp();
  return FormatDate(emptyDate + std::max(futureTime, now) - now, format);
}

double TrustedTimeService::SecondsSinceBoot() {
  if (pretended_) return base::Date::UtcNow().SecondsSince({});
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

TrustedTimeService::TrustedTimeService(std::shared_ptr<OstraLifecycleService> lifecycle,
                                       std::shared_ptr<IConnectivityService> connectivity,
                                       std::shared_ptr<ITrustedTimeProvider> provider, Sources sources,
                                       std::function<double()> secondsSinceBoot,
                                       std::function<std::string()> timeZoneSource)
    : lifecycle_(base::Given(std::move(lifecycle), "lifecycleService")),
      connectivity_(base::Given(std::move(connectivity), "connectivityService")),
      provider_(base::Given(std::move(provider), "trustedTimeProvider")),
      sources_(std::move(sources)),
      secondsSinceBoot_(std::move(secondsSinceBoot)),
      timeZoneSource_(timeZoneSource ? std::move(timeZoneSource) : TimeZoneResolver::GetIanaId),
      overridesDate_(Preferences::GetInt(overrideKey) == 1),
      offset_(ReadOffset()) {
  RefreshZone(true);
  Restart();
  lifecycle_->OnUpdate.Add(this, &TrustedTimeService::Update);
  lifecycle_->OnApplicationPauseEvent.Add(this, &TrustedTimeService::SetPause);
  lifecycle_->OnApplicationFocusEvent.Add(this, &TrustedTimeService::RefreshZone);
  connectivity_->OnConnectivityChanged.Add<&TrustedTimeService::SetConnectivity>(this);
}

TrustedTimeService::~TrustedTimeService() { Dispose(); }

void TrustedTimeService::Dispose() {
  Expire();  // ends its other subscriptions and a running request
  connectivity_->OnConnectivityChanged.Remove<&TrustedTimeService::SetConnectivity>(this);
}

void TrustedTimeService::Restart() {
  trusted_ = isFromServer_ = false;
  seconds_ = base::Date::UtcNow().UnixSeconds();
  fraction_ = 0;
  countedTo_ = UptimeWithSleep();
  if (pauseStart_) pauseStart_ = secondsSinceBoot_();  // the device's clock was right up to now
  untilSync_ = 0;
}

void TrustedTimeService::Advance(double seconds) {
  fraction_ += seconds;
  const auto whole = static_cast<std::int64_t>(fraction_);
  fraction_ -= static_cast<double>(whole);
  if (whole != 0) seconds_ += whole;
}

void TrustedTimeService::CountOn() {
  const double now = UptimeWithSleep(), passed = now - countedTo_;
  countedTo_ = now;
  Advance(passed);
  untilSync_ -= passed;
}

void TrustedTimeService::Update() {
  CountOn();
  if (sync_.IsRunning()) return;
  const bool isNewToUs = std::exchange(retryWhenSyncEnds_, false) && gameEndpoint_ != lastTriedGameEndpoint_;
  if (isNewToUs && !trusted_) untilSync_ = 0;
  if (untilSync_ > 0) return;
  untilSync_ = ServerRefreshInSec;
  sync_ = base::Routines::Start(Synchronize(), this);
}

// There are no frames during a pause, and the device may sleep. Counts that time once, and asks the servers again.
void TrustedTimeService::SetPause(bool paused) {
  if (paused) {
    CountOn();     // a resting screen has had no frames for a while
    sync_.Stop();  // its answer would be read after the pause and set the clock back
    pauseStart_ = secondsSinceBoot_();
  } else if (pauseStart_) {
    Advance(std::max(secondsSinceBoot_() - *std::exchange(pauseStart_, std::nullopt), 0.0));
    countedTo_ = UptimeWithSleep();
    untilSync_ = 0;
  }
}

// Keeps the time of the last server until a new answer: the device's clock may be wrong and would end offers too early.
void TrustedTimeService::SetConnectivity(NetworkState state) {
  if (state != NetworkState::Connected) return;
  sync_.Stop();  // the request may wait for long on the lost connection
  if (!isFromServer_) return Restart();
  trusted_ = false;
  untilSync_ = 0;
}

void TrustedTimeService::SetGameTimeEndpoint(const std::string& url) {
  if (!url.empty() && !IsSecureUrl(url)) {
    return base::LogWarning("[TrustedTime] Ignoring game time endpoint '{}': an absolute https URL is required.", url);
  }
  if (std::exchange(gameEndpoint_, url) == url || url.empty() || trusted_) return;
  if (sync_.IsRunning()) {
    retryWhenSyncEnds_ = true;
  } else {
    untilSync_ = 0;
  }
}

base::Routine TrustedTimeService::Synchronize() {
  if (pretended_) co_return;
  if (sources_.mayAsk) co_await base::Until(sources_.mayAsk);
  for (const std::string& url : sources_.headerUrls) {
    try {
      co_return SetSynced(co_await provider_->GetTimeFromUrl(url));
    } catch (const std::exception& error) {
      trusted_ = false;
      base::LogWarning("[TrustedTime] {}. Falling back.", error.what());
    }
  }
  if (const std::string url = gameEndpoint_; !url.empty()) {
    lastTriedGameEndpoint_ = url;
    try {
      co_return SetSynced(co_await provider_->GetMorvikTime(url));
    } catch (const std::exception& error) {
      trusted_ = false;
      base::LogWarning("[TrustedTime] {}: {}. Falling back.", url, error.what());
    }
  }
  if (sources_.serverUrl.empty()) co_return;
  try {
    SetSynced(co_await provider_->GetMorvikTime(sources_.serverUrl));
  } catch (const std::exception& error) {
    trusted_ = false;
    base::LogError("[TrustedTime] {}", error.what());
  }
}

void TrustedTimeService::SetSynced(std::int64_t seconds) {
  seconds_ = seconds;
  fraction_ = 0;
  trusted_ = isFromServer_ = true;
  base::DeviceClock::Correct(base::Date::FromUnixSeconds(seconds));
  OnServerTimeSynced.Raise(seconds);
}

void TrustedTimeService::RefreshZone(bool) { TimeZoneResolver::Refresh(); }

base::Date TrustedTimeService::UtcNow() const {
  if (offset_ > 3650 * day) {
    base::LogError("[TrustedTime] Time debug offset is too large ({0} years). Resetting to 0.",
                   static_cast<std::int64_t>(offset_ / day) / 365);
    offset_ = 0;
  }
  const base::Date now = base::Date::UtcNow();
  return overridesDate_ ? now.AddSeconds(offset_) : now;
}

void TrustedTimeService::IncreaseOffset(double seconds) {
  offset_ += seconds;
  if (offset_ == 0) return ResetOffset();
  Preferences::Set(offsetKey, base::Format("{}", offset_));
}

void TrustedTimeService::ResetOffset() {
  offset_ = 0;
  Preferences::Delete(offsetKey);
}

void TrustedTimeService::SetDebugOverrideDateTime(bool on) {
  overridesDate_ = on;
  Preferences::Set(overrideKey, on ? 1 : 0);
}

void TrustedTimeService::DEBUG_addTime(double seconds) {
  seconds_ += static_cast<std::int64_t>(seconds);
  debugUsed_ = true;
}

void TrustedTimeService::DEBUG_resetTime() {
  Restart();
  debugUsed_ = true;
}

}  // namespace sdk
