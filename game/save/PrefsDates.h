#pragma once
#include <cstdint>
#include <optional>
#include <string>

namespace game {

// Moments that preferences hold as text, in Unix seconds. Reading gives none when there is no such preference or when
// it holds no moment.
class PrefsDates {
 public:
  static bool IsMoment(std::int64_t seconds);  // from 1970 to the year 9999

  // "03/07/2024 18:05:09", in the device's time zone.
  static std::optional<std::int64_t> ReadTimer(const std::string& key);
  static void WriteTimer(const std::string& key, std::int64_t seconds);
  // As PrefsIO::Pull. A known moment stays while the text fits it: an hour comes twice when summer time ends.
  static bool PullTimer(const std::string& key, std::int64_t& seconds);

  // Ticks of 100 ns from the year 1 as one number, whose two highest bits tell the time zone: the highest is set for a
  // moment that was shown in local time, the next for UTC; without both it is a time on the device's clock.
  static std::optional<std::int64_t> ReadBinary(const std::string& key);
  static void WriteBinary(const std::string& key, std::int64_t seconds);
};

}  // namespace game
