#include "sdk/lyr/LyrAppSignalsCollector.h"

#include <algorithm>

#include "engine/platform/Preferences.h"
#include "sdk/analytics/AnalyticsSessionManager.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/analytics/AnalyticsUserIdHelper.h"
#include "sdk/analytics/KelEvent.h"
#include "sdk/core/CorePackage.h"
#include "sdk/core/PlatformUtils.h"
#include "sdk/facade/StartState.h"

namespace sdk {
using engine::Preferences;

static const std::string startKey = "session_start_date_key", attributionKey = "attribution_data_key";

LyrAppSignalsCollector::LyrAppSignalsCollector()
    : previousStart_(Preferences::GetText(startKey)), gamesAtStart_(AnalyticsStorageHelper::Instance().GetGameCount()) {
  Preferences::Set(startKey, KelEvent::ToIsoFormat(start_));
  if (const std::string json = Preferences::GetText(attributionKey); !json.empty()) base::FromJson(json, attribution_);
}

void LyrAppSignalsCollector::Collect(const LyrGameOutcome& game) {
  wins_ += game.won;
  playTime_ += game.durationSeconds;
}

void LyrAppSignalsCollector::Collect(const Attribution& attribution) {
  attribution_ = attribution;
  Preferences::Set(attributionKey, base::ToJson(attribution));
}

void LyrAppSignalsCollector::AddSignals(Properties& signals) const {
  const AnalyticsStorageHelper& storage = AnalyticsStorageHelper::Instance();
  const KelSessionInfo& session = AnalyticsSessionManager::Instance().SessionInfo();
  const auto installed = storage.GetFirstAppLaunchDate();
  const double seconds = base::Date::UtcNow().SecondsSince(start_);
  const auto& attribution = StartState::Get().vendors.attribution;

  signals["ostra_version"] = PlatformUtils::Version();  // the engine is built with the game
  signals["mtevla_version"] = CorePackage().Version();
  signals["session_id"] = TextOrNone(session.id);
  signals["install_date"] = installed ? Value(KelEvent::ToIsoFormat(*installed)) : Value();
  signals["session_start_date"] = KelEvent::ToIsoFormat(start_);
  signals["prev_session_start_date"] = TextOrNone(previousStart_);
  signals["app_open_count_since_install"] = storage.GetAppLaunchCount();
  signals["session_count_since_install"] = session.count;
  signals["kel_user_id"] = TextOrNone(AnalyticsUserIdHelper::GetUserId());
  signals["mmp_id"] = attribution ? TextOrNone(attribution->Current().userId) : Value();
  signals["game_count_since_install"] = storage.GetGameCount();
  signals["game_count"] = storage.GetGameCount() - gamesAtStart_;
  signals["perf_metrics"] =
      Properties{{"bad_frames", metrics_.badFrames}, {"terrible_frames", metrics_.terribleFrames}};
  signals["game_count_success"] = wins_;
  signals["play_time"] = playTime_;
  signals["total_time"] = static_cast<int>(std::max(seconds, 0.0));
  signals["attribution"] = Properties{{"network", TextOrNone(attribution_.network)},
                                      {"campaign", TextOrNone(attribution_.campaign)},
                                      {"cost_type", TextOrNone(attribution_.costType)},
                                      {"cost_amount", attribution_.costAmount < 0 ? Value() : attribution_.costAmount},
                                      {"cost_currency", TextOrNone(attribution_.costCurrency)}};
}

}  // namespace sdk
