#pragma once
#include <cstdint>
#include <string>

#include "base/SharedTask.h"

namespace sdk {

// Asks servers for the time, in Unix seconds. A task that fails says why in its error. Main thread only.
class ITrustedTimeProvider {
 public:
  virtual ~ITrustedTimeProvider() = default;
  virtual base::SharedTask<std::int64_t> GetTimeFromUrl(std::string url) = 0;  // by the "date" header of any page
  virtual base::SharedTask<std::int64_t> GetMorvikTime(std::string url) = 0;   // by {"epoch_seconds": 1}
};

class OstraTrustedTimeProvider : public ITrustedTimeProvider {
 public:
  base::SharedTask<std::int64_t> GetTimeFromUrl(std::string url) override;
  base::SharedTask<std::int64_t> GetMorvikTime(std::string url) override;
};

}  // namespace sdk
