#pragma once
#include <functional>
#include <memory>
#include <optional>

#include "base/MainThread.h"
#include "sdk/core/ConnectivityService.h"
#include "server/core/NakamaInitEventArgs.h"

namespace server {

// Begins the client's start again, once, when the device is back online after a start that failed without a network.
// Main thread.
class NakamaReconnectRetryCoordinator : public std::enable_shared_from_this<NakamaReconnectRetryCoordinator> {
 public:
  struct Needs {
    std::shared_ptr<sdk::IConnectivityService> connectivityService = {};  // may be missing: then it never does
    std::function<bool()> isAuthenticated = {}, isAutoAuthSuppressed = {};
  };
  explicit NakamaReconnectRetryCoordinator(Needs needs);

  // Around each start, which gives none when it has broken off. What was seen offline meanwhile counts, also when the
  // device is online at the end.
  void BeginInitialization();
  void MarkDisconnected() { observedDisconnectedDuringInit_ = true; }
  void HandleInitializationResult(const std::optional<NakamaInitEventArgs>& result,
                                  std::function<void()> initializeAgain = nullptr);
  void Disarm();

 private:
  bool IsOnline() const;
  void Arm(std::function<void()> initializeAgain);
  void KickMissedEdge();
  void OnConnectivityChanged(sdk::NetworkState state);  // on any thread
  void InitializeAgain();

  const Needs needs_;
  const base::MainThread* const mainThread_ = base::MainThread::Current();
  std::function<void()> initializeAgain_;
  bool isInitializing_ = false, isArmed_ = false, observedDisconnectedDuringInit_ = false;
  int armGeneration_ = 0;
};

}  // namespace server
