#include "sdk/core/AndroidConnectivityProvider.h"

#include "sdk/core/LogCategory.h"

namespace sdk {

// Call in a catch block.
static void Warn(const char* text) {
  CoreLog().WarnTag("AndroidConnectivityProvider", text, base::MessageOf(std::current_exception()));
}

std::unique_ptr<NetworkMonitor> AndroidConnectivityProvider::CreateMonitor() try {
  return NetworkMonitor::Create ? NetworkMonitor::Create() : nullptr;
} catch (...) {
  Warn("Failed to start Android monitor: {}");
  return nullptr;
}

void AndroidConnectivityProvider::StartMonitoring() try {
  StopMonitoring();
  isOn_ = true;
  monitor_->Start(
      [this](bool isConnected) { SetState(isConnected ? NetworkState::Connected : NetworkState::Disconnected); });
} catch (...) {
  Warn("Failed to start Android monitor: {}");
}

void AndroidConnectivityProvider::StopMonitoring() try {
  if (std::exchange(isOn_, false)) monitor_->Stop();
} catch (...) {
  Warn("Failed to stop Android monitor: {}");
}

}  // namespace sdk
