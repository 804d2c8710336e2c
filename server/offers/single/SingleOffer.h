#pragma once
#include <tuple>

#include "server/offers/common/OfferClaimLimits.h"
#include "server/offers/common/OfferClaimPipeline.h"
#include "server/offers/single/ISingleOffersService.h"
#include "server/offers/single/SingleOfferClaimReportsCache.h"

namespace server {

class SingleOffer : public ISingleOffer {
 public:
  SingleOffer(std::string instanceId, SingleOfferServerConfig config,
              std::shared_ptr<const OfferClockSource> clockSource = nullptr);

  const std::string& OfferId() const override { return instanceId_; }  // there is one offer for each
  const std::string& InstanceId() const override { return instanceId_; }
  OfferState State() const override;
  const OfferProduct& Product() const override { return config_.Product; }
  const SingleOfferServerConfig& Config() const override { return config_; }
  std::optional<double> SecondsLeft() const override;
  std::optional<int> ClaimsLeft() const override { return limits_.ClaimsLeft(config_.ClaimLimit); }
  std::optional<double> TryGetCooldownRemaining() const override {
    return limits_.TryGetCooldownRemaining(config_.CooldownAfterClaim, run_.Clock().MonotonicOnly());
  }
  OfferTimerMode TimerMode() const { return config_.TimerMode; }
  SingleOfferRecord RecordWith(const SingleOfferRunState& run) const { return {instance_, config_, run}; }

  OfferRun& Run() { return run_; }
  const std::shared_ptr<OfferClaimPipeline>& ClaimPipeline() const { return claimPipeline_; }
  void Apply(const OfferInstance& instance, const SingleOfferRunState& run);  // what a sync has found
  void GoByDevice();  // when the server cannot be asked; its next answer is for a new offer, as the clock may be wrong
  bool GoesByDevice() const { return goesByDevice_; }
  void TakeOver(const SingleOffer& earlier);  // what the server has not heard of yet
  void Dispose();                             // it is no longer the player's, and tells nothing any more
  // What a display's report has brought. Whether the player's time began with it.
  bool ApplyReportedRun(const SingleOfferRunState& run);

  // A claim counts here at once, and until the server has counted it. It settles without an answer when it came to
  // nothing.
  void AddClaim(const std::string& claimId, base::Date claimedAt);  // now, by its own clock
  void AddEarlierClaim(const std::string& claimId, base::Date claimedAt);
  void ApplyClaimReport(const std::string& claimId, const std::optional<SingleOfferRunState>& run);

 private:
  using Look = std::tuple<OfferState, std::optional<int>, bool>;  // what the player sees of it
  Look LookNow() const { return {State(), ClaimsLeft(), LimitsAllowClaim()}; }
  void RaiseUpdated();
  void RaiseIfNew();                                 // when the player would see a difference
  void Change(const std::function<bool()>& change);  // the same after it, or when it says that it has changed something
  bool ApplyRun(const SingleOfferRunState& run);
  void AnchorClockAt(base::Date serverTime);
  void FollowClock(base::Date earlierAnchor);
  void ScheduleCooldownEnd();
  void OnInstanceChanged();

  const std::string instanceId_;
  const SingleOfferServerConfig config_;
  OfferInstance instance_;
  OfferExpiryTimer instanceTimer_;
  OfferRun run_;
  OfferClaimLimits limits_;
  std::shared_ptr<OfferClaimPipeline> claimPipeline_ = std::make_shared<OfferClaimPipeline>();
  bool goesByDevice_ = false;
  Look told_;  // by OnUpdated; after a sleep the device's timers are late, and an answer may come first
};

}  // namespace server
