#include "server/offers/common/OfferClaimLimits.h"

#include <algorithm>

namespace server {

std::optional<int> OfferClaimLimits::ClaimsLeft() const {
  if (!limit_) return {};
  return static_cast<int>(std::max<std::int64_t>(*limit_ - Count(), 0));
}

std::optional<base::Date> OfferClaimLimits::CooldownEndsAt() const {
  std::optional<base::Date> latest = serverLastClaimedAt_;  // none is before every date
  for (const auto& [id, claim] : unconfirmed_) latest = std::max(latest, std::optional(claim.CountFrom));
  return latest && cooldownSeconds_ ? std::optional(latest->AddSeconds(*cooldownSeconds_)) : std::nullopt;
}

// Claims are counted by a clock that nobody can move.
std::optional<double> OfferClaimLimits::TryGetCooldownRemaining(const OfferRunClock& clock) const {
  const auto end = CooldownEndsAt();
  const double left = end ? end->SecondsSince(clock.MonotonicOnly().Now()) : 0;
  return left > 0 ? std::optional(left) : std::nullopt;
}

void OfferClaimLimits::ScheduleCooldownEnd(const OfferRunClock& clock) {
  if (!TryGetCooldownRemaining(clock)) return cooldownTimer_.Cancel();
  cooldownTimer_.Schedule(*CooldownEndsAt(), clock.MonotonicOnly());
}

bool OfferClaimLimits::ApplyServer(int count, std::optional<base::Date> lastClaimedAt, base::Date serverTime) {
  if (serverTime < serverTime_) return false;
  if (serverTime == serverTime_) {  // two answers of one second: whichever knows more
    count = std::max(count, serverCount_);
    lastClaimedAt = std::max(lastClaimedAt, serverLastClaimedAt_);
  }
  const bool hasChanged = count != serverCount_ || lastClaimedAt != serverLastClaimedAt_;
  serverCount_ = count;
  serverLastClaimedAt_ = lastClaimedAt;
  serverTime_ = serverTime;
  return hasChanged;
}

void OfferClaimLimits::Add(const std::string& claimId, base::Date countFrom, base::Date claimedAt) {
  unconfirmed_[claimId] = {countFrom, claimedAt};
}
void OfferClaimLimits::Settle(const std::string& claimId) { unconfirmed_.erase(claimId); }
void OfferClaimLimits::TakeOver(const OfferClaimLimits& earlier) {
  unconfirmed_ = earlier.unconfirmed_;
  ApplyServer(earlier.serverCount_, earlier.serverLastClaimedAt_, earlier.serverTime_);
}
void OfferClaimLimits::CountFromReportedTimes() {
  for (auto& [id, claim] : unconfirmed_) claim.CountFrom = claim.ClaimedAt;
}

}  // namespace server
