#pragma once
#include <functional>
#include <memory>
#include <optional>

#include "base/MainThread.h"
#include "sdk/core/ConnectivityService.h"
#include "server/core/NakamaInitEventArgs.h"

namespace server {

// Repeats the client's start once when the device is online again, after a start that has failed without a connection.
// Main thread only.
class NakamaReconnectRetryCoordinator : public std::enable_shared_from_this<NakamaReconnectRetryCoordinator> {
 public:
  struct Needs {
    std::shared_ptr<sdk::IConnectivityService> connectivityService = {};  // if null, the start is never repeated
    std::function<bool()> isAuthenticated = {}, isAutoAuthSuppressed = {};
  };
  explicit NakamaReconnectRetryCoordinator(Needs needs);

  // Call these around each start. `result` is empty if the start was cancelled. Being offline during the start counts,
  // even if the device is online at the end. `initializeAgain` repeats the start; if null, nothing is repeated.
  void BeginInitialization();
  void MarkDisconnected() { observedDisconnectedDuringInit_ = true; }
  void HandleInitializationResult(const std::optional<NakamaInitEventArgs>& result,
                                  std::function<void()> initializeAgain);
  void Disarm();

 private:
  bool IsOnline() const;
  void Arm(std::function<void()> initializeAgain);
  void KickMissedEdge();
  void OnConnectivityChanged(sdk::NetworkState state);  // called on any thread
  void InitializeAgain();

  const Needs needs_;
  const base::MainThread* const mainThread_ = base::MainThread::Current();
  std::function<void()> initializeAgain_;
  bool isInitializing_ = false, isArmed_ = false, observedDisconnectedDuringInit_ = false;
  int armGeneration_ = 0;
};

}  // namespace server
