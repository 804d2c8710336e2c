#include "game/world/ServiceLocator.h"

#include <algorithm>
#include <cstdint>

#include "game/parts/texts/LocalizationManager.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"

namespace game {

int ServiceLocator::GetGameCount(bool alsoLost) {
  const sdk::AnalyticsStorageHelper& levels = sdk::AnalyticsStorageHelper::Instance();
  return alsoLost ? levels.GetGameCount() : levels.GetSuccessfulGameCount();
}

std::string ServiceLocator::TimeSpanToString(double seconds) {
  const auto all = static_cast<std::int64_t>(std::max(seconds, 0.0));
  const std::int64_t minutes = all / 60, hours = minutes / 60;
  const auto say = [](const char* key, std::int64_t large, std::int64_t small) {
    return LocalizationManager::GetString(key, std::to_string(large), std::to_string(small));
  };
  if (hours >= 24) return say("TIME_DAYS", hours / 24, hours % 24);
  if (hours > 0) return say("TIME_HOURS", hours, minutes % 60);
  return say("TIME_MINUTES", minutes, all % 60);
}

}  // namespace game
