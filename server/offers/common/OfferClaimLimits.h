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
  OfferClaimLimits(std::optional<int> limit, std::optional<int> cooldownSeconds, std::function<void()> onCooldownEnded)
      : limit_(limit), cooldownSeconds_(cooldownSeconds), cooldownTimer_(std::move(onCooldownEnded)) {}

  std::int64_t Count() const { return serverCount_ + static_cast<std::int64_t>(unconfirmed_.size()); }
  std::optional<int> ClaimsLeft() const;  // none: without limit
  std::optional<base::Date> CooldownEndsAt() const;
  std::optional<double> TryGetCooldownRemaining(const OfferRunClock& clock) const;  // seconds; none: he need not wait

  // Takes a newer answer, and says whether it changes anything.
  bool ApplyServer(int count, std::optional<base::Date> lastClaimedAt, base::Date serverTime);
  void Add(const std::string& claimId, base::Date countFrom, base::Date claimedAt);
  void Settle(const std::string& claimId);         // the server has counted it, or it came to nothing
  void TakeOver(const OfferClaimLimits& earlier);  // what was counted before this was made
  void CountFromReportedTimes();                   // the clock goes by a newer time of the server
  void ScheduleCooldownEnd(const OfferRunClock& clock);
  void Dispose() { cooldownTimer_.Dispose(); }

 private:
  struct Claim {
    base::Date CountFrom;  // on the clock of the time
    base::Date ClaimedAt;
  };

  const std::optional<int> limit_, cooldownSeconds_;
  OfferExpiryTimer cooldownTimer_;
  std::map<std::string, Claim> unconfirmed_;  // by claim id
  int serverCount_ = 0;
  std::optional<base::Date> serverLastClaimedAt_;
  base::Date serverTime_;
};

}  // namespace server
