#include "sdk/analytics/AnalyticsStorageHelper.h"

#include <algorithm>

#include "engine/platform/Preferences.h"
#include "sdk/core/Uuid.h"

namespace sdk {
using base::Date;
using engine::Preferences;

static const std::string gameCount = "MorvikTevla_GameCount", successfulGameCount = "MorvikTevla_SuccessfulGameCount",
                         currentLevel = "MorvikTevla_Level", appLaunchCount = "MorvikTevla_AppLaunchCount",
                         highScore = "MorvikTevla_HighScore", firstAppLaunchDate = "MorvikTevla_FirstAppLaunchDate",
                         lastActiveDate = "MorvikTevla_LastActiveDate", activityDays = "Activity_Days",
                         gameRoundId = "GameRoundId", rewardedWatched = "RvUsed";

static void Add(const std::string& key, int amount) { Preferences::Set(key, Preferences::GetInt(key) + amount); }

static std::optional<Date> DateOf(const std::string& key) {
  const int seconds = Preferences::GetInt(key);
  return seconds < 1 ? std::nullopt : std::optional(Date::FromUnixSeconds(seconds));
}

// Returns the whole calendar days from `utc` to today. 0 if it is empty or lies in the future, because the clock was
// ahead.
static int DaysSince(std::optional<Date> utc) {
  if (!utc) return 0;
  return std::max(static_cast<int>(Date::Now().Midnight().SecondsSince(utc->ToLocal().Midnight()) / 86400), 0);
}

AnalyticsStorageHelper& AnalyticsStorageHelper::Instance() {
  static AnalyticsStorageHelper instance;
  return instance;
}

int AnalyticsStorageHelper::GetGameCount() const { return Preferences::GetInt(gameCount); }
void AnalyticsStorageHelper::IncrementGameCount() { Add(gameCount, 1); }
void AnalyticsStorageHelper::DecreaseGameCount() { Add(gameCount, -1); }
int AnalyticsStorageHelper::GetSuccessfulGameCount() const { return Preferences::GetInt(successfulGameCount); }
void AnalyticsStorageHelper::IncrementSuccessfulGameCount() { Add(successfulGameCount, 1); }
double AnalyticsStorageHelper::GetWinRate() const {
  return HasWinRate() ? static_cast<double>(GetSuccessfulGameCount()) / GetGameCount() : 0;
}

int AnalyticsStorageHelper::GetAppLaunchCount() const { return Preferences::GetInt(appLaunchCount, 1); }
void AnalyticsStorageHelper::IncrementAppLaunchCount() { Add(appLaunchCount, 1); }
std::optional<Date> AnalyticsStorageHelper::GetFirstAppLaunchDate() const { return DateOf(firstAppLaunchDate); }
void AnalyticsStorageHelper::SaveFirstAppLaunchDate() {
  Preferences::Set(firstAppLaunchDate, static_cast<int>(Date::UtcNow().UnixSeconds()));
}

std::optional<Date> AnalyticsStorageHelper::GetLastActiveDate() const { return DateOf(lastActiveDate); }
void AnalyticsStorageHelper::SaveLastActiveDate() {
  if (!Date::IsKnown()) return;  // an unknown date would look like an absence of fifty years

  daysAway_ = GetDaysSinceLastSession();
  if (!GetLastActiveDate() || daysAway_ > 0) Add(activityDays, 1);
  Preferences::Set(lastActiveDate, static_cast<int>(Date::UtcNow().UnixSeconds()));
}
int AnalyticsStorageHelper::GetActivityDays() const { return Preferences::GetInt(activityDays); }
int AnalyticsStorageHelper::GetDaysSinceInstall() const { return DaysSince(GetFirstAppLaunchDate()); }
int AnalyticsStorageHelper::GetDaysSinceLastSession() const { return DaysSince(GetLastActiveDate()); }

std::string AnalyticsStorageHelper::GetCurrentLevel() const { return Preferences::GetText(currentLevel); }
bool AnalyticsStorageHelper::HasCurrentLevel() const { return Preferences::Has(currentLevel); }
void AnalyticsStorageHelper::UpdateCurrentLevel(const std::string& level) { Preferences::Set(currentLevel, level); }
float AnalyticsStorageHelper::GetGameHighestScore() const { return Preferences::GetFloat(highScore); }
bool AnalyticsStorageHelper::HasGameHighestScore() const { return Preferences::Has(highScore); }
void AnalyticsStorageHelper::UpdateGameHighestScore(float score) {
  if (score > GetGameHighestScore()) Preferences::Set(highScore, score);
}

std::string AnalyticsStorageHelper::GetGameRoundId() const { return Preferences::GetText(gameRoundId); }
void AnalyticsStorageHelper::CreateRoundId() { RestoreGameRoundId(NewUuid()); }
void AnalyticsStorageHelper::RestoreGameRoundId(const std::string& id) { Preferences::Set(gameRoundId, id); }
int AnalyticsStorageHelper::GetRewardedWatchedPerGame() const { return Preferences::GetInt(rewardedWatched); }
void AnalyticsStorageHelper::IncreaseRewardedWatchedPerGame() { Add(rewardedWatched, 1); }
void AnalyticsStorageHelper::ResetRewardedWatchedPerGame() { Preferences::Set(rewardedWatched, 0); }

}  // namespace sdk
