#pragma once
#include "sdk/core/ConnectivityService.h"

namespace sdk {

// The phone's own network monitor: the Android class "com.morvik.tevla.core.net.NetworkMonitor".
class NetworkMonitor {
 public:
  virtual ~NetworkMonitor() = default;
  // Calls back on any thread, as "com.morvik.tevla.core.net.NetworkMonitor$NetworkListener" does. Never after Stop.
  virtual void Start(std::function<void(bool isConnected)> onNetworkChange) = 0;
  virtual void Stop() = 0;

  // Set by the program on phones before the SDK starts. If `Create` is not set, or if it returns null or throws, the
  // device is polled every few seconds.
  inline static std::function<std::unique_ptr<NetworkMonitor>()> Create;
};

class AndroidConnectivityProvider : public IConnectivityProvider {
 public:
  explicit AndroidConnectivityProvider(std::unique_ptr<NetworkMonitor> monitor)
      : monitor_(base::Given(std::move(monitor), "monitor")) {}
  ~AndroidConnectivityProvider() override { StopMonitoring(); }
  static std::unique_ptr<NetworkMonitor> CreateMonitor();  // null if there is no monitor
  void StartMonitoring() override;
  void StopMonitoring() override;

 private:
  const std::unique_ptr<NetworkMonitor> monitor_;
  bool isOn_ = false;  // the phone refuses to stop a monitor that was not started
};

}  // namespace sdk
