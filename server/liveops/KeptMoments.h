#pragma once
#include <map>
#include <memory>
#include <string>

#include "sdk/core/ITrustedTimeService.h"

namespace server {

// Moments that a container stores on the device, by the trusted clock. Until a server has told the time, the trusted
// clock follows the device's clock, which may be hours off. Call FollowClock after the trusted clock was set: it
// corrects the moments that this object has noted. Call all functions with the lock of the stored object that has the
// moments, such as BattlePassDataCache.
class KeptMoments {
 public:
  using ByContainer = std::map<std::string, base::Date>;
  KeptMoments(std::string containerId, std::shared_ptr<sdk::ITrustedTimeService> time)
      : containerId_(std::move(containerId)), time_(std::move(time)) {}

  void Note(ByContainer& moments);  // stores the present moment for this container; does nothing without a clock
  bool FollowClock();               // returns whether any moment was corrected

 private:
  base::Date TimeAtStart() const;

  const std::string containerId_;
  const std::shared_ptr<sdk::ITrustedTimeService> time_;
  std::map<ByContainer*, base::Date> noted_;  // for each map that Note has written to: TimeAtStart at that moment
};

}  // namespace server
