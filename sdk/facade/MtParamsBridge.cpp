#include "sdk/facade/MtParamsBridge.h"

#include "base/Letters.h"
#include "engine/platform/Device.h"
#include "sdk/analytics/AnalyticsSessionManager.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/analytics/AnalyticsUserIdHelper.h"
#include "sdk/core/CorePackage.h"
#include "sdk/facade/MorvikTevla.h"
#include "sdk/facade/StartState.h"

namespace sdk {

// "pt-BR" gives "PT".
static std::string LanguageOf(const std::string& locale) {
  const std::string language = base::ToUpper(locale.substr(0, locale.find_first_of("-_", 1)));
  return language == "IV" ? "" : language;
}

base::SharedTask<std::map<std::string, std::string>> MtParamsBridge::GetMtParamsAsync(std::int64_t patienceMs) {
  const KelSessionInfo& session = AnalyticsSessionManager::Instance().SessionInfo();
  const AnalyticsStorageHelper& counters = AnalyticsStorageHelper::Instance();
  const std::string model = engine::Device::Model();
  std::map<std::string, std::string> parameters = {
      {"session_id", session.id},
      {"sessions_count", std::to_string(session.count)},
      {"app_open_count", std::to_string(counters.GetAppLaunchCount())},
      {"games_count", std::to_string(counters.GetGameCount())},
      {"activity_days", std::to_string(counters.GetActivityDays())},
      {"days_since_install", std::to_string(counters.GetDaysSinceInstall())},
      {"last_active_since", std::to_string(counters.GetDaysSinceLastSession())},
      {"user_id", AnalyticsUserIdHelper::GetUserId()},
      {"device_model", model},
      {"device_manufacturer", model.substr(0, model.find(' '))},
      {"mt_version", CorePackage().Version()},
  };
  if (const std::string language = LanguageOf(engine::Device::Language()); !language.empty()) {
    parameters["locale"] = language;
  }
  if (!StartState::Get().vendors.attribution) patienceMs = 0;  // nobody will answer
  const base::SharedCompletion<std::string> id;
  MorvikTevla::GetAdjustId([id](std::string known) { id.TrySucceed(std::move(known)); });
  co_await base::EndsWithin(id.Task(), patienceMs);
  id.TrySucceed("00000000-0000-0000-0000-000000000000");
  parameters["adjust_ad_Id"] = id.Task().Result();
  co_return parameters;
}

}  // namespace sdk
