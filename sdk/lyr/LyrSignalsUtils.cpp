/*
 * Prepares values for the signals: it drops unknown ones, turns adverts into dictionaries in their
 * given order and leaves the format of dates to KelEvent.
 */
#include "sdk/lyr/LyrSignalsUtils.h"

#include "sdk/analytics/KelEvent.h"

namespace sdk {

void LyrSignalsUtils::AddIfNotNull(Properties& values, const char* key, const Value& value,
                                   const std::string& otherwise) {
  const bool isKnown = !value.IsNone() && value != Value("");
  // If there is nothing to add, an entry already stored under the key stays unchanged.
  if (isKnown || !otherwise.empty()) values[key] = isKnown ? value : Value(otherwise);
}

std::vector<Properties> LyrSignalsUtils::ToDictionaryList(const std::vector<LyrAdData>& ads) {
  std::vector<Properties> list;
  for (const LyrAdData& ad : ads) list.push_back(ad.ToDictionary());
  return list;
}
std::string LyrSignalsUtils::ToIsoFormat(base::Date date) { return KelEvent::ToIsoFormat(date); }

}  // namespace sdk
