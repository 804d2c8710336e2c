#pragma once
#include "sdk/lyr/LyrSignalsRecords.h"

namespace sdk {

// What the publisher signals keep between starts, in the preferences. What is missing or damaged reads as empty or 0.
// Main thread only.
struct LyrSignalsStorage {
  static std::vector<LyrAdData> GetAdsSession(const std::string& key);  // the oldest one first
  static std::vector<Properties> GetAdsSessionAsDictionary(const std::string& key);
  static void SaveAdsSession(const std::string& key, const std::vector<LyrAdData>& ads);
  static LyrAdsAmount GetAdsRevenue(const std::string& key);
  static void SaveAdsRevenue(const std::string& key, const LyrAdsAmount& revenue);
  static int GetAdsCount(const std::string& key);
  static void SaveAdsCount(const std::string& key, int count);

  static LyrAttributionData GetAttributionData();
  static void SaveAttributionData(const LyrAttributionData& attribution);
  static std::string GetAndUpdateSessionDate(const std::string& key, const std::string& date);  // the one before
};

}  // namespace sdk
