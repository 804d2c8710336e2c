#pragma once
#include <map>
#include <memory>
#include <string>

#include "sdk/core/ITrustedTimeService.h"

namespace server {

// The moments that a container keeps on the device, by the trusted clock. Until a server has told the time, that clock
// follows the device's, which may be hours off; when it is set right, what was noted since the program began moves with
// it. Called with the lock of the cache held.
class KeptMoments {
 public:
  using ByContainer = std::map<std::string, base::Date>;
  KeptMoments(std::string containerId, std::shared_ptr<sdk::ITrustedTimeService> time)
      : containerId_(std::move(containerId)), time_(std::move(time)) {}

  void Note(ByContainer& moments);  // the present, as the container's; nothing without a clock
  bool FollowClock();               // whether any has moved

 private:
  base::Date TimeAtStart() const;

  const std::string containerId_;
  const std::shared_ptr<sdk::ITrustedTimeService> time_;
  std::map<ByContainer*, base::Date> noted_;  // where, with the TimeAtStart of that moment
};

}  // namespace server
