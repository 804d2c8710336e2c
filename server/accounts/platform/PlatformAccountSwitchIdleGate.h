#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <string>

#include "base/SharedSemaphore.h"
#include "server/accounts/platform/PlatformAccountCallHolds.h"
#include "server/accounts/platform/PlatformAccountSwitchPhaseRules.h"

namespace server {

// Keeps a change of the player, which follows the platform's account, apart from everything else that is done with the
// account. From any thread.
//
//   the change:  EnterAsync -> TryEnterDeviceId -> NoteInstalled -> BeginAnnounce -> Exit
//   the others:  if (!co_await gate->AdmitAsync(PlatformAccountSwitchWaiter::AccountCall, token)) co_return refused;
class PlatformAccountSwitchIdleGate : public std::enable_shared_from_this<PlatformAccountSwitchIdleGate> {
 public:
  using Phase = PlatformAccountSwitchPhase;
  using Waiter = PlatformAccountSwitchWaiter;
  using Token = base::CancellationToken;
  // Asked whether a logout or deletion has blocked signing in by device.
  explicit PlatformAccountSwitchIdleGate(std::function<bool()> isTeardownBlockHeld);

  // ---- for the change itself; out of order they throw base::InvalidOperation ----
  base::SharedTask<> EnterAsync(Token token);  // one at a time; Exit must follow unless it fails
  bool TryEnterDeviceId();                     // false while anybody holds an account call
  void NoteInstalled();
  std::function<void()> BeginAnnounce(std::string newUserId);  // call the answer when the game knows the player
  void Exit();

  // ---- for the others ----
  // Held from the beginning of a call that needs the same player to its end: no change touches the device meanwhile.
  std::shared_ptr<void> BeginAccountCall() { return accountCalls_->Hold(); }
  bool IsAccountCallHeld() const { return accountCalls_->IsAnyHeld(); }
  // True when it may go on: at once when there is no change; else after the budget or later, as the rules have it.
  // False when it is refused, and when its token was cancelled.
  static constexpr std::int64_t Budget = 5000;  // ms; a negative one never passes
  base::SharedTask<bool> AdmitAsync(Waiter waiter, Token token = {}, std::int64_t budget = Budget);

  bool IsIdle() const;
  bool HasUnannouncedPlayer() const;  // the session has a player of whom the game does not know

 private:
  base::SharedTask<bool> WaitAsync(Waiter waiter, Token token, std::int64_t budget);
  base::SharedTask<bool> WaitForRunAsync(Waiter waiter, Token token, std::int64_t budget);
  base::SharedTask<bool> WaitForAnnounceAsync(Waiter waiter, Token token, std::int64_t budget);
  void Require(Phase phase, const char* refusal) const;
  void Leave();

  const std::function<bool()> isTeardownBlockHeld_;
  const std::shared_ptr<PlatformAccountCallHolds> accountCalls_ = std::make_shared<PlatformAccountCallHolds>();
  base::SharedSemaphore oneAtATime_{1};

  mutable std::mutex mutex_;  // taken after the one of the calls
  Phase phase_ = Phase::Idle;
  int inFlight_ = 0;  // with those that wait for their turn
  bool isInstalled_ = false;
  base::SharedCompletion<> noSwitch_, runEnded_, announced_;
  std::string announcingUserId_;
};

}  // namespace server
