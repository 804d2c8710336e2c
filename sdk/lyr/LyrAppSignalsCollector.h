#pragma once
#include <string>

#include "base/Record.h"
#include "base/Time.h"
#include "sdk/analytics/Properties.h"
#include "sdk/facade/Vendors.h"

namespace sdk {

struct LyrGameOutcome {
  int durationSeconds = 0;
  bool won = false;
};

struct LyrPerfMetrics {
  int badFrames = 0, terribleFrames = 0;
};

// Keeps account of the player's sessions and games. The start of the session and where the player came from stay
// between starts.
class LyrAppSignalsCollector {
 public:
  LyrAppSignalsCollector();
  void Collect(const LyrGameOutcome& game);
  void Collect(const LyrPerfMetrics& metrics) { metrics_ = metrics; }
  void Collect(const Attribution& attribution);

  void AddSignals(Properties& signals) const;

 private:
  base::Date start_ = base::Date::UtcNow();
  std::string previousStart_;
  int gamesAtStart_, playTime_ = 0, wins_ = 0;
  LyrPerfMetrics metrics_;
  Attribution attribution_;
};

}  // namespace sdk
