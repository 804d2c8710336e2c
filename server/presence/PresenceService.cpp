#include "server/presence/PresenceService.h"

#include "sdk/core/AsyncExtensions.h"

namespace server {

static PresenceRef Simply(PresenceStatus status) {
  return std::make_shared<const PlayerPresence>(PlayerPresence{.Status = status});
}

void PresenceService::Start(INakamaApiEvents& events) {
  const auto current = [weak = weak_from_this()] {
    const auto self = weak.lock();
    return self ? self->CurrentPresence() : Simply(PresenceStatus::Offline);
  };
  transport_ =
      std::make_shared<PresenceTransportRunner>(needs_.client, needs_.settings->presenceMode, current, friends_);
  const auto self = shared_from_this();
  events.OnAuthenticationCompleted().Add<&PresenceService::OnAuthenticationCompleted>(self);
  events.OnPreLogout().Add<&PresenceService::OnPreLogout>(self);
  events.OnLogout().Add<&PresenceService::OnLogout>(self);
  if (!needs_.settings->sendOfflineWhenBackgrounded) return;
  pause_ = needs_.lifecycleService->OnApplicationPauseEvent.Add([this](bool isPaused) { OnPause(isPaused); });
}

PresenceRef PresenceService::CurrentPresence() const {
  const std::lock_guard lock(mutex_);
  return Simply(isInBackground_ ? PresenceStatus::Offline : PresenceStatus::Online);
}

// ---- coming ----

void PresenceService::OnAuthenticationCompleted(std::string userId, bool) {
  const base::SharedTask<> previous = StopRun();
  transport_->Begin(needs_.identityService->GetInstallationId());
  base::CancellationToken token;
  {
    const std::lock_guard lock(mutex_);
    isAuthenticated_ = true;
    isInBackground_ = needs_.settings->sendOfflineWhenBackgrounded && needs_.lifecycleService->PauseState();
    stop_ = base::CancellationSource();
    token = stop_.Token();
  }
  const base::SharedTask<> run = RunAsync(previous, std::move(userId), token);
  const std::lock_guard lock(mutex_);
  run_ = run;
}

base::SharedTask<> PresenceService::RunAsync(base::SharedTask<> previous, std::string userId,
                                             base::CancellationToken token) {
  co_await base::Settled(previous).Anywhere();
  if (token.IsCancelled()) co_return;
  bool isSame = false;
  {
    const std::lock_guard lock(mutex_);
    isSame = friendsOf_ == userId;
    friendsOf_ = userId;
  }
  isSame ? friends_->MarkStale() : friends_->Reset();
  co_await transport_->RunAsync(token).Anywhere();
}

// ---- going ----

base::SharedTask<> PresenceService::StopRun() {
  base::CancellationSource stop;
  base::SharedTask<> run;
  {
    const std::lock_guard lock(mutex_);
    stop = stop_;
    run = run_;
  }
  stop.Cancel();
  return run ? base::Settled(run) : base::AllOf({});
}

base::SharedTask<> PresenceService::OnPreLogout(base::CancellationToken token) {
  {
    const std::lock_guard lock(mutex_);
    if (!std::exchange(isAuthenticated_, false)) co_return;
  }
  co_await StopRun().Anywhere();
  ForgetFriends();
  co_await transport_->PingAsync(Simply(PresenceStatus::Offline), token).Anywhere();
}

base::SharedTask<> PresenceService::OnLogout() {
  {
    const std::lock_guard lock(mutex_);
    isAuthenticated_ = false;
  }
  sdk::Forget(StopRun());
  ForgetFriends();
  co_return;
}

void PresenceService::ForgetFriends() {
  {
    const std::lock_guard lock(mutex_);
    friendsOf_.clear();
  }
  friends_->Reset();
}

void PresenceService::OnPause(bool isPaused) {
  {
    const std::lock_guard lock(mutex_);
    if (isInBackground_ == isPaused || !(isAuthenticated_ || isInBackground_)) return;
    isInBackground_ = isPaused;
    if (!isAuthenticated_) return;
  }
  if (!isPaused) return transport_->TellCurrent();
  goodBye_ = transport_->TellAsync(Simply(PresenceStatus::Offline));
  sdk::Forget(goodBye_);
}

base::SharedTask<> PresenceService::ShutdownAsync() {
  if (needs_.settings->sendOfflineWhenBackgrounded) OnPause(true);
  needs_.lifecycleService->OnApplicationPauseEvent.Remove(pause_);
  if (goodBye_) co_await base::Settled(goodBye_).Anywhere();  // the stream must not end before it
  co_await StopRun().Anywhere();
}

}  // namespace server
