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

  const std::string& OfferId() const override { return instanceId_; }  // each instance has one offer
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
  void Apply(const OfferInstance& instance, const SingleOfferRunState& run);  // applies the result of a sync
  // Sets the offer's clock to OfferTime. Call for a stored offer, which is shown before the server answers. Since
  // OfferTime may then follow a wrong clock of the device, the next sync replaces this offer by a new one.
  void GoByDevice();
  bool GoesByDevice() const { return goesByDevice_; }
  // Copies what the server does not know yet: claims, and that the player has seen the offer.
  void TakeOver(const SingleOffer& earlier);
  void Dispose();  // call when the offer is removed; it raises no more events
  // Applies the server's answer to the report that the player has seen the offer. Returns true if the offer did not
  // count as seen before this answer, and does now.
  bool ApplyReportedRun(const SingleOfferRunState& run);

  // Counts a claim locally until the server has counted it. `claimedAt` is the time in the claim's OfferClaimReport.
  // ApplyClaimReport ends the local count; its `run` is empty if the claim has failed.
  void AddClaim(const std::string& claimId, base::Date claimedAt);         // the cooldown begins now
  void AddEarlierClaim(const std::string& claimId, base::Date claimedAt);  // the cooldown has begun at `claimedAt`
  void ApplyClaimReport(const std::string& claimId, const std::optional<SingleOfferRunState>& run);

 private:
  using Look = std::tuple<OfferState, std::optional<int>, bool>;  // everything that the player can see of the offer
  Look LookNow() const { return {State(), ClaimsLeft(), LimitsAllowClaim()}; }
  void RaiseUpdated();
  void RaiseIfNew();  // raises OnUpdated if Look has changed
  // Runs `change`, then raises OnUpdated if it returns true or Look has changed.
  void Change(const std::function<bool()>& change);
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
  // The Look at the latest OnUpdated. Compare with this Look to find changes, not with the Look before an answer of the
  // server: after the device has slept, the offer may have expired while its timer has not run yet.
  Look told_;
};

}  // namespace server
