#pragma once
#include <optional>
#include <string>

#include "base/Time.h"

namespace sdk {

// Counters since the installation, kept in the preferences. Main thread only.
class AnalyticsStorageHelper {
 public:
  static AnalyticsStorageHelper& Instance();

  int GetGameCount() const;
  void IncrementGameCount();
  int GetSuccessfulGameCount() const;
  void IncrementSuccessfulGameCount();
  bool HasWinRate() const { return GetGameCount() > 0; }
  double GetWinRate() const;

  int GetAppLaunchCount() const;  // 1 during the first launch
  void IncrementAppLaunchCount();
  bool IsFirstAppLaunch() const { return GetAppLaunchCount() == 1; }
  std::optional<base::Date> GetFirstAppLaunchDate() const;  // in UTC
  void SaveFirstAppLaunchDate();

  // Days begin at midnight in the device's time zone.
  std::optional<base::Date> GetLastActiveDate() const;  // in UTC
  // Call once when a session begins: each call also sets GetDaysAway. The first call of a day counts a day of activity.
  void SaveLastActiveDate();
  int GetActivityDays() const;
  int GetDaysSinceInstall() const;
  int GetDaysSinceLastSession() const;           // since GetLastActiveDate; 0 after SaveLastActiveDate
  int GetDaysAway() const { return daysAway_; }  // between the previous session and this one

  std::string GetCurrentLevel() const;
  bool HasCurrentLevel() const;
  void UpdateCurrentLevel(const std::string& level);
  float GetGameHighestScore() const;
  bool HasGameHighestScore() const;
  void UpdateGameHighestScore(float score);  // keeps the higher one

  std::string GetGameRoundId() const;
  void CreateRoundId();
  void RestoreGameRoundId(const std::string& id);
  int GetRewardedWatchedPerGame() const;
  void IncreaseRewardedWatchedPerGame();
  void ResetRewardedWatchedPerGame();

  // ---- for callers outside this game ----
  void DecreaseGameCount();

 private:
  int daysAway_ = 0;
};

}  // namespace sdk
