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

// Knows whether the device is online. From any thread; the event comes on the main thread, and after a pause only when
// something has changed.
class IConnectivityService {
 public:
  virtual ~IConnectivityService() = default;
  virtual NetworkState CurrentState() const = 0;  // never Unknown: who knows nothing better is connected
  virtual void StartMonitoring() = 0;  // called from another thread, this and the next work in the next frame
  virtual void StopMonitoring() = 0;

  base::SharedEvent<void(NetworkState)> OnConnectivityChanged{"OnConnectivityChanged"};
};

// How the connection is watched. Monitoring is switched on the main thread; the state may be read from any, and the
// event may come on any.
class IConnectivityProvider {
 public:
  virtual ~IConnectivityProvider() = default;
  NetworkState CurrentState() const { return state_; }  // Unknown until it has looked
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
  // It begins and ends on the main thread. Without a provider it takes the one that the settings want; they also say
  // whether it starts at once. There may be no settings.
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
  std::uint64_t subscription_ = 0;  // to its changes
  NetworkState lastRaised_ = NetworkState::Unknown;
  std::optional<NetworkState> pending_;  // changed during a pause
  bool started_ = false;
};

// Looks every few seconds, and at once after a pause; not during one. Made on the main thread, too.
class PollingConnectivityProvider : public IConnectivityProvider, public base::Referable {
 public:
  explicit PollingConnectivityProvider(std::shared_ptr<OstraLifecycleService> lifecycle, int intervalMs = 5000);
  void StartMonitoring() override;  // both from any thread, as with the service; harmless when it is on
  void StopMonitoring() override;

 protected:
  virtual base::SharedTask<bool> IsOnline(base::CancellationToken token) const = 0;  // cancelled when it is of no use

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

// Asks the device, which on phones also knows it from the system's own monitor.
class ApplicationReachabilityProvider : public PollingConnectivityProvider {
 public:
  using PollingConnectivityProvider::PollingConnectivityProvider;

 private:
  base::SharedTask<bool> IsOnline(base::CancellationToken token) const override;
};

// Fetches a page, which must contain the expected text in whatever letter case.
class ConnectivityProbeProvider : public PollingConnectivityProvider {
 public:
  struct Settings {
    std::string url = CoreSettings().connectivityProbeUrl;
    std::string expectedResponse = CoreSettings().connectivityProbeExpectedResponse;
    int intervalMs = 5000;
    int timeoutSeconds = 3;
  };
  // True: the device is online; a failure says it is not. Cancelled when the game pauses or nobody watches any more.
  using Probe = std::function<base::SharedTask<bool>(base::CancellationToken token)>;
  ConnectivityProbeProvider(std::shared_ptr<OstraLifecycleService> lifecycle, const Settings& settings,
                            Probe probe = nullptr)
      : PollingConnectivityProvider(std::move(lifecycle), settings.intervalMs),
        probe_(probe ? std::move(probe) : [settings](auto token) { return FetchPage(settings, std::move(token)); }) {}

 private:
  base::SharedTask<bool> IsOnline(base::CancellationToken token) const override;
  static base::SharedTask<bool> FetchPage(Settings settings, base::CancellationToken token);
  const Probe probe_;
};

}  // namespace sdk
