#include "base/Log.h"
#include "sdk/analytics/AdjustWrapper.h"
#include "sdk/analytics/GameAnalyticsWrapper.h"

namespace sdk {
void AdjustWrapper::TrackEvent(const std::string&, const Properties&) { base::NotBuilt("attribution events"); }
void GameAnalyticsWrapper::TrackDesignEvent(const std::string&, const Properties&) { base::NotBuilt("design events"); }
}  // namespace sdk
