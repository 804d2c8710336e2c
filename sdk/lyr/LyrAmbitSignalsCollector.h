#pragma once
#include "sdk/lyr/LyrAmbit.h"
#include "sdk/lyr/LyrSignalsRecords.h"

namespace sdk {

// Asks the partner's library (see LyrAmbit) for new signals at each event of an advert.
class LyrAmbitSignalsCollector {
 public:
  explicit LyrAmbitSignalsCollector(const LyrAmbitConfig& config) { ambit_.Initialize(config); }

  void CollectAdLoadRequestSignals(const std::string& adId, LyrAdFormat format);
  void CollectAdLoadedSignals(const std::string& adId, LyrAdFormat format);
  void CollectAdShownSignals(const std::string& adId, LyrAdFormat format);
  void CollectAdShowFailedSignals(const std::string& adId, LyrAdFormat format);
  void CollectAdClickedSignals(const std::string& adId, LyrAdFormat format);
  // Asks twice: for the closed advert, and for the request of the next one.
  void CollectAdClosedSignals(const std::string& adId, LyrAdFormat format);
  Properties GetLatestSignals() const { return ambit_.GetLatestSignals(); }

 private:
  void Refresh(const char* trigger, const std::string& adId, LyrAdFormat format);

  LyrAmbit ambit_;
};

}  // namespace sdk
