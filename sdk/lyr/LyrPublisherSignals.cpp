/*
 * Forwards the game's events to one LyrSignalsCollector that all these static functions share.
 * Initialize creates it and Close destroys it; outside that span the null checks drop each event.
 * Attribution changes may come from another thread, so they pass through LyrOstraThreadExecutor
 * first.
 */
#include "sdk/lyr/LyrPublisherSignals.h"

#include "sdk/lyr/LyrOstraThreadExecutor.h"
#include "sdk/lyr/LyrSignalsCollector.h"

namespace sdk {

// No lock guards this pointer, so it must be touched on the main thread only.
static std::unique_ptr<LyrSignalsCollector> signalsCollector;

void LyrPublisherSignals::Initialize(bool consent, std::shared_ptr<ILyrAppContextProvider> provider,
                                     const LyrAmbitConfig& partner) {
  // A repeated call reaches the same collector, so what it has gathered is not lost. After Close,
  // a new one is made.
  if (!signalsCollector) signalsCollector = std::make_unique<LyrSignalsCollector>();
  signalsCollector->Initialize(consent, std::move(provider), partner);
}
// Before Initialize, a withdrawal is not remembered here: a later Initialize goes by its own
// `consent`.
void LyrPublisherSignals::WithdrawConsent() {
  if (signalsCollector) signalsCollector->WithdrawConsent();
}
void LyrPublisherSignals::Close() { signalsCollector.reset(); }
std::string LyrPublisherSignals::GetLastCollectedSignals() {
  return signalsCollector ? signalsCollector->LastCollectedSignals() : "";
}

void LyrPublisherSignals::OnGameFinishedEvent(const LyrGameOutcome& game) {
  if (signalsCollector) signalsCollector->CollectGameFinished(game);
}
void LyrPublisherSignals::OnAttributionChangedEvent(const LyrAttributionData& attribution) {
  // The data is copied into the action, because the caller's reference may no longer be valid when
  // the action runs in a later frame.
  LyrOstraThreadExecutor::Execute([attribution] {
    // Checked when the action runs and not when it is posted, since Close may come in between.
    if (signalsCollector) signalsCollector->CollectAttribution(attribution);
  });
}
void LyrPublisherSignals::OnTrackPerformanceMetricsEvent(const LyrPerfMetrics& metrics) {
  if (signalsCollector) signalsCollector->CollectPerformanceMetrics(metrics);
}
void LyrPublisherSignals::OnAdLoadRequestEvent(LyrAdFormat format, const std::string& adId) {
  if (signalsCollector) signalsCollector->CollectAdLoadRequest(format, adId);
}
void LyrPublisherSignals::OnAdLoadedEvent(LyrAdFormat format, const LyrLoadedAdData& data) {
  if (signalsCollector) signalsCollector->CollectAdLoaded(format, data);
}
void LyrPublisherSignals::OnAdShowEvent(LyrAdFormat format, const std::string& adId) {
  if (signalsCollector) signalsCollector->CollectAdShown(format, adId);
}
void LyrPublisherSignals::OnAdShowFailedEvent(LyrAdFormat format, const std::string& adId) {
  if (signalsCollector) signalsCollector->CollectAdShowFailed(format, adId);
}
// The collector gets no advert id here, only the format and the revenue, which stays empty if
// unknown.
void LyrPublisherSignals::OnAdRevenuePaidEvent(LyrAdFormat format, const std::string&, std::optional<double> revenue) {
  if (signalsCollector) signalsCollector->CollectAdRevenuePaid(format, revenue);
}
void LyrPublisherSignals::OnAdReviewCreativeIdGeneratedEvent(LyrAdFormat format, const std::string&,
                                                             const std::string& reviewCreativeId) {
  if (signalsCollector) signalsCollector->CollectAdReviewCreativeIdGenerated(format, reviewCreativeId);
}
void LyrPublisherSignals::OnAdPromotedAppDetectedEvent(LyrAdFormat format, const std::string&, const std::string& app) {
  if (signalsCollector) signalsCollector->CollectAdPromotedAppDetected(format, app);
}
void LyrPublisherSignals::OnAdClickedEvent(LyrAdFormat format, const std::string& adId) {
  if (signalsCollector) signalsCollector->CollectAdClicked(format, adId);
}
void LyrPublisherSignals::OnAdHiddenEvent(LyrAdFormat format, const LyrClosedAdData& data) {
  if (signalsCollector) signalsCollector->CollectAdHidden(format, data);
}

}  // namespace sdk
