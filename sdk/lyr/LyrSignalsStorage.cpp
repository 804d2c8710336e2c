/*
 * Keeps data of earlier sessions in the preferences: records as JSON texts, counts and dates
 * directly. Callers choose the keys, except for the attribution. A save replaces the whole stored
 * value, so adding an advert means reading the list, changing it and saving it again.
 */
#include "sdk/lyr/LyrSignalsStorage.h"

#include "engine/platform/Preferences.h"
#include "sdk/lyr/LyrSignalsUtils.h"

namespace sdk {
using engine::Preferences;

// Stored on players' devices; with another name the attribution saved by earlier starts would no
// longer be found.
static const std::string attributionKey = "attribution_data_key";

template <class T>
static T Stored(const std::string& key) {
  // Returned as it is if nothing is stored, so T must start out empty or 0 by itself, as the three
  // types used here do. A plain int would be uninitialised.
  T value;
  if (const std::string json = Preferences::GetText(key); !json.empty()) base::FromJsonValue(json, value);
  return value;
}

std::vector<LyrAdData> LyrSignalsStorage::GetAdsSession(const std::string& key) {
  return Stored<std::vector<LyrAdData>>(key);
}
std::vector<Properties> LyrSignalsStorage::GetAdsSessionAsDictionary(const std::string& key) {
  return LyrSignalsUtils::ToDictionaryList(GetAdsSession(key));
}
void LyrSignalsStorage::SaveAdsSession(const std::string& key, const std::vector<LyrAdData>& ads) {
  Preferences::Set(key, base::JsonOf(ads));
}
LyrAdsAmount LyrSignalsStorage::GetAdsRevenue(const std::string& key) { return Stored<LyrAdsAmount>(key); }
void LyrSignalsStorage::SaveAdsRevenue(const std::string& key, const LyrAdsAmount& revenue) {
  Preferences::Set(key, base::ToJson(revenue));
}
int LyrSignalsStorage::GetAdsCount(const std::string& key) { return Preferences::GetInt(key); }
void LyrSignalsStorage::SaveAdsCount(const std::string& key, int count) { Preferences::Set(key, count); }

LyrAttributionData LyrSignalsStorage::GetAttributionData() { return Stored<LyrAttributionData>(attributionKey); }
void LyrSignalsStorage::SaveAttributionData(const LyrAttributionData& attribution) {
  Preferences::Set(attributionKey, base::ToJson(attribution));
}
std::string LyrSignalsStorage::GetAndUpdateSessionDate(const std::string& key, const std::string& date) {
  // Read before the new date overwrites it. Call this once per session and key: a second call
  // would return the date just stored.
  std::string previous = Preferences::GetText(key);
  Preferences::Set(key, date);
  return previous;
}

}  // namespace sdk
