/*
 * Prepares a module for the signed-in player and ties that work to the player's session. OnSignIn
 * stores the session and tells the caller whether to prepare automatically; RunOrJoinAsync passes
 * the run sequence through the in-flight guard and lets the recorder keep its outcome.
 * OnLocalDataResetAsync drops the outcomes and, if the automatic flag is on, prepares again. The
 * runs share ownership of the state, so it outlasts the coordinator if a run is still going.
 */
#include "server/liveops/PostAuthInitCoordinator.h"

#include <atomic>
#include <mutex>

#include "base/Letters.h"
#include "base/Log.h"
#include "server/core/calls/InFlightTaskGuard.h"

namespace server {

struct PostAuthInitCoordinator::State {
  RunSequence runSequence;
  AnnouncedScopeLookup announcedScope;
  LogWarning logWarning;
  InFlightTaskGuard runs;
  PostAuthInitRecorder recorder;
  std::atomic<bool> autoInitializeOnAuth = false;
  // A run copies `resets` into `resetsAtLatestRun` when it begins. A value below a reset's own
  // number shows that the run began before that reset.
  std::atomic<std::int64_t> resets = 0, resetsAtLatestRun = 0;

  std::mutex mutex;  // guards the session; the recorder's lock may be taken while it is held
  std::string userId;
  base::CancellationToken session;
  base::CancellationSource unannounced;  // limits runs that began without a known session

  // Replaces `unannounced` without cancelling the old source. The caller must copy that source
  // first and pass it to End after unlocking.
  void StartSession(const std::string& newUser, base::CancellationToken newSession) {  // call with the lock held
    recorder.Forget();
    userId = newUser;
    session = std::move(newSession);
    unannounced = {};
  }

  // Cancelling can run callbacks, and one that needed `mutex` would deadlock if the lock were
  // held. What they throw is logged, so that the sign-in or shutdown still completes.
  void End(const base::CancellationSource& old) const {  // call without the lock
    try {
      old.Cancel();
    } catch (...) {
      logWarning("A post-auth run's cancellation callback threw: " + base::Describe(std::current_exception()));
    }
  }

  base::CancellationToken SessionTokenFor(const std::string& user) {
    {
      const std::lock_guard lock(mutex);
      if (user == userId) return session;
    }
    const auto scope = announcedScope ? announcedScope(user) : std::nullopt;
    base::CancellationSource old;
    {
      const std::lock_guard lock(mutex);
      // The lookup ran without the lock, so a sign-in may have set the session in the meantime.
      if (user == userId) return session;
      // A lookup does not replace another signed-in user. The run gets the unannounced token
      // instead, which is cancelled when the next session starts or on Reset.
      if (!scope || scope->IsCancelled() || !userId.empty()) return unannounced.Token();
      old = unannounced;
      StartSession(user, *scope);
    }
    End(old);
    return *scope;
  }
};

PostAuthInitCoordinator::PostAuthInitCoordinator(RunSequence runSequence, AnnouncedScopeLookup announcedScope,
                                                 LogWarning logWarning)
    : state_(std::make_shared<State>()) {
  if (!runSequence) throw base::ArgumentNullError("runSequence");
  state_->runSequence = std::move(runSequence);
  state_->announcedScope = std::move(announcedScope);
  state_->logWarning =
      logWarning ? std::move(logWarning) : [](const std::string& text) { base::LogWarning("{}", text); };
}

void PostAuthInitCoordinator::SetAutoInitializeOnAuth(bool isOn) { state_->autoInitializeOnAuth = isOn; }

bool PostAuthInitCoordinator::OnSignIn(const std::string& userId, const base::CancellationToken& sessionToken) {
  base::CancellationSource old;
  {
    const std::lock_guard lock(state_->mutex);
    // Repeating a sign-in with the same live token keeps the recorded results. A cancelled token
    // counts as a new session.
    const bool isSame = userId == state_->userId && sessionToken == state_->session && !sessionToken.IsCancelled();
    if (!isSame) {
      old = state_->unannounced;
      state_->StartSession(userId, sessionToken);
    }
  }
  state_->End(old);
  return state_->autoInitializeOnAuth;
}

base::SharedTask<> PostAuthInitCoordinator::RunOrJoinAsync(std::string userId, base::CancellationToken token) {
  if (base::IsBlank(userId)) {
    return base::FailedTask(std::make_exception_ptr(base::ArgumentError("A non-empty user id is required.", "userId")));
  }
  return state_->runs.RunOrJoin(userId, token, [state = state_, userId, token] {
    // This is inside the callback so that joining a run leaves the number alone. It is read before
    // the sequence starts, so a later reset has a higher number.
    state->resetsAtLatestRun = state->resets.load();
    const auto run = [state, userId, token] { return state->runSequence(userId, token); };
    return state->recorder.RunAsync(userId, run, token);
  });
}

base::FreeTask<> PostAuthInitCoordinator::OnLocalDataResetAsync(std::string userId) {
  if (base::IsBlank(userId)) co_return;
  const std::int64_t reset = ++state_->resets;
  state_->recorder.Forget();
  if (!state_->autoInitializeOnAuth) co_return;
  const base::CancellationToken token = state_->SessionTokenFor(userId);
  // Example: this reset is number 5 and the first pass joins a run that began at 4. As 4 >= 5 is
  // false, a second pass follows; a run begun then stores 5, which ends the loop.
  for (int pass = 0; pass < 2 && !token.IsCancelled(); ++pass) {
    const auto run = co_await base::Settled(RunOrJoinAsync(userId, token));
    if (run.WasCancelled()) co_return;
    if (run.HasFailed()) {
      state_->logWarning("The post-auth run after a local data reset failed: " + base::Describe(run.Failure()));
      co_return;
    }
    // Run once more if the call has joined a run from before the reset, unless the module has shut down in the
    // meantime.
    if (state_->resetsAtLatestRun >= reset || !state_->autoInitializeOnAuth) co_return;
  }
}

// Cancels the unannounced source but not the session token, which came from outside. `resets`
// keeps its count, so a data reset that is still waiting compares valid numbers.
void PostAuthInitCoordinator::Reset() {
  base::CancellationSource old;
  {
    const std::lock_guard lock(state_->mutex);
    old = state_->unannounced;
    state_->userId.clear();
    state_->session = {};
    state_->unannounced = {};
  }
  state_->runs.Reset();
  state_->recorder.Reset();
  state_->autoInitializeOnAuth = false;
  state_->End(old);
}

std::optional<PostAuthInitResult> PostAuthInitCoordinator::ResultFor(const std::string& userId) const {
  return state_->recorder.ResultFor(userId);
}

bool PostAuthInitCoordinator::IsReadyFor(const std::string& userId) const {
  return state_->recorder.IsReadyFor(userId);
}

}  // namespace server
