#pragma once
#include <cstdint>
#include <optional>
#include <string>

namespace game {

// Stores moments in preferences, as text. The functions take and return Unix seconds. The Read functions return nothing
// if the preference is missing or holds no moment.
class PrefsDates {
 public:
  static bool IsMoment(std::int64_t seconds);  // from 1970 to the year 9999

  // Format: "03/27/2024 18:05:09", in the device's time zone.
  static std::optional<std::int64_t> ReadTimer(const std::string& key);
  static void WriteTimer(const std::string& key, std::int64_t seconds);
  // Reads the preference into `seconds`, and returns true if that has changed `seconds`. Changes nothing if the stored
  // text is the text of `seconds`: when summer time ends, one hour comes twice, and one text stands for two moments.
  static bool PullTimer(const std::string& key, std::int64_t& seconds);

  // Format: ticks of 100 ns since the year 1, as one number. If one of its two highest bits is set, the time is UTC;
  // WriteBinary sets the highest one. If neither is set, the time is in the device's time zone.
  static std::optional<std::int64_t> ReadBinary(const std::string& key);
  static void WriteBinary(const std::string& key, std::int64_t seconds);
};

}  // namespace game
