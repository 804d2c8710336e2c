#pragma once
#include <memory>

#include "sdk/lyr/LyrAppContextProvider.h"
#include "sdk/lyr/LyrSignalsRecords.h"

namespace sdk {

struct LyrGameCount {
  int TotalSinceInstall = 0, SessionCount = 0;
};

// Records facts about the app, the player's session and games. After a restart, the attribution is still known, and the
// former SessionStartDate is PreviousSessionStartDate. Without a provider, its values are empty.
class LyrAppSignalsCollector {
 public:
  explicit LyrAppSignalsCollector(std::shared_ptr<ILyrAppContextProvider> provider);

  void CollectGamePlaySignals(const LyrGameOutcome& game);
  void CollectAttributionSignals(const LyrAttributionData& attribution);
  void CollectPerfMetricsSignals(const LyrPerfMetrics& metrics) { perfMetrics_ = metrics; }

  // Values from when the collector was created.
  const std::string& OstraVersion() const { return ostraVersion_; }
  const std::string& HostVersion() const { return hostVersion_; }
  const std::string& FirstAppLaunchDate() const { return firstAppLaunchDate_; }
  const std::string& SessionStartDate() const { return sessionStartDate_; }
  const std::string& PreviousSessionStartDate() const { return previousSessionStartDate_; }
  std::optional<int> AppOpenCountSinceInstall() const { return appOpenCountSinceInstall_; }
  const std::string& AppStoreId() const { return appStoreId_; }

  // Current values.
  int PlayTime() const { return playTime_; }  // seconds of finished games in this session
  int GameWonCount() const { return gameWonCount_; }
  int TimeSinceStartup() const;  // seconds
  std::string SessionId() const;
  std::string UserId() const;  // changes when an account is deleted
  std::optional<int> SessionCount() const;
  std::string AttributionUserId() const;
  std::optional<LyrGameCount> GameCount() const;
  Properties PerfMetrics() const { return perfMetrics_.ToDictionary(); }
  Properties AttributionData() const { return attributionData_.ToDictionary(); }

 private:
  template <class Answer>
  Answer Ask(Answer (ILyrAppContextProvider::*question)()) const {
    return provider_ ? ((*provider_).*question)() : Answer();
  }

  const base::Date startTime_ = base::Date::UtcNow();
  const std::shared_ptr<ILyrAppContextProvider> provider_;
  LyrPerfMetrics perfMetrics_;
  LyrAttributionData attributionData_;
  std::optional<int> initialGameCount_, appOpenCountSinceInstall_;
  std::string ostraVersion_, hostVersion_, firstAppLaunchDate_, appStoreId_;
  std::string sessionStartDate_, previousSessionStartDate_;
  int playTime_ = 0, gameWonCount_ = 0;
};

}  // namespace sdk
