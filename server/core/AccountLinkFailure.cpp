#include "server/core/AccountLinkFailure.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Letters.h"
#include "server/core/NetworkFailure.h"
#include "server/core/RpcStatus.h"

namespace server {

AccountLinkFailure AccountLinkFailure::FromIdentityError(const std::string& error) {
  const auto has = [&](std::string_view part) { return base::HasInAnyCase(error, part); };
  AccountLinkFailure failure{.ErrorMessage = error};
  if (has("failed to retrieve")) {
    failure.Reason = "NoPlatformToken";
  } else if (has("not authenticated") || has("session to restore") || has("Google Play Games authentication failed")) {
    failure.Reason = "NotSignedIn";
  }
  return failure;
}

AccountLinkFailure AccountLinkFailure::FromException(const std::exception_ptr& error) {
  if (!error) return {};
  AccountLinkFailure failure{.ErrorCode = base::TypeNameOf(error), .ErrorMessage = base::MessageOf(error)};
  for (std::exception_ptr one = error; one; one = base::CauseOf(one)) {
    const auto* refusal = base::As<base::RpcError>(one);
    if (!refusal) continue;
    failure.ErrorCode = base::NameOf(static_cast<StatusCode>(refusal->status));
    failure.Reason = "Server";
    break;
  }
  if (TransientNetworkFailure::IsOffline(error)) failure.Reason = "Network";
  return failure;
}

}  // namespace server
