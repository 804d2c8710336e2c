#include "sdk/core/AndroidConnectivityProvider.h"

#include "sdk/core/LogCategory.h"

namespace sdk {

void AndroidConnectivityProvider::StartMonitoring() try {
  StopMonitoring();
  monitor_->Start(
      [this](bool isConnected) { SetState(isConnected ? NetworkState::Connected : NetworkState::Disconnected); });
} catch (const std::exception& error) {
  CoreLog().WarnTag("AndroidConnectivityProvider", "Failed to start Android monitor: {}", error.what());
}

}  // namespace sdk
