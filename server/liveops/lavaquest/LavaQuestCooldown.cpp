/*
 * Keeps the wait after a lost run as a start time and a number of seconds, next to the moment of
 * the loss itself. Each Ok answer goes through Follow, which clears everything if the run is not
 * lost, replaces the estimate if the remaining time is credible, and drops it once the wait is
 * over.
 */
#include "server/liveops/lavaquest/LavaQuestCooldown.h"

#include "server/liveops/lavaquest/LavaQuestLogger.h"

namespace server {

template <class T>
static std::optional<T> Find(const std::map<std::string, T>& byContainer, const std::string& containerId) {
  const auto found = byContainer.find(containerId);
  return found != byContainer.end() ? std::optional(found->second) : std::nullopt;
}

bool LavaQuestCooldown::IsNewLoss(const LavaQuestRun* before, const LavaQuestData& now) {
  if (!now.Run || now.Run->State != LavaQuestRunState::Lost) return false;
  // A loss under another RunId is new even if the earlier run was lost too.
  return !before || before->State != LavaQuestRunState::Lost || before->RunId != now.Run->RunId;
}

void LavaQuestCooldown::NoteLoss() {
  // Must come first, as it would erase the moment noted next.
  Clear();
  moments_.Note(cache_->TrueLossAtUtcByContainerId);
}

void LavaQuestCooldown::Follow(const LavaQuestRun* before, const LavaQuestData& now) {
  if (!now.Run || now.Run->State != LavaQuestRunState::Lost) {
    Clear();
    return;
  }
  if (IsNewLoss(before, now)) Clear();  // removes the data of an earlier loss
  // EndDeltaSeconds -90 means 90 seconds left. Widening before the negation avoids an overflow at
  // the lowest 32-bit value.
  const std::int64_t left = now.Cooldown ? -std::int64_t(now.Cooldown->EndDeltaSeconds) : 0;
  if (left > 0) {
    if (IsCredible(left)) Estimate(left);
    return;
  }
  if (left < 0) {
    LavaQuestLog().Warn(
        "ApplyServerSnapshot on '{}': Lost Cooldown.EndDeltaSeconds={} is positive. Wire convention is "
        "serverNow−endUtc (negative while counting down). Treating as elapsed and clearing the estimate sidecars "
        "(TrueLossAt kept while still Lost) — if the server still encodes remaining seconds as a positive value, "
        "CanStartLocal will read Ready incorrectly.",
        containerId_, now.Cooldown->EndDeltaSeconds);
  }
  ForgetEstimate();
  hasElapsed_ = true;
}

bool LavaQuestCooldown::IsCredible(std::int64_t secondsLeft) const {
  const auto since = Find(cache_->LostAtUtcByContainerId, containerId_);
  const double seconds = Find(cache_->CooldownSecondsByContainerId, containerId_).value_or(0);
  if (!since || seconds <= 0) return !hasElapsed_;
  const double estimatedLeft = since->AddSeconds(seconds).SecondsSince(time_->TrustedUtcNow());
  // With 300 seconds left by the estimate, an answer of 304 is accepted and one of 400 is refused.
  if (static_cast<double>(secondsLeft) <= estimatedLeft + CooldownConfirmationTolerance) return true;
  // A longer wait is accepted only if the estimate has run out and was loaded from the device.
  return estimatedLeft <= 0 && !isServersEstimate_;
}

void LavaQuestCooldown::Estimate(std::int64_t secondsLeft) {
  // LostAt can fall back to the time of the old estimate, so it is saved before that time is
  // overwritten below.
  if (const auto since = LostAt()) {
    cache_->TrueLossAtUtcByContainerId[containerId_] = *since;
  } else {
    moments_.Note(cache_->TrueLossAtUtcByContainerId);
  }
  moments_.Note(cache_->LostAtUtcByContainerId);
  cache_->CooldownSecondsByContainerId[containerId_] = static_cast<double>(secondsLeft);
  hasElapsed_ = false;
  isServersEstimate_ = true;
}

void LavaQuestCooldown::ForgetEstimate() {
  cache_->LostAtUtcByContainerId.erase(containerId_);
  cache_->CooldownSecondsByContainerId.erase(containerId_);
  isServersEstimate_ = false;
}

void LavaQuestCooldown::Clear() {
  ForgetEstimate();
  cache_->TrueLossAtUtcByContainerId.erase(containerId_);
  hasElapsed_ = false;
}

std::optional<base::Date> LavaQuestCooldown::LostAt() const {
  const auto first = Find(cache_->TrueLossAtUtcByContainerId, containerId_);
  return first ? first : Find(cache_->LostAtUtcByContainerId, containerId_);
}

}  // namespace server
