/*
 * Combines the server's description of an offer, the player's run and the claim limits into one
 * visible state, and raises OnUpdated when that state changes. Answers and local claims pass
 * through Change, while the timers end in RaiseIfNew. Both compare the present Look with told_,
 * the one last announced. When an answer moves the clock, the cooldown has to be planned again,
 * which is what FollowClock does.
 */
#include "server/offers/single/SingleOffer.h"

#include <algorithm>

#include "server/offers/common/OfferEventDispatch.h"

namespace server {

// told_ must stay the last member: LookNow reads the instance, the run and the limits, which have
// to be constructed first. The callbacks capture `this`, so Dispose has to stop them when the
// offer is removed.
SingleOffer::SingleOffer(std::string instanceId, SingleOfferServerConfig config,
                         std::shared_ptr<const OfferClockSource> clockSource)
    : instanceId_(std::move(instanceId)),
      config_(std::move(config)),
      instanceTimer_([this] { OnInstanceChanged(); }),
      run_([this] { RaiseIfNew(); }, std::move(clockSource)),
      limits_([this] { RaiseIfNew(); }),
      told_(LookNow()) {}

void SingleOffer::RaiseUpdated() {
  const auto kept = weak_from_this().lock();  // keeps this alive: a subscriber may end the service
  // Set before the handlers run, so a change made inside a handler is compared with the Look being
  // announced.
  told_ = LookNow();
  OfferEventDispatch::InvokeSafely(OnUpdated, "Single Offers OnUpdated subscriber threw.", *this);
}

// The end of the run only overrides Active; another state of the instance is returned as it is.
OfferState SingleOffer::State() const {
  const OfferState state = instance_.StateNow();
  return state == OfferState::Active && run_.HasEnded() ? OfferState::Expired : state;
}

// The earlier end wins: with 90 seconds left in the run and 60 in the instance, the result is 60.
// A negative rest becomes 0. Without an end of the run the result is empty, even if the instance
// has one.
std::optional<double> SingleOffer::SecondsLeft() const {
  if (State() == OfferState::Expired) return 0;
  const auto& end = run_.Timing().ExpiresAt;
  if (!end) return {};
  double left = end->SecondsSince(run_.Clock().Now());
  if (instance_.EndUtc) left = std::min(left, instance_.EndUtc->SecondsSince(OfferTime()));
  return std::max(left, 0.0);
}

void SingleOffer::RaiseIfNew() {
  if (LookNow() != told_) RaiseUpdated();
}

void SingleOffer::Change(const std::function<bool()>& change) { change() ? RaiseUpdated() : RaiseIfNew(); }

// `earlierAnchor` must be read before the clock is anchored again, or the move goes unnoticed. The
// cooldown is planned even if the anchor stayed, because the claims may have changed.
void SingleOffer::FollowClock(base::Date earlierAnchor) {
  if (run_.ClockAnchor() != earlierAnchor) limits_.CountFromReportedTimes();
  ScheduleCooldownEnd();
}

void SingleOffer::ScheduleCooldownEnd() {
  // Uses the same clock as TryGetCooldownRemaining, so that the timer and the displayed rest
  // agree.
  limits_.ScheduleCooldownEnd(config_.CooldownAfterClaim, run_.Clock().MonotonicOnly());
}

void SingleOffer::AnchorClockAt(base::Date serverTime) {
  const base::Date anchor = run_.ClockAnchor();
  run_.AnchorClockAt(serverTime);
  FollowClock(anchor);
}

void SingleOffer::GoByDevice() {
  goesByDevice_ = true;
  AnchorClockAt(OfferTime());
}

bool SingleOffer::ApplyRun(const SingleOfferRunState& run) {
  const base::Date anchor = run_.ClockAnchor();
  const bool hasNewClaims = limits_.ApplyServer(run.ClaimCount, run.LastClaimedAt, run.ServerTime);
  // Both results are stored first: joined directly by ||, new claims would skip run_.Apply.
  const bool hasNewTiming = run_.Apply(run);
  FollowClock(anchor);
  return hasNewClaims || hasNewTiming;
}

void SingleOffer::Apply(const OfferInstance& instance, const SingleOfferRunState& run) {
  Change([&] {
    instance_ = instance;
    instanceTimer_.ScheduleAt(instance_.NextChange());
    return ApplyRun(run);
  });
}

void SingleOffer::OnInstanceChanged() {
  // Plans the following change of the instance, since the timer has just used up this one.
  instanceTimer_.ScheduleAt(instance_.NextChange());
  RaiseIfNew();
}

void SingleOffer::Dispose() {
  instanceTimer_.Dispose();
  run_.Dispose();
  limits_.Dispose();
}

void SingleOffer::TakeOver(const SingleOffer& earlier) {  // the player may have seen the offer since the request
  // Both objects now share one pipeline, so a claim in progress on the earlier offer is also
  // visible here.
  claimPipeline_ = earlier.claimPipeline_;
  Change([&] {
    limits_.TakeOver(earlier.limits_);
    run_.TakeOver(earlier.run_);
    // Compares with the earlier offer's anchor, because the claims copied above were timed by its
    // clock.
    FollowClock(earlier.run_.ClockAnchor());
    return false;
  });
}

bool SingleOffer::ApplyReportedRun(const SingleOfferRunState& run) {
  run_.EndDisplayReport(false);
  const bool wasShown = run_.WasShown();
  Change([&] { return ApplyRun(run); });
  return !wasShown && run_.WasShown();
}

void SingleOffer::AddClaim(const std::string& claimId, base::Date claimedAt) {
  Change([&] {
    limits_.Add(claimId, run_.Clock().MonotonicOnly().Now(), claimedAt);
    ScheduleCooldownEnd();
    return false;
  });
}

void SingleOffer::AddEarlierClaim(const std::string& claimId, base::Date claimedAt) {
  Change([&] {
    limits_.Add(claimId, claimedAt, claimedAt);
    ScheduleCooldownEnd();
    return false;
  });
}

void SingleOffer::ApplyClaimReport(const std::string& claimId, const std::optional<SingleOfferRunState>& run) {
  Change([&] {
    // The local count ends before the server's number is applied, so the claim is not counted
    // twice. The Look is compared after both steps: the brief moment with one claim too few is not
    // announced.
    limits_.Settle(claimId);
    // A failed claim may have been the one that started the cooldown, so its end is planned again.
    if (!run) return ScheduleCooldownEnd(), false;
    // Only the answer to a display report changes whether the player has seen the offer.
    const bool hasNewClaims = limits_.ApplyServer(run->ClaimCount, run->LastClaimedAt, run->ServerTime);
    AnchorClockAt(run->ServerTime);
    return hasNewClaims;
  });
}

}  // namespace server
