#pragma once
#include <map>
#include <optional>
#include <string>

#include "server/offers/common/OfferExpiryTimer.h"
#include "server/offers/common/OfferRunClock.h"

namespace server {

// How often an offer can still be claimed, and when. Adds up the claims that the server has counted and the local
// claims that it has not counted yet. Main thread only.
class OfferClaimLimits {
 public:
  explicit OfferClaimLimits(std::function<void()> onCooldownEnded) : cooldownTimer_(std::move(onCooldownEnded)) {}

  std::int64_t Count() const { return serverCount_ + static_cast<std::int64_t>(unconfirmed_.size()); }
  std::optional<int> ClaimsLeft(std::optional<int> limit) const;  // empty: no limit
  // Returns when the cooldown after the latest claim ends, or has ended. `cooldown` is in seconds; empty: none.
  std::optional<base::Date> CooldownEndsAt(std::optional<int> cooldown) const;
  // Returns seconds; empty if the player need not wait. Pass OfferRunClock::MonotonicOnly as `clock` here and below, so
  // that the player cannot shorten the cooldown by changing the device's clock.
  std::optional<double> TryGetCooldownRemaining(std::optional<int> cooldown, const OfferRunClock& clock) const;
  void ScheduleCooldownEnd(std::optional<int> cooldown, const OfferRunClock& clock);

  // Applies an answer unless it is older than the last one, and returns whether it has changed anything.
  bool ApplyServer(int count, std::optional<base::Date> lastClaimedAt, base::Date serverTime);
  // Adds a claim that the server has not counted yet. The cooldown begins at `countFrom`; see Claim for both times.
  void Add(const std::string& claimId, base::Date countFrom, base::Date claimedAt);
  void Settle(const std::string& claimId);  // call when the server has counted the claim, or the claim has failed
  void TakeOver(const OfferClaimLimits& earlier);  // copies the counts of an earlier object for the same offer
  // Lets the cooldowns of all added claims begin at their `claimedAt`. Call when the offer's clock was set anew, since
  // `countFrom` was read from the clock before.
  void CountFromReportedTimes();
  void Dispose() { cooldownTimer_.Dispose(); }

 private:
  struct Claim {
    base::Date CountFrom;  // when the cooldown has begun
    base::Date ClaimedAt;  // the time in the claim's OfferClaimReport
  };

  OfferExpiryTimer cooldownTimer_;
  std::map<std::string, Claim> unconfirmed_;  // by claim id
  int serverCount_ = 0;
  std::optional<base::Date> serverLastClaimedAt_;
  base::Date serverTime_;
};

}  // namespace server
