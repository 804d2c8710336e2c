/*
 * Tracks a platform account switch through its phases and holds back logouts, deletions and
 * account calls meanwhile. The switch moves phase_ forward and completes three signals: noSwitch_
 * when no switch is left, runEnded_ when one run is over, announced_ when the game knows the
 * player. AdmitAsync waits for the run and then for the announce, which can outlast Exit. mutex_
 * guards the phase, the count and the signals, and is released before a signal is completed.
 */
#include "server/accounts/platform/PlatformAccountSwitchIdleGate.h"

#include "base/Errors.h"
#include "base/Text.h"
#include "server/auth/PostAuthenticationHandlerScope.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
namespace {
using Phase = PlatformAccountSwitchPhase;
using Waiter = PlatformAccountSwitchWaiter;
using Rules = PlatformAccountSwitchPhaseRules;
constexpr auto tag = "PlatformAccountSwitch";

double Seconds(std::int64_t milliseconds) { return static_cast<double>(milliseconds) / 1000; }

std::string Who(Waiter waiter) { return waiter == Waiter::AccountCall ? "The account call" : "The teardown"; }

const char* PastPreDevice(Waiter waiter) {
  if (waiter == Waiter::LogoutCheck) return "the logout checks the account and waits again under its block";
  if (waiter == Waiter::AccountCall) return "the account call is refused";
  return "the teardown proceeds and its block makes the switch refuse at its next check";
}
}  // namespace

PlatformAccountSwitchIdleGate::PlatformAccountSwitchIdleGate(std::function<bool()> isTeardownBlockHeld)
    : isTeardownBlockHeld_(base::Given(std::move(isTeardownBlockHeld), "teardownBlockHeld")) {
  for (const auto& completion : {noSwitch_, runEnded_, announced_}) completion.TrySucceed();
}

bool PlatformAccountSwitchIdleGate::IsIdle() const {
  const std::lock_guard lock(mutex_);
  return inFlight_ == 0 && announced_.Task().HasEnded();
}
// BeginAnnounce replaces announced_ while isInstalled_ is still set, and Exit clears the flag
// later, so the answer stays true without a gap until the announce is completed.
bool PlatformAccountSwitchIdleGate::HasUnannouncedPlayer() const {
  const std::lock_guard lock(mutex_);
  return isInstalled_ || !announced_.Task().HasEnded();
}

// ---- the switch ----

base::SharedTask<> PlatformAccountSwitchIdleGate::EnterAsync(Token token) {
  {
    const std::lock_guard lock(mutex_);
    // Counted before the wait for a turn, so a queued switch keeps the gate busy. Later switches
    // share the noSwitch_ of the first, which therefore ends when the whole queue is gone.
    if (inFlight_++ == 0) noSwitch_ = base::SharedCompletion<>();
  }
  const auto turn = co_await base::Settled(oneAtATime_.Enter(token));
  // A failed or cancelled wait got no turn: the count is taken back here, and Result then throws
  // to the caller.
  if (!turn.HasSucceeded()) Leave();
  turn.Result();
  const std::lock_guard lock(mutex_);
  runEnded_ = base::SharedCompletion<>();
  phase_ = Phase::PreDevice;
}

// Call with mutex_ held. Three names are enough because phase_ is never set to Announcing; that
// phase exists as a pending announced_.
void PlatformAccountSwitchIdleGate::Require(Phase phase, const char* refusal) const {
  constexpr const char* names[] = {"Idle", "PreDevice", "DeviceId"};
  if (phase_ != phase) throw base::InvalidOperation(base::Format(refusal, names[static_cast<int>(phase_)]));
}

bool PlatformAccountSwitchIdleGate::TryEnterDeviceId() {
  {
    const std::lock_guard lock(mutex_);
    Require(Phase::PreDevice, "A platform account switch enters its device id from {}, not PreDevice.");
  }
  // mutex_ was released above because the mutex of accountCalls_ must be locked first and mutex_
  // second, as in this callback. On false the phase stays PreDevice.
  return accountCalls_->TryWhileNoneHeld([this] {
    const std::lock_guard lock(mutex_);
    phase_ = Phase::DeviceId;
  });
}

void PlatformAccountSwitchIdleGate::NoteInstalled() {
  const std::lock_guard lock(mutex_);
  Require(Phase::DeviceId, "A platform account switch installs its player from {}, not DeviceId.");
  isInstalled_ = true;
}

std::function<void()> PlatformAccountSwitchIdleGate::BeginAnnounce(std::string newUserId) {
  const std::lock_guard lock(mutex_);
  Require(Phase::DeviceId, "A platform account switch announces from {}, not DeviceId.");
  announced_ = base::SharedCompletion<>();
  announcingUserId_ = std::move(newUserId);
  // Captures the signal of this announce instead of the gate, so it still completes the right one
  // after a later switch has renewed announced_.
  return [announced = announced_] { announced.TrySucceed(); };
}

