#pragma once
#include <map>
#include <optional>
#include <string>

#include "server/offers/common/OfferExpiryTimer.h"
#include "server/offers/common/OfferRunClock.h"

namespace server {

// How often an offer can still be claimed, and when: what the server has counted, and the claims made here that it has
// not counted yet. Main thread.
class OfferClaimLimits {
 public:
  explicit OfferClaimLimits(std::function<void()> onCooldownEnded) : cooldownTimer_(std::move(onCooldownEnded)) {}

  std::int64_t Count() const { return serverCount_ + static_cast<std::int64_t>(unconfirmed_.size()); }
  std::optional<int> ClaimsLeft(std::optional<int> limit) const;  // none: without limit
  // The cooldown is in seconds, or none. Its clock is one that nobody can move: MonotonicOnly.
  std::optional<base::Date> CooldownEndsAt(std::optional<int> cooldown) const;
  // Seconds; none: he need not wait.
  std::optional<double> TryGetCooldownRemaining(std::optional<int> cooldown, const OfferRunClock& clock) const;
  void ScheduleCooldownEnd(std::optional<int> cooldown, const OfferRunClock& clock);

  // Takes a newer answer, and says whether it changes anything.
  bool ApplyServer(int count, std::optional<base::Date> lastClaimedAt, base::Date serverTime);
  void Add(const std::string& claimId, base::Date countFrom, base::Date claimedAt);
  void Settle(const std::string& claimId);         // the server has counted it, or it came to nothing
  void TakeOver(const OfferClaimLimits& earlier);  // what was counted before this was made
  void CountFromReportedTimes();                   // the clock goes by a newer time of the server
  void Dispose() { cooldownTimer_.Dispose(); }

 private:
  struct Claim {
    base::Date CountFrom;  // on the clock of the time
    base::Date ClaimedAt;
  };

  OfferExpiryTimer cooldownTimer_;
  std::map<std::string, Claim> unconfirmed_;  // by claim id
  int serverCount_ = 0;
  std::optional<base::Date> serverLastClaimedAt_;
  base::Date serverTime_;
};

}  // namespace server
