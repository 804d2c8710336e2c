/*
 * Reports the signed-in player's presence from sign-in to sign-out. A sign-in cancels the former
 * run and starts a new one, which waits until the former has settled and then hands over to the
 * transport runner. The service's own pings pass one gate in turn, and a successful answer sets
 * the pause before the next one. The mutex guards the run, its cancellation source and the
 * followed user. Before a sign-out the run is stopped first, and then the offline report is sent.
 */
#include "server/presence/PresenceService.h"

#include <algorithm>

#include "base/Time.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/core/calls/ReadyClient.h"
#include "server/core/tracking/NakamaLogger.h"
#include "server/presence/PresenceKelEventTracker.h"

namespace server {
ENUM_NAMES(PresenceError, Success, NotReady, Cancelled, RequestFailed)

std::shared_ptr<PresenceService> PresenceService::Create(Needs needs) {
  const std::shared_ptr<PresenceService> service(new PresenceService(std::move(needs)));
  // Separate from the constructor because shared_from_this works only once a shared_ptr owns the
  // object.
  service->Wire();
  return service;
}

PresenceService::PresenceService(Needs needs) : needs_(std::move(needs)), startedAt_(base::Uptime()) {
  base::Given(needs_.client, "client");
  base::Given(needs_.identityService, "identityService");
  base::Given(needs_.apiEvents, "apiEvents");
  base::Given(needs_.settings, "settings");
}

void PresenceService::Wire() {
  const NakamaSettingsAsset& settings = *needs_.settings;
  const bool isOn = settings.enableAutoPresence;
  std::shared_ptr<IPresenceAnalytics> analytics = NoPresenceAnalytics::Instance();
  if (isOn) analytics = needs_.analytics ? needs_.analytics : std::make_shared<PresenceKelEventTracker>();
  if (isOn) streamSession_ = CreateStreamSession(settings.presenceMode, analytics);
  const auto self = shared_from_this();
  const std::weak_ptr<PresenceService> weak = self;
  // Holds the session itself and not the service, so it needs no check whether the service still
  // lives.
  const auto session = [session = streamSession_] { return session; };
  const auto ask = [weak](auto question) {  // for callbacks that may outlive this service
    return [weak, question] {
      const auto service = weak.lock();
      // Once the service is gone the answer is 0, which turns into false for the yes-or-no
      // questions.
      return service ? (*service.*question)() : 0;
    };
  };

  friends_ = std::make_shared<FriendsPresenceService>(std::make_shared<FriendsPresenceStore>(), [session] {
    if (session()) session()->RequestReconnect();
  });
  friendsDebugView_ =
      std::make_shared<FriendsPresenceDebugView>(friends_, session, ask(&PresenceService::IsBackgrounded));
  debugView_ = std::make_shared<PresenceDebugView>(
      isOn, settings.presenceMode,
      PresenceDebugView::Sources{.nextPingHintSeconds = ask(&PresenceService::NextPingHintSeconds),
                                 .session = session,
                                 .heartbeatBridging = ask(&PresenceService::IsBridging)});
  const auto runHeartbeat = [weak](Token token) {
    const auto service = weak.lock();
    return service ? service->RunHeartbeatAsync(std::move(token)) : base::AllOf({});
  };
  transport_ = std::make_shared<PresenceTransportRunner>(streamSession_, runHeartbeat, debugView_, analytics,
                                                         settings.presenceMode, ask(&PresenceService::Now));
  // With presence disabled the objects above still exist, so the getters and SendPresenceAsync
  // work, but no sign-in starts a run.
  if (!isOn) return;
  if (needs_.lifecycleService && settings.sendOfflineWhenBackgrounded) {
    // The callbacks may use this object: they are called on the main thread, where this object is destroyed.
    background_ = std::make_shared<PresenceBackgroundReporter>(
        needs_.lifecycleService, [this] { return isAuthenticated_.load(); }, session,
        [this] { return SendAsync(nullptr, RunToken()); });
    background_->Start();
  }
  needs_.apiEvents->OnAuthenticationCompleted().Add<&PresenceService::OnAuthenticationCompleted>(self);
  needs_.apiEvents->OnPreLogout().Add<&PresenceService::OnPreLogout>(self);
  needs_.apiEvents->OnLogout().Add<&PresenceService::OnLogout>(self);
}

std::shared_ptr<PresenceStreamSession> PresenceService::CreateStreamSession(
    PresenceMode mode, const std::shared_ptr<IPresenceAnalytics>& analytics) {
  if (mode != PresenceMode::Stream) return nullptr;
  const auto client = std::dynamic_pointer_cast<IPresenceStreamClient>(needs_.client);
  // The session gets a weak reference, since this service owns the session and a strong one would
  // keep both alive forever.
  if (client) return std::make_shared<PresenceStreamSession>(client, weak_from_this(), analytics);
  NakamaLogger::Presence().Warn(
      "Presence mode is Stream but the presence client can't open the stream; using the heartbeat.");
  return nullptr;
}

PresenceSnapshot PresenceService::CurrentSnapshot() const {
  // The stored snapshot stays untouched in the background, so it applies again on return. The
  // offline one is the same object each time, so a comparison by address finds no change.
  return IsBackgrounded() ? PresenceBackgroundReporter::OfflineSnapshot() : snapshot_.Get();
}

double PresenceService::Now() const { return ClockOverride ? ClockOverride() : base::Uptime() - startedAt_; }
base::FreeTask<> PresenceService::DelayAsync(double seconds, Token token) const {
  if (DelayAsyncOverride) return DelayAsyncOverride(seconds, std::move(token));
  return base::Delay(static_cast<std::int64_t>(seconds * 1000), std::move(token));
}

// ---- sign-in ----

void PresenceService::OnAuthenticationCompleted(std::string userId, bool) {
  if (isDisposed_) return;
  isAuthenticated_ = true;
  // Takes over the phone's pause state, so a sign-in in the background starts out as offline.
  if (background_) background_->OnLogin();
  // A new object although the status may be the same: snapshots are compared by address, so this
  // one counts as new data.
  snapshot_.Exchange(MakePresenceSnapshot(PresenceStatus::Online));
  nextPingHintSeconds_ = 0;
  // Cancels the former run without waiting here; the new run does the waiting.
  const base::SharedTask<> previous = StopRun();
  base::SharedTask<> run;
  {
    const std::lock_guard lock(mutex_);
    stop_ = base::CancellationSource();
    run = run_ = RunHeartbeatAfterAsync(previous, std::move(userId), stop_.Token());
  }
  sdk::Forget(run);
}

base::FreeTask<> PresenceService::RunHeartbeatAfterAsync(base::SharedTask<> previous, std::string userId, Token token) {
  co_await base::Yield();  // the caller holds the lock
  co_await base::Settled(previous);
  // Another sign-in or a sign-out may have cancelled this run while it waited for the previous
  // one.
  if (token.IsCancelled()) co_return;
  nextPingHintSeconds_ = 0;  // the previous run may just have received one
  FollowFriendsOf(userId);
  co_await transport_->RunAsync(token);
}

void PresenceService::FollowFriendsOf(const std::string& userId) {
  bool isSame = false;
  {
    const std::lock_guard lock(mutex_);
    // The same user signing in again without a sign-out between takes the OnStreamDown path.
    // Another user, or the empty id passed at sign-out, leads to Reset.
    isSame = !userId.empty() && friendsUserId_ == userId;
    friendsUserId_ = userId;
  }
  isSame ? friends_->OnStreamDown() : friends_->Reset();
}

void PresenceService::OnFriendsSnapshot(const FriendPresences& friends, int generation) {
  friends_->OnSnapshot(friends, generation);
}
void PresenceService::OnFriendsDelta(const FriendPresences& friends, int generation) {
  friends_->OnDelta(friends, generation);
}
base::FreeTask<> PresenceService::OnStreamDownAsync(Token token) {
  friends_->OnStreamDown();
  return transport_->OnStreamDownAsync(std::move(token));
}

// ---- sign-out ----

base::FreeTask<> PresenceService::StopRun() {
  // Copies both under the lock but cancels outside it, because cancelling may run code that takes
  // the mutex. It waits for the copied run, so a run started meanwhile is not waited for.
  base::CancellationSource stop;
  base::SharedTask<> run;
  {
    const std::lock_guard lock(mutex_);
    stop = stop_;
    run = run_;
  }
  stop.Cancel();
  co_await base::Settled(run);
}

PresenceService::Token PresenceService::RunToken() {
  const std::lock_guard lock(mutex_);
  return stop_.Token();
}

base::FreeTask<> PresenceService::OnPreLogout(Token token) {
  if (!isAuthenticated_.exchange(false) || isDisposed_) co_return;
  // Must come before the offline report, or a late ping of the run could show the player online
  // again.
  co_await StopRun();
  FollowFriendsOf("");
  // Uses the caller's token, as that of the run is already cancelled.
  co_await SendPresenceAsync(PresenceStatus::Offline, {}, token);
}

// Sends no offline report and doesn't wait for the run to end; OnPreLogout does both.
base::FreeTask<> PresenceService::OnLogout() {
  isAuthenticated_ = false;
  sdk::Forget(StopRun());
  FollowFriendsOf("");
  return base::AllOf({});
}

bool PresenceService::Detach() {
  // The exchange lets one caller through, so Dispose after ShutdownAsync does nothing more.
  if (isDisposed_.exchange(true)) return false;
  needs_.apiEvents->OnAuthenticationCompleted().Remove<&PresenceService::OnAuthenticationCompleted>(this);
  needs_.apiEvents->OnPreLogout().Remove<&PresenceService::OnPreLogout>(this);
  needs_.apiEvents->OnLogout().Remove<&PresenceService::OnLogout>(this);
  if (background_) background_->Dispose();
  return true;
}

void PresenceService::Dispose() {
  if (Detach()) sdk::Forget(StopRun());
}

base::FreeTask<> PresenceService::ShutdownAsync() {
  // Comes before Detach, which sets isDisposed_. If the game is already in the background, Enter
  // sends nothing new, and the farewell below is the report from that pause.
  if (background_ && !isDisposed_) background_->Enter();
  Detach();
  const base::AnySharedTask farewell = background_ ? background_->Farewell() : base::AnySharedTask();
  if (farewell) co_await base::Settled(farewell);  // the farewell needs the stream
  // Comes last also because a farewell sent as a ping runs under the token that this cancels.
  co_await StopRun();
}

// ---- the heartbeat ----

base::FreeTask<> PresenceService::RunHeartbeatAsync(Token token) {
  friends_->OnStreamDown();  // only the stream knows the friends
  while (!token.IsCancelled()) {
    // The result is not needed: after a failed ping the loop goes on with the next one after the
    // pause.
    co_await SendAsync(nullptr, token);
    if (token.IsCancelled()) co_return;
    const auto waiting = co_await base::Settled(DelayAsync(static_cast<double>(NextDelaySeconds()), token));
    if (waiting.WasCancelled()) co_return;
    waiting.Result();  // without a pause the server would get one ping after another
  }
}

// Returns the time until the next ping: a little less than the server expects.
std::int64_t PresenceService::NextDelaySeconds() const {
  constexpr std::int64_t usual = 20, margin = 2, longest = 60;
  const std::int64_t hint = nextPingHintSeconds_;
  // A hint of 30 gives 28 seconds, 1 gives 1, 90 gives 60, and 0 gives the usual 20.
  return hint < 1 ? usual : std::clamp<std::int64_t>(hint - margin, 1, longest);
}

base::FreeTask<PresenceService::Answer> PresenceService::SendPresenceAsync(PresenceStatus status,
                                                                           PresenceMetadata metadata, Token token) {
  return SendAsync(MakePresenceSnapshot(status, std::move(metadata)), std::move(token));
}

base::FreeTask<PresenceService::Answer> PresenceService::SendAsync(PresenceSnapshot snapshot, Token token) {
  const auto entering = co_await base::Settled(sendGate_.Enter(token));
  // The gate was not entered, so it must not be left either.
  if (entering.Failure()) co_return sdk::Error<PresenceError>(PresenceError::Cancelled, entering.Failure());
  // Settled holds back an exception until the gate is left; otherwise the gate would stay closed
  // to all later pings. Result then returns the answer or throws.
  const auto sending = co_await base::Settled(SendLockedAsync(std::move(snapshot), std::move(token)));
  sendGate_.Leave();
  co_return sending.Result();
}

base::FreeTask<PresenceService::Answer> PresenceService::SendLockedAsync(PresenceSnapshot snapshot, Token token) {
  // Chosen behind the gate, so a ping that had to wait reports the state of now and not that of
  // the call.
  if (!snapshot) snapshot = CurrentSnapshot();
  if (!IsReady()) {
    co_return sdk::Error<PresenceError>(PresenceError::NotReady, DescribeNotReady(typeid(IPresenceClient)));
  }
  const auto ping = [this, snapshot, token] {
    return needs_.client->PresencePingAsync(snapshot, InstallationId(), token);
  };
  const auto pinging = co_await base::Settled(sdk::InvokeAsync(ping));
  if (const std::exception_ptr error = pinging.Failure()) {
    // Checked before the warning, because a ping that fails after its run was stopped is nothing
    // to report.
    if (token.IsCancelled()) co_return sdk::Error<PresenceError>(PresenceError::Cancelled, error);
    NakamaLogger::Presence().Warn("Presence ping failed (best effort): {}", base::Describe(error));
    co_return sdk::Error<PresenceError>(PresenceError::RequestFailed, error);
  }
  const PresencePingResult result = pinging.Result();
  // Reached only on success, so a failed ping keeps the former hint.
  nextPingHintSeconds_ = result.NextPingInSeconds;
  debugView_->RecordAcked(snapshot, result.InstallationMutexStatus);
  co_return result;
}

}  // namespace server