void PlatformAccountSwitchIdleGate::Exit() {
  base::SharedCompletion<> runEnded;
  {
    const std::lock_guard lock(mutex_);
    // Copied before the semaphore is left, since the next switch may then renew runEnded_, and
    // completing that one would report its run as over too early. Leave copies noSwitch_ for the
    // same reason.
    runEnded = runEnded_;
    phase_ = Phase::Idle;
    isInstalled_ = false;
  }
  oneAtATime_.Leave();
  runEnded.TrySucceed();
  Leave();
}

void PlatformAccountSwitchIdleGate::Leave() {
  base::SharedCompletion<> noSwitch;
  {
    const std::lock_guard lock(mutex_);
    if (--inFlight_ > 0) return;
    noSwitch = noSwitch_;
  }
  noSwitch.TrySucceed();
}

// ---- other work ----

base::SharedTask<bool> PlatformAccountSwitchIdleGate::AdmitAsync(Waiter waiter, Token token, std::int64_t budget) {
  if (Rules::HoldsDeviceAuthBlock(waiter) && !isTeardownBlockHeld_()) {
    throw base::InvalidOperation(
        base::Format("A {} waits on a platform account switch only once it holds its device-auth block.",
                     waiter == Waiter::Logout ? "Logout" : "Deletion"));
  }
  return WaitAsync(waiter, std::move(token), budget);
}

base::FreeTask<bool> PlatformAccountSwitchIdleGate::WaitAsync(Waiter waiter, Token token, std::int64_t budget) {
  if (IsIdle()) co_return true;
  base::SharedTask<bool> waiting = WaitForRunAsync(waiter, token, budget);
  co_await base::Settled(waiting);
  if (waiting.HasSucceeded() && waiting.Result()) {
    waiting = WaitForAnnounceAsync(waiter, token, budget);
    co_await base::Settled(waiting);
  }
  // Only a cancellation by the caller's own token becomes false. Result throws other failures, and
  // also a cancellation that came from elsewhere.
  if (!waiting.WasCancelled() || !token.IsCancelled()) co_return waiting.Result();
  NakamaLogger::Auth().InfoTag(tag, "{} stopped waiting for the platform account switch: its token was cancelled.",
                               Who(waiter));
  co_return false;
}

base::FreeTask<bool> PlatformAccountSwitchIdleGate::WaitForRunAsync(Waiter waiter, Token token, std::int64_t budget) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  for (;;) {
    base::SharedTask<> noSwitch, runEnded;
    Phase phase = Phase::Idle;
    {
      const std::lock_guard lock(mutex_);
      noSwitch = noSwitch_.Task();
    }
    if (co_await base::EndsWithin(noSwitch, budget, token)) co_return true;
    {
      const std::lock_guard lock(mutex_);
      runEnded = runEnded_.Task();
      phase = phase_;
    }
    // Idle is possible here too, when a queued switch has not begun its run; it is treated like
    // PreDevice.
    if (phase != Phase::DeviceId) {
      if (noSwitch.HasEnded()) co_return true;
      log.InfoTag(tag, "A platform account switch is still before its device id after {} s; {}.", Seconds(budget),
                  PastPreDevice(waiter));
      co_return Rules::RuleFor(Phase::PreDevice, waiter) == PlatformAccountSwitchWait::WaitOneBudgetThenProceed;
    }
    log.InfoTag(tag, "A platform account switch is still at its device id after {} s; t{} waits for it.",
                Seconds(budget), Who(waiter).substr(1));
    const bool isTeardown = Rules::HoldsDeviceAuthBlock(waiter);
    // The budget no longer applies at the device id. A teardown waits for the whole queue and
    // proceeds. Other waiters wait for this run and loop, which gives a queued switch a budget of
    // its own: with 5000 ms, an account call is refused if that one is still in PreDevice 5 s
    // later.
    co_await base::UnlessCancelled(isTeardown ? noSwitch : runEnded, token);
    if (isTeardown) co_return true;
  }
}

base::FreeTask<bool> PlatformAccountSwitchIdleGate::WaitForAnnounceAsync(Waiter waiter, Token token,
                                                                         std::int64_t budget) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const PlatformAccountSwitchWait rule = Rules::RuleFor(Phase::Announcing, waiter);
  base::SharedTask<> announced;
  std::string userId;
  {
    const std::lock_guard lock(mutex_);
    announced = announced_.Task();
    userId = announcingUserId_;
  }
  if (announced.HasEnded() || rule == PlatformAccountSwitchWait::Proceed) co_return true;
  // The announce waits for its handlers, so a handler that waited here for the announce would hold
  // up both until the budget ran out.
  if (waiter == Waiter::AccountCall && PostAuthenticationHandlerScope::AnnouncedUserId() == userId) {
    log.WarnTag(tag,
                "{} was called from a post-authentication handler of a platform account switch's announce, which waits "
                "for that handler; refused.",
                Who(waiter));
    co_return false;
  }
  if (co_await base::EndsWithin(announced, budget, token)) co_return true;
  log.WarnTag(tag, "A platform account switch is still announcing after {} s.", Seconds(budget));
  // After 5000 ms, for instance, a Logout gets true here, while a Deletion or an account call gets
  // false.
  co_return rule == PlatformAccountSwitchWait::WaitOneBudgetThenProceed;
}

}  // namespace server
