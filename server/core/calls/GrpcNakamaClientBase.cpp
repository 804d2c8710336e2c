/*
 * Gives typed clients a connection that is looked up late and then remembered, and starts their
 * calls on it. Initialize stores a weak reference to the server and forgets the former outcome.
 * The first GrpcClient after that asks the server for its channel and keeps the invoker or the
 * failure until the next Initialize. One mutex guards these three fields.
 */
#include "server/core/calls/GrpcNakamaClientBase.h"

#include <cmath>

#include "base/Errors.h"
#include "base/Time.h"
#include "server/core/tracking/NakamaLogger.h"
#include "server/core/tracking/RaiseLogged.h"

namespace server {

// Fails like an unreachable server, so that callers need no special case.
static base::RpcError NoChannel() {
  return base::RpcError(static_cast<int>(StatusCode::Unavailable),
                        "Nakama server channel unavailable: server not initialized or shut down.");
}

// The exchange lets one caller through even if two threads arrive together, so later connects do
// not raise the event again.
void NakamaClientBase::MarkReady() {
  if (isReady_.exchange(true)) return;
  RaiseLogged(OnIsReadyEvent, NakamaLogger::Server(), "OnIsReadyEvent subscriber threw");
  OnIsReadyEvent.RemoveAll();
}

void GrpcNakamaClientBase::Initialize(const std::shared_ptr<INakamaServer>& server) {
  {
    const std::lock_guard lock(mutex_);
    server_ = server;
    // Both outcomes belong to the former connection. If they stayed, GrpcClient would go on
    // returning the old invoker or throwing the old failure.
    invoker_ = nullptr;
    failure_ = nullptr;
  }
  // Outside the lock, because a subscriber may start a call, and GrpcClient locks the same mutex,
  // which is not recursive.
  MarkReady();
}

std::shared_ptr<INakamaServer> GrpcNakamaClientBase::TryServer() const {
  const std::lock_guard lock(mutex_);
  return server_.lock();
}
std::shared_ptr<INakamaServer> GrpcNakamaClientBase::Server() const {
  const std::shared_ptr<INakamaServer> server = TryServer();
  if (!server) throw NoChannel();
  return server;
}

std::shared_ptr<ICallInvoker> GrpcNakamaClientBase::GrpcClient() {
  // Before the lock, since Server() takes the mutex itself.
  const std::shared_ptr<INakamaServer> server = Server();
  const std::lock_guard lock(mutex_);
  if (failure_) std::rethrow_exception(failure_);
  // A connection that was used before its end is kept: calls on it end cancelled, so callers do not retry them.
  if (!invoker_ && !(invoker_ = server->Channel())) {
    failure_ = std::make_exception_ptr(NoChannel());
    std::rethrow_exception(failure_);
  }
  return invoker_;
}

Metadata GrpcNakamaClientBase::GetUserMetadata(std::optional<std::string> userToken) const {
  return Server()->GetUserMetadata(std::move(userToken));
}
Metadata GrpcNakamaClientBase::GetServerMetadata() const { return Server()->GetServerMetadata(); }

void GrpcNakamaClientBase::Require(const std::string& text, const char* message, const char* parameter) {
  if (text.empty()) throw base::ArgumentError(message, parameter);
}

std::shared_ptr<ICall> GrpcNakamaClientBase::StartCall(CallContext context, Message request,
                                                       std::optional<double> timeout) {
  constexpr double patience = 90;    // for callers without a limit of their own
  context.token.ThrowIfCancelled();  // a cancelled call sends nothing
  const double seconds = timeout.value_or(patience);
  // With an uptime of 100, no timeout gives a deadline of 190 and a timeout of 5 gives 105.
  // Infinity leaves the deadline of the context as it is.
  if (std::isfinite(seconds)) context.deadline = base::Uptime() + seconds;
  return GrpcClient()->Start(std::move(context), std::move(request));
}

void GrpcNakamaClientBase::ThrowUnreadable(const std::string& type) {
  throw base::RpcError(static_cast<int>(StatusCode::Internal), "The server's answer cannot be read as " + type + ".");
}

}  // namespace server
