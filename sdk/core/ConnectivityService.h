#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <optional>

#include "base/Errors.h"
#include "base/Record.h"
#include "base/SharedEvent.h"
#include "sdk/core/CoreSettings.h"
#include "sdk/core/Http.h"
#include "sdk/core/OstraLifecycleService.h"

namespace sdk {

enum class NetworkState { Unknown, Connected, Disconnected };
const base::EnumNames& NamesOf(NetworkState);

// Knows whether the device is online. Thread-safe. The event is raised on the main thread, but not while the game is in
// the background. After the return, it is raised if the state differs from before.
class IConnectivityService {
 public:
  virtual ~IConnectivityService() = default;
  virtual NetworkState CurrentState() const = 0;  // never Unknown; Connected until something else is known
  virtual void StartMonitoring() = 0;  // on other threads than the main thread, takes effect in the next frame
  virtual void StopMonitoring() = 0;

  base::SharedEvent<void(NetworkState)> OnConnectivityChanged{"OnConnectivityChanged"};
};

// A way to watch the connection. Start and stop it on the main thread. The state is thread-safe, and the event may be
// raised on any thread.
class IConnectivityProvider {
 public:
  virtual ~IConnectivityProvider() = default;
  NetworkState CurrentState() const { return state_; }  // Unknown before the first check
  virtual void StartMonitoring() = 0;
  virtual void StopMonitoring() = 0;

  base::SharedEvent<void(NetworkState)> OnConnectivityChanged{"OnConnectivityChanged"};

 protected:
  void SetState(NetworkState state) {
    if (state_.exchange(state) != state) OnConnectivityChanged.Raise(state);
  }

 private:
  std::atomic<NetworkState> state_ = NetworkState::Unknown;
};

class ConnectivityService : public IConnectivityService, public base::Referable, public Disposable {
 public:
  // Create and destroy it on the main thread. If `provider` is null, `settings` choose one. They also say whether
  // monitoring starts at once; without `settings`, it does not.
  explicit ConnectivityService(std::shared_ptr<OstraLifecycleService> lifecycle,
                               std::unique_ptr<IConnectivityProvider> provider = nullptr,
                               const CoreSettings* settings = SettingsAsset::Load<CoreSettings>().get());
  ~ConnectivityService() override { Stop(); }

  NetworkState CurrentState() const override;
  void StartMonitoring() override;
  void StopMonitoring() override;
  void Dispose() override { StopMonitoring(); }

 private:
  void Start();
  void Stop();
  void Process(NetworkState state);
  void SetPause(bool paused);

  std::shared_ptr<OstraLifecycleService> lifecycle_;
  std::unique_ptr<IConnectivityProvider> provider_;
  std::uint64_t subscription_ = 0;  // to the provider's changes
  NetworkState lastRaised_ = NetworkState::Unknown;
  std::optional<NetworkState> pending_;  // a change while the game was in the background
  bool started_ = false;
};

// Checks every few seconds, except in the background, and at once after the return. Create it on the main thread.
class PollingConnectivityProvider : public IConnectivityProvider, public base::Referable {
 public:
  explicit PollingConnectivityProvider(std::shared_ptr<OstraLifecycleService> lifecycle, int intervalMs = 5000);
  void StartMonitoring() override;  // thread-safe, like StopMonitoring; no effect if already on
  void StopMonitoring() override;

 protected:
  virtual base::FreeTask<bool> IsOnline(base::CancellationToken token) const = 0;  // cancelled if no longer needed

 private:
  void Start();
  void Stop();
  void SetPause(bool paused);
  void StopLooking();
  base::Routine Watch();
  std::shared_ptr<OstraLifecycleService> lifecycle_;
  int intervalMs_;
  bool monitoring_ = false;
  base::CancellationSource looking_;
};

// Asks the device whether it is in a network.
class ApplicationReachabilityProvider : public PollingConnectivityProvider {
 public:
  using PollingConnectivityProvider::PollingConnectivityProvider;

 private:
  base::FreeTask<bool> IsOnline(base::CancellationToken token) const override;
};

// Fetches a page, which must contain the expected text in any letter case.
class ConnectivityProbeProvider : public PollingConnectivityProvider {
 public:
  struct Settings {
    std::string url = CoreSettings().connectivityProbeUrl;
    std::string expectedResponse = CoreSettings().connectivityProbeExpectedResponse;
    int intervalMs = 5000;
    int timeoutSeconds = 3;
  };
  // True if the device is online; false or a failure: offline. Cancelled when the game goes to the background or
  // monitoring stops.
  using Probe = std::function<base::SharedTask<bool>(base::CancellationToken token)>;
  ConnectivityProbeProvider(std::shared_ptr<OstraLifecycleService> lifecycle, const Settings& settings,
                            Probe probe = nullptr)
      : PollingConnectivityProvider(std::move(lifecycle), settings.intervalMs),
        probe_(probe ? std::move(probe) : [settings](auto token) { return FetchPage(settings, std::move(token)); }) {}

 private:
  base::FreeTask<bool> IsOnline(base::CancellationToken token) const override;
  static base::FreeTask<bool> FetchPage(Settings settings, base::CancellationToken token);
  const Probe probe_;
};

}  // namespace sdk
