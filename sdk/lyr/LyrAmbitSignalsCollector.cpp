/*
 * Turns each advert event into a request for fresh partner signals, pairing it with a trigger name
 * and sending it through Refresh to ambit_. Answers are not returned here; GetLatestSignals reads
 * them later.
 */
#include "sdk/lyr/LyrAmbitSignalsCollector.h"

namespace sdk {
using Names = LyrAmbitTriggerNames;

// Any format other than Interstitial goes out as "rv", so a new LyrAdFormat value would too.
void LyrAmbitSignalsCollector::Refresh(const char* trigger, const std::string& adId, LyrAdFormat format) {
  ambit_.RefreshSignal(trigger, adId, format == LyrAdFormat::Interstitial ? "interstitial" : "rv");
}

void LyrAmbitSignalsCollector::CollectAdLoadRequestSignals(const std::string& adId, LyrAdFormat format) {
  Refresh(Names::TriggerADLoadRequest, adId, format);
}
void LyrAmbitSignalsCollector::CollectAdLoadedSignals(const std::string& adId, LyrAdFormat format) {
  Refresh(Names::TriggerADLoaded, adId, format);
}
void LyrAmbitSignalsCollector::CollectAdShownSignals(const std::string& adId, LyrAdFormat format) {
  Refresh(Names::TriggerADShown, adId, format);
}
void LyrAmbitSignalsCollector::CollectAdShowFailedSignals(const std::string& adId, LyrAdFormat format) {
  Refresh(Names::TriggerADShowFailed, adId, format);
}
void LyrAmbitSignalsCollector::CollectAdClickedSignals(const std::string& adId, LyrAdFormat format) {
  Refresh(Names::TriggerADClicked, adId, format);
}
void LyrAmbitSignalsCollector::CollectAdClosedSignals(const std::string& adId, LyrAdFormat format) {
  Refresh(Names::TriggerADClosed, adId, format);
  // The next advert has no id yet, so Unknown stands in for it.
  Refresh(Names::TriggerBeforeBidRequest, Names::Unknown, format);
}

}  // namespace sdk
