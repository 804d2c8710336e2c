#pragma once
#include "sdk/core/ConnectivityService.h"

namespace sdk {

// The phone's own monitor of its networks: the Android class "com.morvik.tevla.core.net.NetworkMonitor".
class NetworkMonitor {
 public:
  virtual ~NetworkMonitor() = default;
  // Calls back as its "com.morvik.tevla.core.net.NetworkMonitor$NetworkListener" does: on any thread, not after Stop.
  virtual void Start(std::function<void(bool isConnected)> onNetworkChange) = 0;
  virtual void Stop() = 0;

  // For the program, on a phone, before the SDK starts. Without it, or when it gives none or throws, the device is
  // asked every few seconds.
  inline static std::function<std::unique_ptr<NetworkMonitor>()> Create;
};

class AndroidConnectivityProvider : public IConnectivityProvider {
 public:
  explicit AndroidConnectivityProvider(std::unique_ptr<NetworkMonitor> monitor)
      : monitor_(base::Given(std::move(monitor), "monitor")) {}
  ~AndroidConnectivityProvider() override { StopMonitoring(); }
  static std::unique_ptr<NetworkMonitor> CreateMonitor();  // none when there is none
  void StartMonitoring() override;
  void StopMonitoring() override;

 private:
  const std::unique_ptr<NetworkMonitor> monitor_;
  bool isOn_ = false;  // the phone refuses to stop what it has not started
};

}  // namespace sdk
