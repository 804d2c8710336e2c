#pragma once
#include <cstdint>
#include <string>

#include "base/SharedEvent.h"
#include "base/Time.h"

namespace sdk {

// A clock that the player cannot move. Only `Timestamp` is trusted: `UtcNow` and `LocalNow` follow the device's clock.
// Main thread only; `Timestamp`, `TrustedUtcNow` and `TimeZoneId` from any thread.
class ITrustedTimeService {
 public:
  virtual ~ITrustedTimeService() = default;

  virtual std::int64_t Timestamp() const = 0;  // Unix seconds
  virtual bool Trusted() const = 0;            // it comes from a server and not from the device
  virtual base::Date UtcNow() const = 0;
  virtual base::Date LocalNow() const = 0;
  virtual std::string TimeZoneId() const = 0;                        // "Europe/Paris"; may be empty
  virtual void SetGameTimeEndpoint(const std::string& address) = 0;  // https; empty for none
  virtual void AddDebugTime(std::int64_t seconds) = 0;               // moves the trusted clock

  base::Date TrustedUtcNow() const { return base::Date::FromUnixSeconds(Timestamp()); }
  bool IsExpired(std::int64_t timestamp) const { return timestamp < Timestamp(); }
  std::string GetRemainingTimeFormatted(std::int64_t timestamp) const;  // "02:03:04"

  base::SharedEvent<void(std::int64_t)> OnServerTimeSynced{"OnServerTimeSynced"};
};

}  // namespace sdk
