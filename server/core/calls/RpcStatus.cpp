#include "server/core/calls/RpcStatus.h"

#include "base/Cancellation.h"

namespace server {
ENUM_NAMES(StatusCode, OK, Cancelled, Unknown, InvalidArgument, DeadlineExceeded, NotFound, AlreadyExists,
           PermissionDenied, ResourceExhausted, FailedPrecondition, Aborted, OutOfRange, Unimplemented, Internal,
           Unavailable, DataLoss, Unauthenticated)

bool HasStatus(const std::exception_ptr& error, StatusCode code) {
  const auto* failure = base::As<base::RpcError>(error);
  return failure && failure->status == static_cast<int>(code);
}

bool IsCancellation(const std::exception_ptr& error) {
  return base::As<base::Cancelled>(error) || HasStatus(error, StatusCode::Cancelled);
}

}  // namespace server
