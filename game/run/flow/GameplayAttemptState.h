#pragma once
#include <optional>

#include "base/Turn.h"
#include "sdk/analytics/Properties.h"

namespace game {

// One attempt at a level. Delayed work remembers the attempt's generation, and does nothing if another attempt is
// current.
struct GameplayAttemptState {
  int Generation = 0;
  int LevelNumber = 0;     // the first level is 1
  int AnalyticsLevel = 0;  // the same number, or -1 in endless mode
  bool Started = false;
  bool Completed = false;
  bool Suspended = false;
  std::optional<sdk::Properties> StartProperties;
  base::Turn turn;  // changes with the generation; cancels callbacks of earlier attempts

  void Prepare();
  void Suspend();
  bool IsCurrent(int generation) const { return !Suspended && generation == Generation; }
  bool TryStart(int generation, int levelNumber, int analyticsLevel);
  bool TryComplete();
  void CaptureStartProperties(const sdk::Properties& properties);
};

}  // namespace game
