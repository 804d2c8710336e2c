#include "sdk/core/AndroidConnectivityProvider.h"

#include "sdk/core/LogCategory.h"

namespace sdk {

void AndroidConnectivityProvider::Start(std::function<void(NetworkState)> changed) try {
  Stop();
  monitor_->Start([this, changed = std::move(changed)](bool isConnected) {
    const NetworkState state = isConnected ? NetworkState::Connected : NetworkState::Disconnected;
    if (state_.exchange(state) != state) changed(state);
  });
} catch (const std::exception& error) {
  CoreLog().WarnTag("AndroidConnectivityProvider", "Failed to start Android monitor: {}", error.what());
}

}  // namespace sdk
