/*
 * Tells the game on the main thread when the device goes online or offline. A provider finds the
 * state, from the platform's monitor or by polling in a coroutine, and raises its own event on a
 * change. The service takes that event to the main thread, keeps the latest state back while the
 * game is paused, and passes on what differs from the last state it raised. Start and Stop, of
 * service and polling provider alike, run on the main thread, so their plain fields need no lock.
 */
#include "sdk/core/ConnectivityService.h"

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/MainThread.h"
#include "engine/platform/Device.h"
#include "sdk/core/AndroidConnectivityProvider.h"
#include "sdk/core/CancelLogged.h"

namespace sdk {
ENUM_NAMES(NetworkState, Unknown, Connected, Disconnected)

template <class Object>
static void CallOnMainThread(Object* object, void (Object::*call)()) {
  if (base::MainThread::IsCurrent()) return (object->*call)();
  // The object may be destroyed before the posted call runs, so a Ref is tested instead of keeping
  // a bare pointer.
  base::MainThread::Post([object = base::Ref<Object>(object), call] {
    if (object) (object.Get()->*call)();
  });
}

static std::unique_ptr<IConnectivityProvider> ChooseProvider(const std::shared_ptr<OstraLifecycleService>& lifecycle,
                                                             const CoreSettings& settings) {
  // An empty probe address also leads here, even with useNetworkMonitorOnAndroid off, since there
  // is no page to fetch. If no monitor can be created, polling the device takes its place.
  if (settings.useNetworkMonitorOnAndroid || settings.connectivityProbeUrl.empty()) {
    std::unique_ptr<NetworkMonitor> monitor = AndroidConnectivityProvider::CreateMonitor();
    if (monitor) return std::make_unique<AndroidConnectivityProvider>(std::move(monitor));
    return std::make_unique<ApplicationReachabilityProvider>(lifecycle, settings.pollingIntervalMs);
  }
  return std::make_unique<ConnectivityProbeProvider>(
      lifecycle,
      ConnectivityProbeProvider::Settings{settings.connectivityProbeUrl, settings.connectivityProbeExpectedResponse,
                                          settings.pollingIntervalMs, settings.requestTimeoutSeconds});
}

ConnectivityService::ConnectivityService(std::shared_ptr<OstraLifecycleService> lifecycle,
                                         std::unique_ptr<IConnectivityProvider> provider, const CoreSettings* settings)
    : lifecycle_(base::Given(std::move(lifecycle), "lifecycleService")), provider_(std::move(provider)) {
  if (!base::MainThread::IsCurrent()) {
    throw base::InvalidOperation(
        "ConnectivityService must be constructed on the main thread with a valid SynchronizationContext. Provider "
        "callbacks may arrive on background threads and would otherwise invoke subscribers off the main thread.");
  }
  // Null settings mean the defaults for this choice, but the next line then leaves monitoring off.
  if (!provider_) provider_ = ChooseProvider(lifecycle_, settings ? *settings : CoreSettings());
  if (settings && settings->enableConnectivityService && settings->autoStartNetworkMonitor) StartMonitoring();
}

NetworkState ConnectivityService::CurrentState() const {
  // Unknown counts as Connected, so callers are not told that they are offline before a first
  // check.
  const bool isLost = provider_->CurrentState() == NetworkState::Disconnected;
  return isLost ? NetworkState::Disconnected : NetworkState::Connected;
}

void ConnectivityService::StartMonitoring() { CallOnMainThread(this, &ConnectivityService::Start); }
void ConnectivityService::StopMonitoring() { CallOnMainThread(this, &ConnectivityService::Stop); }

void ConnectivityService::Start() {
  if (std::exchange(started_, true)) return;
  const auto changed = [this, self = base::Ref<ConnectivityService>(this)](NetworkState state) {
    if (base::MainThread::IsCurrent()) {
      if (self) Process(state);
    } else {
      // Stop may run between this post and its execution, so started_ is tested again; a late
      // change is then dropped.
      base::MainThread::Post([self, state] {
        if (self && self->started_) self->Process(state);
      });
    }
  };
  // Subscribes before the provider starts, so that a change raised during its start is not missed.
  subscription_ = provider_->OnConnectivityChanged.Add("ConnectivityService", changed);
  lifecycle_->OnApplicationPauseEvent.Add(this, &ConnectivityService::SetPause);
  const base::Ref<ConnectivityService> self = this;  // a subscriber to the first state may destroy this service
  provider_->StartMonitoring();
  // Raises a first state even if the provider has none yet: Unknown becomes Connected, which
  // differs from the initial lastRaised_. If the provider has already reported the same state,
  // Process raises nothing.
  if (self && started_) Process(CurrentState());
}

void ConnectivityService::Stop() {
  if (!std::exchange(started_, false)) return;
  provider_->StopMonitoring();
  provider_->OnConnectivityChanged.Remove(subscription_);
  lifecycle_->OnApplicationPauseEvent.Remove(this, &ConnectivityService::SetPause);
  // lastRaised_ is kept, so a later start raises a state only if it differs from what subscribers
  // heard last.
  pending_.reset();
}

void ConnectivityService::Process(NetworkState state) {
  if (lifecycle_->PauseState()) {
    // Overwrites an earlier state. If Connected was raised last and the connection drops and
    // returns during the pause, pending_ ends as Connected and nothing is raised afterwards.
    pending_ = state;
    return;
  }
  pending_.reset();  // the provider may have learned of the pause's end before this service
  if (std::exchange(lastRaised_, state) != state) OnConnectivityChanged.Raise(state);
}

void ConnectivityService::SetPause(bool paused) {
  if (!paused && pending_) Process(*pending_);
}

PollingConnectivityProvider::PollingConnectivityProvider(std::shared_ptr<OstraLifecycleService> lifecycle,
                                                         int intervalMs)
    : lifecycle_(base::Given(std::move(lifecycle), "lifecycleService")), intervalMs_(intervalMs) {
  if (base::MainThread::IsCurrent()) return;
  throw base::InvalidOperation(
      "A connectivity provider must be constructed on the main thread with a valid SynchronizationContext, because it "
      "asks the device there.");
}

void PollingConnectivityProvider::StartMonitoring() { CallOnMainThread(this, &PollingConnectivityProvider::Start); }
void PollingConnectivityProvider::StopMonitoring() { CallOnMainThread(this, &PollingConnectivityProvider::Stop); }

void PollingConnectivityProvider::Start() {
  if (std::exchange(monitoring_, true)) return;
  lifecycle_->OnApplicationPauseEvent.Add(this, &PollingConnectivityProvider::SetPause);
  // Makes the first check start at once, or leaves it to the end of the pause.
  SetPause(lifecycle_->PauseState());
}

void PollingConnectivityProvider::Stop() {
  monitoring_ = false;
  StopLooking();
  lifecycle_->OnApplicationPauseEvent.Remove(this, &PollingConnectivityProvider::SetPause);
}

void PollingConnectivityProvider::SetPause(bool paused) {
  // Ends a running Watch first, so repeated events for the end of a pause never leave two loops
  // running.
  StopLooking();
  if (!paused && monitoring_) base::Routines::Start(Watch(), this);  // a subscriber to the pause may have stopped it
}

void PollingConnectivityProvider::StopLooking() {
  // The routine is stopped before the cancellation, because a cancelled probe answers false, which
  // Watch would report as Disconnected. The fresh source gives the next Watch a token that is not
  // yet cancelled.
  base::Routines::StopAll(*this);
  CancelLogged(std::exchange(looking_, base::CancellationSource()), CoreLog(), "Connectivity probe cancellation threw");
}

base::Routine PollingConnectivityProvider::Watch() {
  const int intervalMs = intervalMs_;  // a subscriber to a change may destroy this object
  while (true) {
    SetState(co_await IsOnline(looking_.Token()) ? NetworkState::Connected : NetworkState::Disconnected);
    // The wait begins after the answer, so slow checks stretch the period: with an interval of
    // 5000 ms and a probe that times out after 3 seconds, checks are about 8 seconds apart. The
    // loop has no exit of its own; StopLooking ends it.
    co_await base::Delay(intervalMs);
  }
}

base::FreeTask<bool> ApplicationReachabilityProvider::IsOnline(base::CancellationToken) const {
  co_return engine::Device::IsOnline();
}

base::FreeTask<bool> ConnectivityProbeProvider::IsOnline(base::CancellationToken token) const {
  // The copy lives in the coroutine, so the function stays valid if the provider is destroyed
  // during the wait.
  const Probe probe = probe_;
  try {
    co_return co_await probe(std::move(token));
  } catch (...) {
    co_return false;
  }
}

base::FreeTask<bool> ConnectivityProbeProvider::FetchPage(Settings settings, base::CancellationToken token) {
  const HttpResponse response = co_await Http::Send(
      {.url = settings.url, .timeoutSeconds = static_cast<double>(settings.timeoutSeconds)}, std::move(token));
  // The status alone is not enough: a network with a login page may answer any address
  // successfully, but with its own text.
  co_return response.IsSuccess() && base::HasInAnyCase(response.body, settings.expectedResponse);
}

}  // namespace sdk
