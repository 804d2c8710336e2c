/*
 * Adds the server's count of claims to the local claims it has not counted yet, and derives from
 * both the claims left and the end of the cooldown. A local claim enters through Add and leaves
 * through Settle, while ApplyServer replaces the server's figures. The cooldown timer does not
 * follow these changes by itself, so ScheduleCooldownEnd must be called again after them.
 */
#include "server/offers/common/OfferClaimLimits.h"

#include <algorithm>

namespace server {

std::optional<int> OfferClaimLimits::ClaimsLeft(std::optional<int> limit) const {
  if (!limit) return {};
  // Local claims can push the count past the limit: with a limit of 3, 2 counted and 2 unconfirmed
  // claims give -1, which becomes 0.
  return static_cast<int>(std::max<std::int64_t>(*limit - Count(), 0));
}

std::optional<base::Date> OfferClaimLimits::CooldownEndsAt(std::optional<int> cooldown) const {
  std::optional<base::Date> latest = serverLastClaimedAt_;  // an empty date is before every other
  for (const auto& [id, claim] : unconfirmed_) latest = std::max(latest, std::optional(claim.CountFrom));
  return latest && cooldown ? std::optional(latest->AddSeconds(*cooldown)) : std::nullopt;
}

std::optional<double> OfferClaimLimits::TryGetCooldownRemaining(std::optional<int> cooldown,
                                                                const OfferRunClock& clock) const {
  const auto end = CooldownEndsAt(cooldown);
  const double left = end ? end->SecondsSince(clock.Now()) : 0;
  return left > 0 ? std::optional(left) : std::nullopt;
}

void OfferClaimLimits::ScheduleCooldownEnd(std::optional<int> cooldown, const OfferRunClock& clock) {
  if (!TryGetCooldownRemaining(cooldown, clock)) return cooldownTimer_.Cancel();
  // There is an end to dereference here, since a remaining time exists only if there is one.
  cooldownTimer_.Schedule(*CooldownEndsAt(cooldown), clock);
}

bool OfferClaimLimits::ApplyServer(int count, std::optional<base::Date> lastClaimedAt, base::Date serverTime) {
  if (serverTime < serverTime_) return false;
  if (serverTime == serverTime_) {  // two answers within one second: the higher values are newer
    // With 4 claims known, an answer of 3 with the same time keeps the 4.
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
  // Goes through ApplyServer, so that figures which this object already has from a later answer
  // are kept.
  ApplyServer(earlier.serverCount_, earlier.serverLastClaimedAt_, earlier.serverTime_);
}
void OfferClaimLimits::CountFromReportedTimes() {
  for (auto& [id, claim] : unconfirmed_) claim.CountFrom = claim.ClaimedAt;
}

}  // namespace server
