#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <mutex>

#include "base/MainThread.h"
#include "sdk/core/ConnectivityService.h"

namespace server {

// Sends the session's beginning again when the device is back online, also when that happened while the last tries were
// under way. From any thread; the resend runs on the main one.
//
//   Disarm -> BeginSend -> ... -> EndSend -> Arm, if it has not arrived
class SessionInitReconnectRetry : public std::enable_shared_from_this<SessionInitReconnectRetry> {
 public:
  explicit SessionInitReconnectRetry(std::shared_ptr<sdk::IConnectivityService> connectivityService)
      : connectivity_(std::move(connectivityService)) {}  // which may be missing: then it never does

  void BeginSend();
  void EndSend();
  void Arm(std::function<void()> resend);  // once; in place of an earlier one
  void Disarm();

 private:
  void Watch();
  void OnConnectivityChanged(sdk::NetworkState state);

  const std::shared_ptr<sdk::IConnectivityService> connectivity_;
  const base::MainThread* const mainThread_ = base::MainThread::Current();
  std::atomic<bool> isWatching_ = false;
  std::mutex mutex_;  // guards what follows
  std::function<void()> resend_;
  int sendsInFlight_ = 0;
  bool sawDropDuringSend_ = false;
};

}  // namespace server
