#pragma once
#include <cstdint>
#include <string>

#include "base/SharedEvent.h"
#include "base/Time.h"

namespace sdk {

// A clock that the player cannot change. Only `Timestamp` is trusted: `UtcNow` and `LocalNow` follow the device's
// clock. Formats are those of strftime, such as "%H:%M:%S". Main thread only; `Timestamp`, `Trusted`, `TrustedUtcNow`
// and `TimeZoneId` are thread-safe.
class ITrustedTimeService {
 public:
  virtual ~ITrustedTimeService() = default;

  virtual std::int64_t Timestamp() const = 0;  // Unix seconds
  virtual bool Trusted() const = 0;            // true if the time comes from a server and is not in doubt
  virtual base::Date UtcNow() const = 0;       // includes `Offset` while `DebugOverrideDateTime` is on
  virtual std::string TimeZoneId() const = 0;  // "Europe/Paris"; may be empty
  virtual void SetGameTimeEndpoint(const std::string& url) = 0;  // `url`: an https address; empty: no such server

  base::Date TrustedUtcNow() const { return base::Date::FromUnixSeconds(Timestamp()); }
  base::Date LocalNow() const { return UTCToLocal(UtcNow()); }
  std::int64_t TimestampFromNow(double seconds) const { return Timestamp() + static_cast<std::int64_t>(seconds); }
  bool IsExpired(std::int64_t timestamp) const { return timestamp < Timestamp(); }
  std::string ToString(std::int64_t timestamp, const std::string& format) const;  // in UTC
  std::string GetRemainingTimeFormatted(std::int64_t futureTime, const std::string& format = "%H:%M:%S") const;

  // A date that is already in the wanted time zone is returned unchanged. Returns an empty date before 2000 and after
  // 2200.
  static base::Date UTCToLocal(base::Date date);
  static base::Date LocalToUTC(base::Date date);

  // For testers. There are two ways to change the time:
  // - `Offset`, in seconds, changes only `UtcNow` and `LocalNow`, while `DebugOverrideDateTime` is on. It survives a
  //   restart.
  // - DEBUG_addTime changes `Timestamp` until a server tells the time again.
  virtual bool DebugUsed() const { return false; }  // whether the trusted clock was moved
  virtual double Offset() const { return 0; }
  virtual void IncreaseOffset(double /*seconds*/) {}
  virtual void ResetOffset() {}
  virtual bool DebugOverrideDateTime() const { return false; }
  virtual void SetDebugOverrideDateTime(bool /*on*/) {}
  virtual void DEBUG_addTime(double /*seconds*/) {}
  void DEBUG_addHours(int hours) { DEBUG_addTime(3600.0 * hours); }
  virtual void DEBUG_resetTime() {}  // sets `Timestamp` to the device's clock until a server answers

  base::SharedEvent<void(std::int64_t)> OnServerTimeSynced{"OnServerTimeSynced"};
};

}  // namespace sdk
