#pragma once
#include "sdk/lyr/LyrAmbit.h"
#include "sdk/lyr/LyrSignalsRecords.h"

namespace sdk {

// Asks the partner for new signals at each event of an advert.
class LyrAmbitSignalsCollector {
 public:
  explicit LyrAmbitSignalsCollector(const LyrAmbitConfig& config) { ambit_.Initialize(config); }

  void CollectAdLoadRequestSignals(const std::string& adId, LyrAdFormat format);
  void CollectAdLoadedSignals(const std::string& adId, LyrAdFormat format);
  void CollectAdShownSignals(const std::string& adId, LyrAdFormat format);
  void CollectAdShowFailedSignals(const std::string& adId, LyrAdFormat format);
  void CollectAdClickedSignals(const std::string& adId, LyrAdFormat format);
  void CollectAdClosedSignals(const std::string& adId, LyrAdFormat format);  // also for the choice of the next advert
  Properties GetLatestSignals() const { return ambit_.GetLatestSignals(); }

 private:
  void Refresh(const char* trigger, const std::string& adId, LyrAdFormat format);

  LyrAmbit ambit_;
};

}  // namespace sdk
