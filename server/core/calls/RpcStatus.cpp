/*
 * Tests a single error for its RPC status, without a look at its causes; callers that need the
 * whole chain must walk it themselves.
 */
#include "server/core/calls/RpcStatus.h"

#include "base/Cancellation.h"
#include "base/Letters.h"

namespace server {
ENUM_NAMES(StatusCode, OK, Cancelled, Unknown, InvalidArgument, DeadlineExceeded, NotFound, AlreadyExists,
           PermissionDenied, ResourceExhausted, FailedPrecondition, Aborted, OutOfRange, Unimplemented, Internal,
           Unavailable, DataLoss, Unauthenticated)

bool HasStatus(const std::exception_ptr& error, StatusCode code) {
  const auto* failure = base::As<base::RpcError>(error);
  return failure && failure->status == static_cast<int>(code);
}

bool IsCancellation(const std::exception_ptr& error) {
  // Covers both a local cancellation and one that the RPC reports as its status.
  return base::As<base::Cancelled>(error) || HasStatus(error, StatusCode::Cancelled);
}

bool IsAccountGone(const std::exception_ptr& error) {
  if (HasStatus(error, StatusCode::NotFound)) return true;
  const bool isRefused =
      HasStatus(error, StatusCode::Unauthenticated) || HasStatus(error, StatusCode::PermissionDenied);
  // A refusal alone can have other reasons, so the detail must name the deletion. The cast cannot
  // give null here, because isRefused is true only for an RpcError.
  return isRefused && base::HasInAnyCase(base::As<base::RpcError>(error)->detail, "account deleted");
}

}  // namespace server
