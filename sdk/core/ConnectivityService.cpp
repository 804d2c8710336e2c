#include "sdk/core/ConnectivityService.h"

#include "base/Letters.h"
#include "base/MainThread.h"
#include "engine/platform/Device.h"
#include "sdk/core/LogCategory.h"

namespace sdk {
ENUM_NAMES(NetworkState, Unknown, Connected, Disconnected)

ConnectivityService::ConnectivityService(std::shared_ptr<OstraLifecycleService> lifecycle,
                                         std::unique_ptr<IConnectivityProvider> provider)
    : lifecycle_(std::move(lifecycle)), provider_(std::move(provider)) {}

NetworkState ConnectivityService::CurrentState() const {
  return state_ == NetworkState::Disconnected ? NetworkState::Disconnected : NetworkState::Connected;
}

void ConnectivityService::StartMonitoring() {
  if (std::exchange(started_, true)) return;
  lifecycle_->OnApplicationPauseEvent.Add(this, &ConnectivityService::SetPause);
  provider_->Start([this, self = base::Ref<ConnectivityService>(this)](NetworkState state) {
    if (base::MainThread::IsCurrent()) {
      if (self) Process(state);
    } else {
      base::MainThread::Post([self, state] {
        if (self && self->started_) self->Process(state);
      });
    }
  });
  Process(CurrentState());
}

void ConnectivityService::StopMonitoring() {
  if (!std::exchange(started_, false)) return;
  provider_->Stop();
  lifecycle_->OnApplicationPauseEvent.Remove(this, &ConnectivityService::SetPause);
}

void ConnectivityService::Process(NetworkState state) {
  state_ = state;
  if (lifecycle_->PauseState()) {
    pending_ = state;
  } else if (std::exchange(lastRaised_, state) != state) {
    OnConnectivityChanged.Raise(state);
  }
}

void ConnectivityService::SetPause(bool paused) {
  if (paused || !pending_) return;
  Process(*std::exchange(pending_, std::nullopt));
}

void ReachabilityProvider::Start(std::function<void(NetworkState)> changed) {
  watch_.Stop();
  watch_ = base::Routines::Start(Watch(std::move(changed)), this);
}

base::Routine ReachabilityProvider::Watch(std::function<void(NetworkState)> changed) {
  NetworkState last = NetworkState::Unknown;
  while (true) {
    const NetworkState state = engine::Device::IsOnline() ? NetworkState::Connected : NetworkState::Disconnected;
    if (!lifecycle_->PauseState() && std::exchange(last, state) != state) changed(state);
    co_await base::RealSeconds(interval_);
  }
}

void ConnectivityProbeProvider::Start(std::function<void(NetworkState)> changed) {
  watch_.Stop();
  watch_ = base::Routines::Start(Watch(std::move(changed)), this);
}

base::Routine ConnectivityProbeProvider::Watch(std::function<void(NetworkState)> changed) {
  NetworkState last = NetworkState::Unknown;
  while (true) {
    co_await base::Until([this] { return !lifecycle_->PauseState(); });
    const NetworkState state = co_await Probe() ? NetworkState::Connected : NetworkState::Disconnected;
    if (std::exchange(last, state) != state) changed(state);
    co_await base::RealSeconds(settings_.intervalMs / 1000.0);
  }
}

base::SharedTask<bool> ConnectivityProbeProvider::Probe() const {
  const std::string expected = settings_.expectedResponse;
  const HttpRequest request{.url = settings_.url, .timeoutSeconds = static_cast<double>(settings_.timeoutSeconds)};
  try {
    const HttpResponse response = co_await Http::Send(request).Anywhere();
    co_return response.IsSuccess() && base::HasInAnyCase(response.body, expected);
  } catch (const std::exception&) {
    co_return false;
  }
}

}  // namespace sdk
