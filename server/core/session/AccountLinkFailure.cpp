/*
 * Sorts the errors of a failed login link into a few reasons, either from the text of a sign-in
 * error or from an exception and its chain of causes.
 */
#include "server/core/session/AccountLinkFailure.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Letters.h"
#include "server/core/calls/NetworkFailure.h"
#include "server/core/calls/RpcStatus.h"

namespace server {

AccountLinkFailure AccountLinkFailure::FromIdentityError(const std::string& error) {
  const auto has = [&](std::string_view part) { return base::HasInAnyCase(error, part); };
  AccountLinkFailure failure{.Message = error};
  // The first match wins; a text with none of these parts keeps the reason "Unknown".
  if (has("failed to retrieve")) {
    failure.Reason = "NoPlatformToken";
  } else if (has("not authenticated") || has("session to restore") || has("Google Play Games authentication failed")) {
    failure.Reason = "NotSignedIn";
  }
  return failure;
}

std::exception_ptr AccountLinkFailure::FindRpcException(const std::exception_ptr& error) {
  std::exception_ptr one = error;
  while (one && !base::As<base::RpcError>(one)) one = base::CauseOf(one);
  return one;
}

AccountLinkFailure AccountLinkFailure::FromException(const std::exception_ptr& error) {
  if (!error) return Unknown();
  AccountLinkFailure failure{.ErrorCode = base::TypeNameOf(error), .Message = base::MessageOf(error)};
  // An RPC error deeper in the chain replaces the code of the outer exception, while Message stays
  // that of the outer one.
  if (const std::exception_ptr refusal = FindRpcException(error)) {
    failure.ErrorCode = base::NameOf(static_cast<StatusCode>(base::As<base::RpcError>(refusal)->status));
    failure.Reason = "Server";
  }
  // Comes last, so that an offline error counts as "Network" even if an RPC error was found;
  // ErrorCode then still holds the RPC status.
  if (TransientNetworkFailure::IsOffline(error)) failure.Reason = "Network";
  return failure;
}

}  // namespace server
