/*
 * Builds one map of text parameters in layers: fixed values, player counters, device facts, then
 * the values of the generators. Quick generators write straight into the map, while slow ones hand
 * over tasks, which are collected by key and awaited against one common deadline. A later layer
 * replaces an earlier value of the same key, so the order of the calls in GetMtParamsAsync decides
 * which value wins.
 */
#include "sdk/facade/MtParamsBridge.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "base/Log.h"
#include "base/Time.h"
#include "engine/platform/Device.h"
#include "sdk/analytics/AnalyticsSessionManager.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/analytics/AnalyticsUserIdHelper.h"
#include "sdk/core/CorePackage.h"
#include "sdk/facade/NakamaMtParamsGenerator.h"
#include "sdk/facade/StartState.h"

namespace sdk {
namespace {
using Parameters = std::map<std::string, std::string>;
using Pending = std::map<std::string, base::SharedTask<std::string>>;

struct Generators {
  std::vector<std::shared_ptr<IMtParamsGenerator>> quick;
  std::vector<std::shared_ptr<IMtParamsGeneratorAsync>> slow;
};
// Never deleted, so no destructor runs at the end of the program while other code may still use
// the list. Close empties it instead.
Generators& generators = *new Generators;

void AddPlayer(Parameters& parameters) {
  const AnalyticsStorageHelper& counters = AnalyticsStorageHelper::Instance();
  parameters["sessions_count"] = std::to_string(AnalyticsSessionManager::Instance().SessionInfo().count);
  parameters["app_open_count"] = std::to_string(counters.GetAppLaunchCount());
  parameters["games_count"] = std::to_string(counters.GetGameCount());
  parameters["activity_days"] = std::to_string(counters.GetActivityDays());
  parameters["days_since_install"] = std::to_string(counters.GetDaysSinceInstall());
  parameters["last_active_since"] = std::to_string(counters.GetDaysAway());
  parameters["user_id"] = AnalyticsUserIdHelper::GetUserId();
  if (counters.HasCurrentLevel()) parameters["level"] = counters.GetCurrentLevel();
  if (counters.HasWinRate()) parameters["win_rate"] = base::Format("{}", counters.GetWinRate());
  if (counters.HasGameHighestScore()) {
    // The server gets a whole number: a score of 1234.5 becomes "1235".
    parameters["best_score"] = std::to_string(std::llround(counters.GetGameHighestScore()));
  }
}

void AddDevice(Parameters& parameters) {
  const std::string model = engine::Device::Model();
  const DeviceFacts facts = StartState::Device();
  parameters["device_model"] = model;
  // Without a known manufacturer, the first word of the model is used: "Acme X1" gives "Acme". A
  // model without a space is taken whole, since find then returns npos.
  parameters["device_manufacturer"] =
      facts.manufacturer.empty() ? model.substr(0, model.find(' ')) : facts.manufacturer;
  // StartState::Device has already cleared this id if the player does not allow personalized ads.
  if (!facts.advertisingId.empty()) parameters["advertising_id"] = facts.advertisingId;
  if (!facts.developerDeviceId.empty()) parameters["developer_device_id"] = facts.developerDeviceId;
}

// If a generator throws, its values are omitted.
void AddGenerated(Parameters& parameters, IMtParamsGenerator& generator) try {
  for (auto& [key, value] : generator.GetParameters()) parameters[key] = value;
} catch (...) {
  base::LogException("a generator of tuning parameters threw, and its parameters are omitted");
}
void AddPending(Pending& pending, IMtParamsGeneratorAsync& generator) try {
  // A later generator's task replaces an earlier one of the same key, and the replaced task is not
  // awaited here.
  for (auto& [key, value] : generator.GetParametersAsync()) pending.insert_or_assign(key, value);
} catch (...) {
  base::LogException("a generator of tuning parameters threw, and its parameters are omitted");
}
}  // namespace

void MtParamsBridge::Register(std::shared_ptr<IMtParamsGenerator> generator) {
  if (generator) generators.quick.push_back(std::move(generator));
}
void MtParamsBridge::RegisterAsync(std::shared_ptr<IMtParamsGeneratorAsync> generator) {
  if (generator) generators.slow.push_back(std::move(generator));
}
void MtParamsBridge::Close() { generators = {}; }

base::SharedTask<Parameters> MtParamsBridge::GetMtParamsAsync(std::int64_t patienceMs) {
  Parameters parameters = {{"mt_version", CorePackage().Version()}};
  AddPlayer(parameters);
  AddDevice(parameters);
  Pending pending;
  // Asked before the registered generators, so that they can replace its values.
  NakamaMtParamsGenerator own(patienceMs);
  AddGenerated(parameters, own);
  AddPending(pending, own);
  // The copy shares ownership too, so the generators outlive a call to Close during the loops.
  const Generators asked = generators;  // generators may register other generators
  for (const auto& generator : asked.quick) AddGenerated(parameters, *generator);
  for (const auto& generator : asked.slow) AddPending(pending, *generator);

  // The generators have time limits of their own, which should end first.
  const double end = base::Uptime() + static_cast<double>(patienceMs) / 1000 + 0.5;
  // The tasks are awaited in the order of their keys, but share one deadline. With 5000 ms it lies
  // 5.5 s ahead, so if the first task takes 2 s, 3.5 s remain for the second. Once nothing
  // remains, a task that has already succeeded still counts. An empty task counts as not ready.
  for (const auto& [key, value] : pending) {
    const double left = std::max(end - base::Uptime(), 0.0);
    if (value) co_await base::EndsWithin(value, static_cast<std::int64_t>(left * 1000));
    if (value && value.HasSucceeded()) {
      parameters[key] = value.Result();
    } else {
      base::LogWarning("The tuning parameter {} was not ready in time, and is omitted", key);
    }
  }
  co_return parameters;
}

}  // namespace sdk
