#include "sdk/core/AndroidConnectivityProvider.h"

#include "sdk/core/LogCategory.h"

namespace sdk {

static void LogFailedStart(const std::exception& error) {
  CoreLog().WarnTag("AndroidConnectivityProvider", "Failed to start Android monitor: {}", error.what());
}

std::unique_ptr<NetworkMonitor> AndroidConnectivityProvider::CreateMonitor() try {
  return NetworkMonitor::Create ? NetworkMonitor::Create() : nullptr;
} catch (const std::exception& error) {
  LogFailedStart(error);
  return nullptr;
}

void AndroidConnectivityProvider::StartMonitoring() try {
  StopMonitoring();
  isOn_ = true;
  monitor_->Start(
      [this](bool isConnected) { SetState(isConnected ? NetworkState::Connected : NetworkState::Disconnected); });
} catch (const std::exception& error) {
  LogFailedStart(error);
}

void AndroidConnectivityProvider::StopMonitoring() try {
  if (std::exchange(isOn_, false)) monitor_->Stop();
} catch (const std::exception& error) {
  CoreLog().WarnTag("AndroidConnectivityProvider", "Failed to stop Android monitor: {}", error.what());
}

}  // namespace sdk
