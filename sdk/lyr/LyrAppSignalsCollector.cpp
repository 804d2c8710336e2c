/*
 * Gathers facts in three ways: the constructor takes a snapshot, the Collect methods add up or
 * replace what the game reports, and the remaining getters ask the provider afresh at each call.
 * Questions to the provider go through Ask, so a missing provider gives empty values.
 */
#include "sdk/lyr/LyrAppSignalsCollector.h"

#include <algorithm>

#include "sdk/core/PlatformUtils.h"
#include "sdk/lyr/LyrSignalsStorage.h"
#include "sdk/lyr/LyrSignalsUtils.h"

namespace sdk {
using Provider = ILyrAppContextProvider;

LyrAppSignalsCollector::LyrAppSignalsCollector(std::shared_ptr<ILyrAppContextProvider> provider)
    : provider_(std::move(provider)), attributionData_(LyrSignalsStorage::GetAttributionData()) {
  // Baseline for GameCount, which subtracts it to get the games of this session.
  initialGameCount_ = Ask(&Provider::GetGameCount);
  if (const auto date = Ask(&Provider::GetFirstAppLaunchDate)) {
    firstAppLaunchDate_ = LyrSignalsUtils::ToIsoFormat(*date);
  }
  sessionStartDate_ = LyrSignalsUtils::ToIsoFormat(startTime_);
  // Reading and replacing happen together, so a second collector in the same run would get this
  // session's date as the previous one.
  previousSessionStartDate_ = LyrSignalsStorage::GetAndUpdateSessionDate("session_start_date_key", sessionStartDate_);
  appOpenCountSinceInstall_ = Ask(&Provider::GetAppLaunchCount);
  ostraVersion_ = PlatformUtils::Version();  // the engine is built with the game
  hostVersion_ = Ask(&Provider::GetHostVersion);
  appStoreId_ = Ask(&Provider::GetAppleStoreId);
}

void LyrAppSignalsCollector::CollectGamePlaySignals(const LyrGameOutcome& game) {
  gameWonCount_ += game.Won;
  playTime_ += game.DurationSeconds;
}
void LyrAppSignalsCollector::CollectAttributionSignals(const LyrAttributionData& attribution) {
  attributionData_ = attribution;
  LyrSignalsStorage::SaveAttributionData(attribution);
}

// The wall clock can be set back during play; the lower limit keeps the result at 0 then.
// Fractions are cut: 12.9 gives 12.
int LyrAppSignalsCollector::TimeSinceStartup() const {
  return static_cast<int>(std::max(base::Date::UtcNow().SecondsSince(startTime_), 0.0));
}
std::string LyrAppSignalsCollector::SessionId() const { return Ask(&Provider::GetSessionId); }
std::string LyrAppSignalsCollector::UserId() const { return Ask(&Provider::GetUserId); }
std::optional<int> LyrAppSignalsCollector::SessionCount() const { return Ask(&Provider::GetSessionCountSinceInstall); }
std::string LyrAppSignalsCollector::AttributionUserId() const { return Ask(&Provider::GetAttributionUserId); }
std::optional<LyrGameCount> LyrAppSignalsCollector::GameCount() const {
  const auto now = Ask(&Provider::GetGameCount);
  // Without both counts the difference means nothing. With 40 at creation and 43 now, the result
  // is 43 in total and 3 in this session.
  if (!now || !initialGameCount_) return std::nullopt;
  return LyrGameCount{.TotalSinceInstall = *now, .SessionCount = *now - *initialGameCount_};
}

}  // namespace sdk
