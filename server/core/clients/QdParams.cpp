/*
 * Collects the parameters from a map of known values, the platform and two optional services.
 * GetMTParamsAsync moves the work to the main thread if one was set, fetches the map and hands it
 * to Build. Build takes the known keys out of the map one at a time, and what is left becomes
 * CustomParams.
 */
#include "server/core/clients/QdParams.h"

#include <atomic>
#include <optional>

#include "base/Letters.h"
#include "sdk/core/ITrustedTimeService.h"
#include "sdk/core/LocaleService.h"
#include "sdk/core/LogCategory.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/PlatformUtils.h"
#include "sdk/facade/MtParamsBridge.h"

namespace server {
namespace {
using Known = std::map<std::string, std::string>;

sdk::LogCategory& Log() {
  // Never destroyed, so it can still be used while other static objects are being destroyed.
  static sdk::LogCategory& log = *new sdk::LogCategory("QdParamsFactory.QdParamsFactory");
  return log;
}

// Accepts blanks after the number: "12 " gives 12, "12a" gives nothing. std::stoi reports both
// unreadable and too large numbers with types derived from std::logic_error.
std::optional<int> ToInt(const std::string& text) {
  std::size_t end = 0;
  try {
    const int number = std::stoi(text, &end);
    if (base::IsBlank(std::string_view(text).substr(end))) return number;
  } catch (const std::logic_error&) {
  }
  return std::nullopt;
}

// Erases what it has taken, so that the value does not appear again in CustomParams. A missing key
// leaves the field as it was.
void Take(Known& known, const char* key, std::string& field, bool isRequired = false) {
  const auto found = known.find(key);
  if (found != known.end()) {
    field = found->second;
    known.erase(found);
  } else if (isRequired) {
    Log().Error("[QdParamsFactory] Missing value for key {}", key);
  }
}
void Take(Known& known, const char* key, int& field, bool isRequired = false) {
  const auto found = known.find(key);
  // A value that is not an int stays in the map and so reaches CustomParams as text, while the
  // field keeps its default.
  if (const auto number = found == known.end() ? std::nullopt : ToInt(found->second)) {
    field = *number;
    known.erase(found);
  } else if (isRequired) {
    Log().Error("[QdParamsFactory] Missing value for key {} or not an int", key);
  }
}

std::atomic<const base::MainThread*> mainThread = nullptr;
std::atomic<bool> hasWarned = false;

// Empty if the service is missing or fails.
template <class Service, class Reader>
std::string ReadCoreValue(Reader reader) {
  try {
    const auto service = sdk::MorvikTevlaServices::TryGet<Service>();
    return service ? reader(*service) : "";
  } catch (...) {
    return "";
  }
}

// Takes the id by value, since the coroutine still needs it after the wait.
base::SharedTask<QdParams> BuildQdParamsAsync(std::string userId) {
  Known known = co_await sdk::MtParamsBridge::GetMtParamsAsync();
  co_return QdParamsFactory::Build(std::move(known), std::move(userId));
}

void WarnMissingMainThreadContextOnce() {
  // The exchange lets just one thread through, even if several arrive at once.
  if (hasWarned.exchange(true)) return;
  Log().Warn(
      "SetMainThreadContext was never called: parameters may be read off the main thread, where reading a parameter "
      "from the preferences can throw");
}

base::SharedTask<QdParams> RunOnMainThreadAsync(std::function<base::SharedTask<QdParams>()> build) {
  const base::MainThread* context = mainThread;
  if (!context) WarnMissingMainThreadContextOnce();
  // On the main thread the work starts at once, without a detour through the queue. Without a
  // context it starts on the calling thread.
  if (!context || context == base::MainThread::Current()) return build();
  const base::SharedCompletion<QdParams> built;
  base::MainThread::Post([build = std::move(build), built] {
    const base::SharedTask<QdParams> task = build();
    // The build is itself asynchronous, so the caller's task ends with it, not with the posted
    // function, and takes over its result or failure.
    task.WhenEnded([task, built] { built.TryEndAs(task); });
  });
  return built.Task();
}
}  // namespace

QdParams QdParamsFactory::Build(Known known, std::string userId) {
  QdParams params;
  // Only a fallback: a "user_id" in the map replaces it below.
  params.UserId = std::move(userId);
  params.Platform = sdk::PlatformUtils::PlatformString();
  params.AppVersion = sdk::PlatformUtils::Version();
  params.BundleId = sdk::PlatformUtils::BundleId();

  Take(known, "app_open_count", params.AppOpenCount, true);
  Take(known, "mt_version", params.MtVersion, true);
  Take(known, "sessions_count", params.SessionCount, true);
  Take(known, "games_count", params.GamesCount, true);
  Take(known, "user_id", params.UserId, true);
  Take(known, "device_model", params.DeviceModel, true);
  Take(known, "device_manufacturer", params.DeviceManufacturer, true);
  Take(known, "days_since_install", params.DaysSinceInstall, true);
  Take(known, "last_active_since", params.LastActiveSince, true);
  Take(known, "activity_days", params.ActivityDaysCount, true);
  Take(known, "advertising_id", params.AdvertisingId);
  Take(known, "developer_device_id", params.DeveloperDeviceId);
  Take(known, "best_score", params.BestScore);
  Take(known, "win_rate", params.WinRate);
  Take(known, "level", params.Level);
  // The key is matched exactly, with its capital "I"; "adjust_ad_id" would end up in CustomParams.
  Take(known, "adjust_ad_Id", params.AdjustAdId);
  Take(known, "locale", params.Locale);
  Take(known, "session_id", params.SessionId);

  params.DeviceLocale = ReadCoreValue<sdk::LocaleService>([](auto& locale) { return locale.DeviceLocale(); });
  params.Timezone = ReadCoreValue<sdk::ITrustedTimeService>([](auto& time) { return time.TimeZoneId(); });
  // Must follow every Take, because a key not yet taken would be moved into CustomParams.
  params.CustomParams = std::move(known);
  return params;
}

// Until this is called with a context, builds run on the calling thread and the first one logs a
// warning.
void QdParamsFactory::SetMainThreadContext(const base::MainThread* context) { mainThread = context; }

base::SharedTask<QdParams> QdParamsFactory::GetMTParamsAsync(std::string userId) {
  return RunOnMainThreadAsync([userId = std::move(userId)] { return BuildQdParamsAsync(userId); });
}

}  // namespace server
