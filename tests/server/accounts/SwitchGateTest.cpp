// Changes of the player that follow the platform's account, together with other operations on the account.
#include <gtest/gtest.h>

#include "base/Log.h"
#include "base/Time.h"
#include "server/accounts/platform/PlatformAccountSwitchAccountCallGuard.h"
#include "server/auth/PostAuthenticationHandlerScope.h"
#include "tests/base/support/FakeTime.h"

using namespace server;

namespace {
using Phase = PlatformAccountSwitchPhase;
using Waiter = PlatformAccountSwitchWaiter;

// Drives the gate through the phases of a player change and checks how long other account
// operations wait at it and whether they are admitted. Begin brings the shared gate to a phase;
// the test then has to end it, with Exit for PreDevice and DeviceId and with `announced` for
// Announcing. The clock is simulated, so waits of several seconds can be measured closely. The
// last test puts the call guard in front of this gate.
struct SwitchGate : testing::Test {
  // Brings a change to this phase.
  void Begin(Phase phase) {
    time.Finish(gate->EnterAsync({}));
    if (phase == Phase::PreDevice) return;
    EXPECT_TRUE(gate->TryEnterDeviceId());
    if (phase == Phase::DeviceId) return;
    gate->NoteInstalled();
    // The announcement starts before Exit, so the gate goes on to Announcing instead of becoming
    // idle.
    announced = gate->BeginAnnounce("new");
    gate->Exit();
  }
  FakeTime time;
  const base::LogCapture log;
  // The gate reads this through its callback; once it is false, a Logout waiter gets
  // InvalidOperation.
  bool isTeardown = true;
  const std::shared_ptr<PlatformAccountSwitchIdleGate> gate =
      std::make_shared<PlatformAccountSwitchIdleGate>([this] { return isTeardown; });
  std::function<void()> announced;
};

TEST_F(SwitchGate, EachOperationWaitsAccordingToThePhase) {
  // Stands for a wait without a limit of its own, well past the 5 seconds of other rows. Exit ends
  // it after this time, so the same number serves as the expected duration.
  constexpr double forever = 100;
  struct Case {
    Phase phase;
    Waiter waiter;
    double seconds;
    bool isAdmitted;
  };
  const Case cases[] = {
      {Phase::Idle, Waiter::Logout, 0, true},
      {Phase::Idle, Waiter::AccountCall, 0, true},
      {Phase::PreDevice, Waiter::Logout, 5, true},
      {Phase::PreDevice, Waiter::Deletion, 5, true},
      {Phase::PreDevice, Waiter::LogoutCheck, 5, true},
      {Phase::PreDevice, Waiter::AccountCall, 5, false},
      {Phase::DeviceId, Waiter::Logout, forever, true},
      {Phase::DeviceId, Waiter::Deletion, forever, true},
      {Phase::DeviceId, Waiter::LogoutCheck, forever, true},
      {Phase::DeviceId, Waiter::AccountCall, forever, true},
      {Phase::Announcing, Waiter::Logout, 5, true},
      {Phase::Announcing, Waiter::Deletion, 5, false},
      {Phase::Announcing, Waiter::LogoutCheck, 0, true},
      {Phase::Announcing, Waiter::AccountCall, 5, false},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(testing::Message() << static_cast<int>(one.phase) << " " << static_cast<int>(one.waiter));
    if (one.phase != Phase::Idle) Begin(one.phase);
    const double begun = base::Uptime();
    const base::SharedTask<bool> waiting = gate->AdmitAsync(one.waiter);
    // Runs what is due without moving the clock, so only an answer given at once has ended here.
    time.Pass(0);
    EXPECT_EQ(waiting.HasEnded(), one.seconds == 0);
    if (one.seconds == forever) {
      time.Pass(forever);
      EXPECT_FALSE(waiting.HasEnded());
      gate->Exit();
      time.Pass(0);
    }
    EXPECT_EQ(time.Finish(waiting), one.isAdmitted);
    EXPECT_NEAR(base::Uptime() - begun, one.seconds, 0.001);
    // The cases share one gate. A change still in PreDevice or Announcing has to be ended here,
    // while the DeviceId one has already left above.
    if (one.phase == Phase::PreDevice) gate->Exit();
    if (one.phase == Phase::Announcing) announced();
    EXPECT_TRUE(gate->IsIdle());
  }
}

TEST_F(SwitchGate, ASecondSwitchAndALogoutWaitForTheirTurn) {
  Begin(Phase::DeviceId);
  const auto second = gate->EnterAsync({});
  const auto call = gate->AdmitAsync(Waiter::AccountCall), logout = gate->AdmitAsync(Waiter::Logout);
  time.Pass(20);
  EXPECT_FALSE(second.HasEnded());
  gate->Exit();
  time.Finish(second);
  EXPECT_FALSE(time.Finish(call));  // the second one is not that far
  EXPECT_FALSE(logout.HasEnded());
  gate->Exit();
  EXPECT_TRUE(time.Finish(logout));

  Begin(Phase::PreDevice);  // a cancelled turn has no effect
  const base::CancellationSource stop;
  const auto third = gate->EnterAsync(stop.Token());
  stop.Cancel();
  EXPECT_THROW(time.Finish(third), base::Cancelled);
  // One Exit is enough, as the cancelled third change no longer holds a place in the queue.
  gate->Exit();
  EXPECT_TRUE(gate->IsIdle());
}

TEST_F(SwitchGate, ACancelledWaitReturnsFalse) {
  Begin(Phase::DeviceId);
  const base::CancellationSource stop;
  const auto waiting = gate->AdmitAsync(Waiter::LogoutCheck, stop.Token());
  time.Pass(7);
  stop.Cancel();
  // Unlike EnterAsync, a cancelled AdmitAsync gives a result instead of throwing.
  EXPECT_FALSE(time.Finish(waiting));
  EXPECT_TRUE(log.Has("The teardown stopped waiting"));
  isTeardown = false;
  EXPECT_THROW((void)gate->AdmitAsync(Waiter::Logout), base::InvalidOperation);
  gate->Exit();
}

TEST_F(SwitchGate, AHandlerOfTheAnnouncementDoesNotWaitForItsOwnEnd) {
  Begin(Phase::Announcing);
  EXPECT_TRUE(gate->HasUnannouncedPlayer());
  base::SharedTask<bool> his, anothers;
  {
    // The scope names the player being announced, so this caller counts as one of the
    // announcement's handlers. It is refused at once, because the announcement cannot end before
    // its handlers do; a handler for another player waits as usual.
    const auto inside = PostAuthenticationHandlerScope::Enter("new");
    his = gate->AdmitAsync(Waiter::AccountCall);
  }
  {
    const auto inside = PostAuthenticationHandlerScope::Enter("another");
    anothers = gate->AdmitAsync(Waiter::AccountCall);
  }
  time.Pass(0);
  EXPECT_TRUE(his.HasEnded());
  EXPECT_FALSE(his.Result());
  announced();
  EXPECT_TRUE(time.Finish(anothers));
  EXPECT_FALSE(gate->HasUnannouncedPlayer());
}

TEST_F(SwitchGate, NoSwitchUsesTheDeviceIdDuringAnAccountCall) {
  std::string known = "anna", signedIn = "anna";
  const auto guard =
      std::make_shared<PlatformAccountSwitchAccountCallGuard>(gate, [&] { return known; }, [&] { return signedIn; });
  const base::SharedCompletion<std::string> answer;
  const auto call = [&](base::CancellationToken token = {}) {
    return guard->RunAsync<std::string>(
        "The test", [&](const auto&) { return answer.Task(); }, "refused", "cancelled", token);
  };
  const auto first = call();
  EXPECT_THROW(gate->TryEnterDeviceId(), base::InvalidOperation);  // out of turn, whichever call is made
  time.Finish(gate->EnterAsync({}));
  // The account call is still running, so the change stays in PreDevice until the answer arrives.
  EXPECT_FALSE(gate->TryEnterDeviceId());
  EXPECT_THROW(gate->NoteInstalled(), base::InvalidOperation);
  answer.TrySucceed("linked");
  EXPECT_EQ(time.Finish(first), "linked");
  EXPECT_TRUE(gate->TryEnterDeviceId());

  const auto second = call();  // the player changes while this waits
  const base::CancellationSource stop;
  const auto third = call(stop.Token());
  stop.Cancel();
  EXPECT_EQ(time.Finish(third), "cancelled");
  // `answer` is already complete, so the text "refused" shows that the call was turned away when
  // its wait ended: it began with anna and now finds ben.
  signedIn = "ben";
  gate->Exit();
  EXPECT_EQ(time.Finish(second), "refused");
  EXPECT_FALSE(gate->IsAccountCallHeld());
}
}  // namespace
