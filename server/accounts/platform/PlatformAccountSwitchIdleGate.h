#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <string>

#include "base/SharedSemaphore.h"
#include "server/accounts/platform/PlatformAccountCallHolds.h"
#include "server/accounts/platform/PlatformAccountSwitchPhaseRules.h"

namespace server {

// If another person signs in on the phone, the game may switch to that person's account. This gate keeps such a switch
// and other work on the account apart: one of them waits or is refused. Thread-safe.
//
//   the switch:  EnterAsync -> TryEnterDeviceId -> NoteInstalled -> BeginAnnounce -> Exit
//   other work:  if (!co_await gate->AdmitAsync(PlatformAccountSwitchWaiter::AccountCall, token)) co_return refused;
class PlatformAccountSwitchIdleGate : public std::enable_shared_from_this<PlatformAccountSwitchIdleGate> {
 public:
  using Phase = PlatformAccountSwitchPhase;
  using Waiter = PlatformAccountSwitchWaiter;
  using Token = base::CancellationToken;
  // The callback returns true while a logout or a deletion blocks signing in by device.
  explicit PlatformAccountSwitchIdleGate(std::function<bool()> isTeardownBlockHeld);

  // ---- for the switch itself; out of order they throw base::InvalidOperation ----
  // Waits until no other switch runs; call Exit afterwards, unless this fails.
  base::SharedTask<> EnterAsync(Token token);
  // Call before moving the device to the new account. Returns false while an account call is held.
  bool TryEnterDeviceId();
  void NoteInstalled();  // call just before the new player's session is installed
  // Call the returned function when the game knows the player.
  std::function<void()> BeginAnnounce(std::string newUserId);
  void Exit();

  // ---- for other work ----
  // Keep the returned object during a call in which the player must not change. No switch moves the device until
  // the object is destroyed.
  std::shared_ptr<void> BeginAccountCall() { return accountCalls_->Hold(); }
  bool IsAccountCallHeld() const { return accountCalls_->IsAnyHeld(); }
  // Waits until a running switch has ended or the budget is used up, as PlatformAccountSwitchPhaseRules says. Returns
  // true if the work may go on, and false if it is refused or its token is cancelled.
  static constexpr std::int64_t Budget = 5000;  // ms; a negative budget never ends
  base::SharedTask<bool> AdmitAsync(Waiter waiter, Token token = {}, std::int64_t budget = Budget);

  bool IsIdle() const;
  bool HasUnannouncedPlayer() const;  // the session belongs to a player that the game does not know yet

 private:
  base::FreeTask<bool> WaitAsync(Waiter waiter, Token token, std::int64_t budget);
  base::FreeTask<bool> WaitForRunAsync(Waiter waiter, Token token, std::int64_t budget);
  base::FreeTask<bool> WaitForAnnounceAsync(Waiter waiter, Token token, std::int64_t budget);
  void Require(Phase phase, const char* refusal) const;
  void Leave();

  const std::function<bool()> isTeardownBlockHeld_;
  const std::shared_ptr<PlatformAccountCallHolds> accountCalls_ = std::make_shared<PlatformAccountCallHolds>();
  base::SharedSemaphore oneAtATime_{1};

  mutable std::mutex mutex_;  // locked after the mutex of `accountCalls_`
  Phase phase_ = Phase::Idle;
  int inFlight_ = 0;  // switches, including those that wait for their turn
  bool isInstalled_ = false;
  base::SharedCompletion<> noSwitch_, runEnded_, announced_;
  std::string announcingUserId_;
};

}  // namespace server
