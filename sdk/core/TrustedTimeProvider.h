#pragma once
#include <cstdint>
#include <string>

#include "base/SharedTask.h"

namespace sdk {

// Asks servers for the time, in Unix seconds. A failed task explains why in its error. Main thread only.
class ITrustedTimeProvider {
 public:
  virtual ~ITrustedTimeProvider() = default;
  virtual base::SharedTask<std::int64_t> GetTimeFromUrl(std::string url) = 0;  // reads the "date" header of any page
  virtual base::SharedTask<std::int64_t> GetMorvikTime(std::string url) = 0;   // reads {"epoch_seconds": 1}
};

class OstraTrustedTimeProvider : public ITrustedTimeProvider {
 public:
  base::SharedTask<std::int64_t> GetTimeFromUrl(std::string url) override;
  base::SharedTask<std::int64_t> GetMorvikTime(std::string url) override;
};

}  // namespace sdk
