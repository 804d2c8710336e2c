#pragma once
#include "sdk/lyr/LyrAmbit.h"
#include "sdk/lyr/LyrSignalsRecords.h"

namespace sdk {

// What the partner is told as the reason for a question.
struct LyrAmbitTriggerNames {
  static constexpr const char* TriggerBeforeBidRequest = "before_bid_request";
  static constexpr const char* TriggerADLoadRequest = "ad_load_request";
  static constexpr const char* TriggerADLoaded = "ad_loaded";
  static constexpr const char* TriggerADShown = "ad_shown";
  static constexpr const char* TriggerADShowFailed = "ad_show_failed";
  static constexpr const char* TriggerADClicked = "ad_clicked";
  static constexpr const char* TriggerADClosed = "ad_closed";
  static constexpr const char* Unknown = "unknown";  // in place of an advert's id
};

// Asks the partner again at each moment of an advert.
class LyrAmbitSignalsCollector {
 public:
  explicit LyrAmbitSignalsCollector(const LyrAmbitConfig& config) { ambit_.Initialize(config); }

  void CollectAdLoadRequestSignals(const std::string& adId, LyrAdFormat format);
  void CollectAdLoadedSignals(const std::string& adId, LyrAdFormat format);
  void CollectAdShownSignals(const std::string& adId, LyrAdFormat format);
  void CollectAdShowFailedSignals(const std::string& adId, LyrAdFormat format);
  void CollectAdClickedSignals(const std::string& adId, LyrAdFormat format);
  void CollectAdClosedSignals(const std::string& adId, LyrAdFormat format);  // also for the next one to be chosen
  Properties GetLatestSignals() const { return ambit_.GetLatestSignals(); }

 private:
  void Refresh(const char* trigger, const std::string& adId, LyrAdFormat format);

  LyrAmbit ambit_;
};

}  // namespace sdk
