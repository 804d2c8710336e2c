#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <optional>

#include "base/Record.h"
#include "base/SharedEvent.h"
#include "sdk/core/Http.h"
#include "sdk/core/OstraLifecycleService.h"

namespace sdk {

enum class NetworkState { Unknown, Connected, Disconnected };
const base::EnumNames& NamesOf(NetworkState);

// Knows whether the device is online. The state may be read from any thread; the event comes on the main thread, and
// after a pause only when something has changed.
class IConnectivityService {
 public:
  virtual ~IConnectivityService() = default;
  virtual NetworkState CurrentState() const = 0;  // never Unknown: who knows nothing better is connected
  virtual void StartMonitoring() = 0;
  virtual void StopMonitoring() = 0;

  base::SharedEvent<void(NetworkState)> OnConnectivityChanged{"OnConnectivityChanged"};
};

// How the connection is watched. Main thread only; `changed` may come on any thread.
class IConnectivityProvider {
 public:
  virtual ~IConnectivityProvider() = default;
  virtual void Start(std::function<void(NetworkState)> changed) = 0;
  virtual void Stop() = 0;
};

class ConnectivityService : public IConnectivityService, public base::Referable, public Disposable {
 public:
  ConnectivityService(std::shared_ptr<OstraLifecycleService> lifecycle,
                      std::unique_ptr<IConnectivityProvider> provider);
  ~ConnectivityService() override { StopMonitoring(); }

  NetworkState CurrentState() const override;
  void StartMonitoring() override;
  void StopMonitoring() override;
  void Dispose() override { StopMonitoring(); }

 private:
  void Process(NetworkState state);
  void SetPause(bool paused);

  std::shared_ptr<OstraLifecycleService> lifecycle_;
  std::unique_ptr<IConnectivityProvider> provider_;
  std::atomic<NetworkState> state_ = NetworkState::Unknown;
  NetworkState lastRaised_ = NetworkState::Unknown;
  std::optional<NetworkState> pending_;  // changed during a pause
  bool started_ = false;
};

// Asks the device every few seconds.
class ReachabilityProvider : public IConnectivityProvider, public base::Referable {
 public:
  ReachabilityProvider(std::shared_ptr<OstraLifecycleService> lifecycle, int intervalMs)
      : lifecycle_(std::move(lifecycle)), interval_(intervalMs / 1000.0) {}
  void Start(std::function<void(NetworkState)> changed) override;
  void Stop() override { watch_.Stop(); }

 private:
  base::Routine Watch(std::function<void(NetworkState)> changed);
  std::shared_ptr<OstraLifecycleService> lifecycle_;
  double interval_;
  base::RoutineHandle watch_;
};

// Fetches a page every few seconds, which must contain the expected text in whatever letter case.
class ConnectivityProbeProvider : public IConnectivityProvider, public base::Referable {
 public:
  struct Settings {
    std::string url;
    std::string expectedResponse;
    int intervalMs = 5000;
    int timeoutSeconds = 3;
  };
  ConnectivityProbeProvider(std::shared_ptr<OstraLifecycleService> lifecycle, Settings settings)
      : lifecycle_(std::move(lifecycle)), settings_(std::move(settings)) {}
  void Start(std::function<void(NetworkState)> changed) override;
  void Stop() override { watch_.Stop(); }

 private:
  base::Routine Watch(std::function<void(NetworkState)> changed);
  base::SharedTask<bool> Probe() const;
  std::shared_ptr<OstraLifecycleService> lifecycle_;
  Settings settings_;
  base::RoutineHandle watch_;
};

}  // namespace sdk
