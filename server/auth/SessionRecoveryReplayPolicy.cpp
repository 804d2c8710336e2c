#include "server/auth/SessionRecoveryReplayPolicy.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/Letters.h"
#include "base/Time.h"

namespace server {
using Policy = SessionRecoveryReplayPolicy;

static constexpr std::string_view bearer = "Bearer ";

bool Policy::ShouldRecover(const CallContext& call, const std::string& ambientToken) {
  return !IsExcluded(call.service, call.method) && HasAmbientBearer(call.metadata, ambientToken);
}

bool Policy::IsExcluded(const std::string& service, const std::string& method) {
  return service == "nakama.api.Nakama" &&
         (method == "SessionRefresh" || method == "OnSessionInit" || method.starts_with("Authenticate"));
}

bool Policy::HasAmbientBearer(const Metadata& metadata, const std::string& ambientToken) {
  if (ambientToken.empty()) return false;
  int count = 0;
  for (const Metadata::Entry& entry : metadata.Entries()) {
    if (!IsAuthorization(entry)) continue;
    const std::string_view value = entry.value;
    const bool isOurs =
        base::IsSameInAnyCase(value.substr(0, bearer.size()), bearer) && value.substr(bearer.size()) == ambientToken;
    if (++count > 1 || !isOurs) return false;
  }
  return count == 1;
}

bool Policy::IsAuthorization(const Metadata::Entry& entry) { return base::IsSameInAnyCase(entry.key, "authorization"); }

Metadata Policy::ReplaceReplayHeaders(const Metadata& metadata, const std::string& token, const std::string& sentAt) {
  Metadata fresh;
  bool hasToken = false, hasTime = false;
  for (const Metadata::Entry& entry : metadata.Entries()) {
    if (IsAuthorization(entry)) {
      if (!std::exchange(hasToken, true)) fresh.Add("authorization", std::string(bearer) + token);
    } else if (base::IsSameInAnyCase(entry.key, "sentat")) {
      if (!std::exchange(hasTime, true)) fresh.Add("sentat", sentAt);
    } else {
      fresh.Add(entry.key, entry.value);
    }
  }
  if (!hasToken) fresh.Add("authorization", std::string(bearer) + token);
  if (!hasTime) fresh.Add("sentat", sentAt);
  return fresh;
}

ReplayIdentityGuard::Answer ReplayIdentityGuard::IsReplayable(const SessionRef& recovered,
                                                              const std::string& callerUserId) {
  if (!recovered) return {"Recovery returned no session."};
  if (callerUserId.empty()) return {"The original caller identity was unavailable."};
  if (recovered->UserId.empty()) return {"The recovered session identity was unavailable."};
  if (recovered->UserId != callerUserId) return {"Recovery changed the caller identity.", true};
  return {};
}

base::CancellationSource RecoveryWaitCancellation::Create(const CallContext& call, std::int64_t milliseconds) {
  constexpr double longest = std::numeric_limits<std::int32_t>::max();
  const base::CancellationSource wait({call.token});
  double limit = milliseconds < 1 ? std::numeric_limits<double>::infinity() : static_cast<double>(milliseconds);
  if (call.deadline) limit = std::min(limit, std::ceil((*call.deadline - base::Uptime()) * 1000));
  if (limit <= 0) {
    wait.Cancel();
  } else if (std::isfinite(limit)) {
    wait.CancelAfter(static_cast<std::int64_t>(std::min(limit, longest)));
  }
  return wait;
}

}  // namespace server
