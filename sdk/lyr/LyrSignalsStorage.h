#pragma once
#include "sdk/lyr/LyrSignalsRecords.h"

namespace sdk {

// What LyrPublisherSignals remembers about earlier sessions, in the preferences. Missing or damaged data read as empty
// or 0. Main thread only.
struct LyrSignalsStorage {
  static std::vector<LyrAdData> GetAdsSession(const std::string& key);  // the oldest advert comes first
  static std::vector<Properties> GetAdsSessionAsDictionary(const std::string& key);
  static void SaveAdsSession(const std::string& key, const std::vector<LyrAdData>& ads);
  static LyrAdsAmount GetAdsRevenue(const std::string& key);
  static void SaveAdsRevenue(const std::string& key, const LyrAdsAmount& revenue);
  static int GetAdsCount(const std::string& key);
  static void SaveAdsCount(const std::string& key, int count);

  static LyrAttributionData GetAttributionData();
  static void SaveAttributionData(const LyrAttributionData& attribution);
  // Returns the previous date.
  static std::string GetAndUpdateSessionDate(const std::string& key, const std::string& date);
};

}  // namespace sdk
