#include "sdk/facade/MtParamsBridge.h"

#include <cctype>

#include "engine/platform/Device.h"
#include "sdk/analytics/AnalyticsSessionManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace sdk {

// "pt-BR" gives "PT".
static std::string LanguageOf(const std::string& locale) {
  std::string language;
  for (const char c : locale.substr(0, locale.find_first_of("-_", 1))) {
    language += static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
  }
  return language == "IV" ? "" : language;
}

base::SharedTask<std::map<std::string, std::string>> MtParamsBridge::GetMtParamsAsync(std::int64_t patienceMs) {
  std::map<std::string, std::string> parameters = {
      {"session_id", AnalyticsSessionManager::Instance().SessionInfo().id}};
  if (const std::string language = LanguageOf(engine::Device::Language()); !language.empty()) {
    parameters["locale"] = language;
  }
  const base::SharedCompletion<std::string> id;
  MorvikTevla::GetAdjustId([id](std::string known) { id.TrySucceed(std::move(known)); });
  const base::CancellationSource stop;
  co_await base::FirstOf({id.Task(), base::Delay(patienceMs, stop.Token())});
  stop.Cancel();
  id.TrySucceed("00000000-0000-0000-0000-000000000000");
  parameters["adjust_ad_Id"] = id.Task().Result();
  co_return parameters;
}

}  // namespace sdk
