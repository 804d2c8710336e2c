/*
 * Reads level counts from the analytics storage and words time spans. A span shows its two largest
 * units and drops the rest without rounding.
 */
#include "game/meta/worldmap/ServiceLocator.h"

#include <algorithm>
#include <cstdint>

#include "base/Text.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"

namespace game {

int ServiceLocator::GetGameCount(bool alsoLost) {
  const sdk::AnalyticsStorageHelper& levels = sdk::AnalyticsStorageHelper::Instance();
  return alsoLost ? levels.GetGameCount() : levels.GetSuccessfulGameCount();
}

std::string ServiceLocator::TimeSpanToString(double seconds) {
  // Negative spans count as 0.
  const auto all = static_cast<std::int64_t>(std::max(seconds, 0.0));
  const std::int64_t minutes = all / 60, hours = minutes / 60;
  // 90061 seconds are 1501 minutes or 25 hours: "1d 1h".
  if (hours >= 24) return base::Format("{}d {}h", hours / 24, hours % 24);
  if (hours > 0) return base::Format("{}h {}m", hours, minutes % 60);
  return base::Format("{}m {}s", minutes, all % 60);
}

}  // namespace game
