#pragma once
#include "base/Time.h"
#include "sdk/lyr/LyrSignalsRecords.h"

namespace sdk {

struct LyrSignalsConstants {
  static constexpr std::size_t SESSION_CAPACITY = 20;  // adverts in each list
};

// Converts values for the JSON that LyrPublisherSignals sends to the advert network.
struct LyrSignalsUtils {
  // If `value` is missing or an empty text, adds `otherwise`, or nothing if that is empty, too.
  static void AddIfNotNull(Properties& values, const char* key, const Value& value, const std::string& otherwise = "");

  static std::vector<Properties> ToDictionaryList(const std::vector<LyrAdData>& ads);
  static std::string ToIsoFormat(base::Date date);  // "2024-05-06T13:45:30.123Z"
  static int ToInt(bool truth) { return truth ? 1 : 0; }
  static std::optional<int> ToInt(std::optional<bool> truth) {
    return truth ? std::optional(ToInt(*truth)) : std::nullopt;
  }
};

}  // namespace sdk
