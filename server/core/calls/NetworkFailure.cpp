/*
 * Sorts errors into offline, transient and unrelated to the network, by type, status code and
 * parts of the message. Each test walks from the error through its causes, so a wrapped failure is
 * recognized too. TryLog builds on the same tests and picks the log level by the result.
 */
#include "server/core/calls/NetworkFailure.h"

#include "base/Errors.h"
#include "base/Letters.h"
#include "server/core/calls/RpcStatus.h"

namespace server {
namespace {
bool HasAny(const std::string& message, std::initializer_list<std::string_view> parts) {
  return std::ranges::any_of(parts, [&](std::string_view part) { return base::HasInAnyCase(message, part); });
}
template <class Test>
bool AnyInChain(std::exception_ptr error, Test test) {
  // The chain ends at the first null cause; a null error therefore never matches.
  for (; error; error = base::CauseOf(error)) {
    if (test(error)) return true;
  }
  return false;
}
}  // namespace

bool TransientNetworkFailure::IsNoNetworkSocketError(int code) {
  return code == 10050 || code == 10051 || code == 10065 || code == 11001 || code == 11002 || code == 11004;
}
bool TransientNetworkFailure::HasDnsFailureMessage(const std::string& message) {
  return HasAny(message, {"dns error", "failed to lookup", "No address associated with hostname"});
}
bool TransientNetworkFailure::HasNoRouteMessage(const std::string& message) {
  // Both parts must be in one message: "No route to host" alone does not count, "client error
  // (Connect): No route to host" does.
  return HasAny(message, {"client error (Connect)"}) &&
         HasAny(message, {"Network is unreachable", "No route to host", "os error 101", "os error 113"});
}

bool TransientNetworkFailure::IsOffline(const std::exception_ptr& error) {
  return AnyInChain(error, [](const std::exception_ptr& one) {
    const auto* socket = base::As<base::SocketError>(one);
    const std::string message = base::MessageOf(one);
    return (socket && IsNoNetworkSocketError(socket->code)) || HasDnsFailureMessage(message) ||
           HasNoRouteMessage(message);
  });
}

// The status Unknown counts as a network failure here, and so does any message with "dns" or
// "timeout" in it.
static bool IsOfTheNetwork(const std::exception_ptr& error) {
  return AnyInChain(error, [](const std::exception_ptr& one) {
    return base::As<base::HttpError>(one) || HasStatus(one, StatusCode::Unavailable) ||
           HasStatus(one, StatusCode::DeadlineExceeded) || HasStatus(one, StatusCode::Unknown) ||
           TransientNetworkFailure::HasDnsFailureMessage(base::MessageOf(one)) ||
           HasAny(base::MessageOf(one), {"dns", "timeout", "timed out"});
  });
}

bool TransientNetworkFailure::IsLikely(const std::exception_ptr& error) {
  // Wider than the test in TryLog: an IoError without other signs is likely here, but TryLog
  // returns NotNetwork for it.
  return IsOfTheNetwork(error) || AnyInChain(error, [](const auto& one) { return base::As<base::IoError>(one); });
}

bool TransientNetworkFailure::IsDeadlineExceeded(const std::exception_ptr& error) {
  return AnyInChain(error, [](const auto& one) { return HasStatus(one, StatusCode::DeadlineExceeded); });
}
bool RpcFailure::IsInvalidArgument(const std::exception_ptr& error) {
  return AnyInChain(error, [](const auto& one) { return HasStatus(one, StatusCode::InvalidArgument); });
}

// Logs nothing for NotNetwork, so the caller has to report such an error itself.
NetworkFailureLog::Outcome NetworkFailureLog::TryLog(const sdk::LogCategory& log, const std::exception_ptr& error,
                                                     const std::string& message, const char* recovery) {
  // With the message "Login failed", the recovery "retrying" and the error "dns error", the line
  // reads "Login failed (device offline); retrying: dns error".
  const std::string end = (recovery ? "; " + std::string(recovery) : "") + ": " + base::MessageOf(error);
  // Must come first, since a DNS failure also passes IsOfTheNetwork and would be logged as a
  // warning.
  if (TransientNetworkFailure::IsOffline(error)) {
    log.Info("{} (device offline){}", message, end);
    return Outcome::Offline;
  }
  if (!IsOfTheNetwork(error)) return Outcome::NotNetwork;
  log.Warn("{} (transient network failure){}", message, end);
  return Outcome::Transient;
}

}  // namespace server
