#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <mutex>

#include "base/MainThread.h"
#include "sdk/core/ConnectivityService.h"

namespace server {

// After each sign-in, the client tells the server that a session has begun. If this message has not arrived, this class
// sends it again when the device comes back online. It does so at once if the connection was lost and came back during
// the last attempts. Thread-safe; the resend runs on the main thread.
//
//   Disarm -> BeginSend -> ... -> EndSend -> Arm, if the message has not arrived
class SessionInitReconnectRetry : public std::enable_shared_from_this<SessionInitReconnectRetry> {
 public:
  explicit SessionInitReconnectRetry(std::shared_ptr<sdk::IConnectivityService> connectivityService)
      : connectivity_(std::move(connectivityService)) {}  // if null, it never resends

  void BeginSend();
  void EndSend();
  void Arm(std::function<void()> resend);  // resends once; replaces an earlier callback
  void Disarm();

 private:
  void Watch();
  void OnConnectivityChanged(sdk::NetworkState state);

  const std::shared_ptr<sdk::IConnectivityService> connectivity_;
  const base::MainThread* const mainThread_ = base::MainThread::Current();
  std::atomic<bool> isWatching_ = false;
  std::mutex mutex_;  // guards the rest
  std::function<void()> resend_;
  int sendsInFlight_ = 0;
  bool sawDropDuringSend_ = false;
};

}  // namespace server
