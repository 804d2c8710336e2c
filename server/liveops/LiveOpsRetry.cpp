#include "server/liveops/LiveOpsRetry.h"

#include <algorithm>
#include <array>
#include <cmath>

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

LiveOpsRetryPolicy LiveOpsRetryPolicy::ForSync(const sdk::LogCategory& log, const std::string& containerId,
                                               bool hasState) {
  return {.maxAttempts = hasState ? 1 : 2,
          .operationLabel = "Sync for container '" + containerId + "'",
          .delayBeforeAttempt = GetInlineDelayBeforeAttempt,
          .shouldRetry = IsTransient,
          .logRetry = [&log, containerId](int attempt, const std::exception_ptr& error) {
            log.Warn(attempt == 0 ? "Sync failed for container '{}' ({}). Retrying once."
                                  : "Sync retry failed for container '{}' ({}).",
                     containerId, base::Describe(error));
          }};
}

double LiveOpsRetryPolicy::GetInlineDelayBeforeAttempt(int attempt) {
  if (attempt < 1) return 0;
  return std::min(InlineBaseDelay * std::pow(2.0, attempt - 1), InlineMaxDelay) + attempt * 73 % 200 / 1000.0;
}

bool LiveOpsRetryPolicy::IsTransient(const std::exception_ptr& error) {
  using enum StatusCode;
  constexpr std::array final = {
      OK,         InvalidArgument, NotFound,       AlreadyExists, PermissionDenied, FailedPrecondition,
      OutOfRange, Unimplemented,   Unauthenticated};
  return std::ranges::any_of(base::EnumerateExceptions(error), [&](const std::exception_ptr& one) {
    if (const auto* rpc = base::As<base::RpcError>(one)) {
      return std::ranges::find(final, static_cast<StatusCode>(rpc->status)) == final.end();
    }
    return base::As<base::Cancelled>(one) || base::As<base::TimeoutError>(one) || base::As<base::HttpError>(one) ||
           base::As<base::IoError>(one) || base::As<base::SocketError>(one);
  });
}

}  // namespace server
