#include "server/liveops/LiveOpsRetry.h"

namespace server {

bool LiveOpsCallerCancellation::IsCallerCancellation(const std::exception_ptr& error,
                                                     const base::CancellationToken& token) {
  return token.IsCancelled() && IsCancellation(error);
}

static const char* KnownKind(const std::exception_ptr& error) {
  if (base::As<base::HttpError>(error)) return "network";
  if (base::As<base::SocketError>(error)) return "socket";
  if (base::As<base::TimeoutError>(error)) return "timeout";
  if (base::As<base::IoError>(error)) return "I/O";
  if (base::As<LiveOpsInvalidResultException>(error)) return "invalid-result";
  if (base::As<base::RpcError>(error)) return "RPC";
  return nullptr;
}

bool PostAuthExceptionPolicy::IsRecoverable(const std::exception_ptr& error) { return KnownKind(error) != nullptr; }

std::string PostAuthExceptionPolicy::Categorize(const std::exception_ptr& error) {
  const char* kind = KnownKind(error);
  return kind ? kind : base::TypeNameOf(error);
}

}  // namespace server
