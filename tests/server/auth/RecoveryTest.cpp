// Replacing a session that the server rejects, while something else happens.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "base/MainThread.h"
#include "base/SharedTask.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "tests/server/support/TestDevice.h"

using namespace server;
using testing::ElementsAre;

namespace {
constexpr auto signIn = "nakama.api.Nakama/AuthenticateDevice";
constexpr auto refresh = "nakama.api.Nakama/SessionRefresh";

struct Recovery : testing::Test, TestDevice {
  Recovery() {
    Initialize();
    user = handler->UserId();
    handler->OnSessionRecoveryFailed().Add("test", [this](const std::string& reason) { failures.push_back(reason); });
  }
  SessionRef Other(const std::string& deviceId = "another device") {
    return std::make_shared<const Session>(accounts.SignIn(deviceId));
  }
  SessionRecoveryDebugPath Path() const { return handler->RecoveryDiagnostics()->Latest().LastPath; }
  std::string user;
  std::vector<std::string> failures;
};

TEST_F(Recovery, ALateRecoveryDoesNotUseTheNextPlayersTokens) {
  base::SharedTask<SessionRef> fresh;
  std::thread([&] { fresh = handler->EnsureFreshSessionAsync(); }).join();  // begins in the next frame
  const SessionRef next = Other();
  handler->ReplaceSession(next);
  EXPECT_FALSE(handler->RecoveryDiagnostics()->Latest().IsRecovering);
  EXPECT_EQ(time.Finish(fresh), next);
  EXPECT_EQ(Asked(refresh), 0u);
  EXPECT_EQ(handler->CurrentSession(), next);
  EXPECT_TRUE(failures.empty());
}

TEST_F(Recovery, NoDeviceSignInAfterABlockDuringItsWait) {
  accounts.ForgetRefreshTokens();
  standIn->Next(signIn, Fault::Slow(3));
  const auto earlier = handler->AuthenticateOnceWithDeviceIdAsync({});
  const auto fresh = handler->EnsureFreshSessionAsync();
  time.Pass(1);
  const auto block = handler->BlockDeviceAuthForPlatformAccountSwitch();
  EXPECT_EQ(time.Finish(fresh), nullptr);
  EXPECT_TRUE(earlier.HasSucceeded());
  EXPECT_EQ(Asked(signIn), 2u);  // by the first start and the earlier recovery
  EXPECT_EQ(Path(), SessionRecoveryDebugPath::Skipped);
  EXPECT_TRUE(failures.empty());
}

TEST_F(Recovery, NoDeviceSignInAfterABlockWhileSeveralCallsWait) {
  accounts.ForgetRefreshTokens();
  standIn->Next(signIn, Fault::Slow(3), 2);
  const base::CancellationSource stop;
  const auto first = handler->AuthenticateOnceWithDeviceIdAsync({});
  const auto second = handler->AuthenticateOnceWithDeviceIdAsync(stop.Token());
  const auto fresh = handler->EnsureFreshSessionAsync();
  time.Pass(4);
  EXPECT_TRUE(first.HasSucceeded());
  const std::size_t asked = Asked(signIn);
  const auto block = handler->BlockDeviceAuthForPlatformAccountSwitch();
  stop.Cancel();  // whichever of the two was first
  EXPECT_EQ(time.Finish(fresh), nullptr);
  EXPECT_EQ(Asked(signIn), asked);
  EXPECT_TRUE(failures.empty());
}

TEST_F(Recovery, ReportsWhyThereIsNoSession) {
  struct Case {
    std::function<void()> happens;
    const char *reason, *line;  // in the log; null if the reason is enough
  };
  const Case cases[] = {
      {[] { NakamaAutoAuthSuppress::SetSuppressed(true); }, "Auto-auth is suppressed until explicit login.", nullptr},
      {[&] { identity->deviceId = identity->formerId = ""; }, "Sticky Device Id is missing",
       "Session recovery device auth failed: Sticky Device Id is missing"},
      {[&] { standIn->Next(signIn, Fault::Refuse(StatusCode::Unavailable, "gone")); }, "gone",
       "Warning: NakamaLogger.Auth: Session recovery device auth failed: gone"}};
  accounts.ForgetRefreshTokens();
  for (const Case& one : cases) {
    failures.clear();
    const std::size_t before = log.text.size();
    one.happens();
    EXPECT_EQ(time.Finish(handler->EnsureFreshSessionAsync()), nullptr) << one.reason;
    EXPECT_THAT(failures, ElementsAre(one.reason));
    EXPECT_EQ(Path(), SessionRecoveryDebugPath::Failed);
    const std::string lines = log.text.substr(before);
    EXPECT_EQ(lines.find("Session recovery device") != lines.npos, one.line != nullptr) << lines;
    if (one.line) EXPECT_NE(lines.find(one.line), lines.npos) << lines;
    NakamaAutoAuthSuppress::SetSuppressed(false);
    identity->deviceId = identity->formerId = "device";
  }
  EXPECT_EQ(handler->UserId(), user);
}

TEST_F(Recovery, ReportsTheStatusOfARefusalWithoutText) {
  standIn->Next(refresh, Fault::Refuse(StatusCode::Internal, ""));
  EXPECT_EQ(time.Finish(handler->EnsureFreshSessionAsync()), nullptr);
  EXPECT_THAT(failures, ElementsAre("RpcError 13"));
  EXPECT_TRUE(log.Has("Session recovery refresh failed: RpcError 13"));
}

// The account may have been deleted on another device.
TEST_F(Recovery, SignsTheDeviceInIfTheAccountIsGoneButNotIfItIsBlocked) {
  using enum StatusCode;
  const struct {
    StatusCode code;
    const char* text;
    bool isGone;
  } cases[] = {{PermissionDenied, "User account banned.", false},
               {NotFound, "User account not found.", true},
               {PermissionDenied, "Account deleted", true}};
  for (const auto& [code, text, isGone] : cases) {
    standIn->Next(refresh, Fault::Refuse(code, text));
    EXPECT_EQ(time.Finish(handler->EnsureFreshSessionAsync()) != nullptr, isGone) << text;
    EXPECT_EQ(Path(), isGone ? SessionRecoveryDebugPath::DeviceAuthentication : SessionRecoveryDebugPath::Failed);
  }
}

TEST_F(Recovery, NoDeviceSignInWhileTheIdStoreIsNotReadable) {
  accounts.ForgetRefreshTokens();
  identity->isStickyIdReady = false;
  Launch();
  time.Finish(server->InitializeAsync({.host = "memory", .serverKey = "key"}));
  EXPECT_EQ(time.Finish(handler->EnsureFreshSessionAsync()), nullptr);
  EXPECT_EQ(handler->RecoveryDiagnostics()->Latest().LastFailure,
            "No platform authenticator for device-auth fallback.");
  EXPECT_FALSE(log.Has("trying device authentication"));
}

TEST_F(Recovery, BeginsInAFrameOrImmediatelyWithoutAMainThread) {
  const std::size_t asked = Asked(refresh);
  base::SharedTask<SessionRef> fresh;
  std::thread([&] { fresh = handler->EnsureFreshSessionAsync(); }).join();
  base::StepTasks(61);  // without a frame
  ASSERT_TRUE(fresh.HasEnded());
  EXPECT_EQ(fresh.Result(), nullptr);
  EXPECT_THAT(failures, ElementsAre("Session recovery was never dispatched within 60000ms; the target context is not "
                                    "pumping."));
  time.Pass(1);
  EXPECT_EQ(Asked(refresh), asked);

  base::MainThread::Abandon();
  fresh = handler->EnsureFreshSessionAsync();
  base::StepTasks(1);
  EXPECT_TRUE(fresh.HasEnded());
  base::MainThread::Adopt();
  EXPECT_EQ(time.Finish(fresh), handler->CurrentSession());
}

TEST_F(Recovery, CancellingOneWaiterDoesNotCancelTheRecovery) {
  standIn->Next(refresh, Fault::Slow(2));
  const base::CancellationSource stop;
  const auto hasty = handler->EnsureFreshSessionAsync(stop.Token()), patient = handler->EnsureFreshSessionAsync();
  time.Pass(1);
  stop.Cancel();
  time.Pass(0);
  EXPECT_TRUE(hasty.WasCancelled());
  EXPECT_FALSE(patient.HasEnded());
  const SessionRef fresh = time.Finish(patient);
  EXPECT_TRUE(fresh && fresh == handler->CurrentSession());
}

TEST_F(Recovery, ASubscriberMayRequestANewRecoveryAfterAFailure) {
  accounts.ForgetRefreshTokens();
  standIn->Next(signIn, Fault::Refuse(StatusCode::Unavailable, "gone"));
  base::SharedTask<SessionRef> again;
  handler->OnSessionRecoveryFailed().Add("stubborn", [&](const std::string&) {
    const std::size_t asked = Asked(signIn);
    again = handler->EnsureFreshSessionAsync();
    EXPECT_EQ(Asked(signIn), asked);  // other subscribers are told first
  });
  EXPECT_EQ(time.Finish(handler->EnsureFreshSessionAsync()), nullptr);
  EXPECT_EQ(time.Finish(again), handler->CurrentSession());
  EXPECT_EQ(failures.size(), 1u);
}

TEST_F(Recovery, ACallIsRepeatedOnlyWithTheCurrentSession) {
  const SessionRef session = handler->CurrentSession();
  std::vector<std::string> tokens;
  const auto start = [&](const std::string& token) { tokens.push_back(token); };
  EXPECT_TRUE(handler->TryStartSessionReplay(session, start));
  EXPECT_FALSE(handler->TryStartSessionReplay(session, [&](const std::string& token) {
    start(token);
    handler->Logout();
  }));
  for (const SessionRef& former : {session, SessionRef()}) EXPECT_FALSE(handler->TryStartSessionReplay(former, start));
  EXPECT_THAT(tokens, ElementsAre(session->Token, session->Token));
}

TEST_F(Recovery, ARecoveryToAnotherPlayerDuringTheStartIsASuccess) {
  const SessionRef former = Other();
  handler->ReplaceSession(former);
  standIn->Reject(former->Token);  // the account is gone
  accounts.ForgetRefreshTokens();
  Launch();
  handler->OnPostAuthentication().Add("reader", [this](const auto&...) {
    return base::AllOf({server->GetClient<IAccountClient>()->GetAccountAsync()});
  });
  const NakamaInitEventArgs result = Initialize();
  EXPECT_TRUE(result.IsSuccess()) << result.ErrorMessage;
  EXPECT_EQ(result.UserId, user);
  EXPECT_THAT(known, ElementsAre(user, user + " again"));
}

TEST_F(Recovery, ARecoveryToAnotherPlayerSurvivesAFailedCleanup) {
  handler->ReplaceSession(Other());
  accounts.ForgetRefreshTokens();
  identity->cannotForget = true;
  const SessionRef fresh = time.Finish(handler->EnsureFreshSessionAsync());
  ASSERT_TRUE(fresh);
  EXPECT_EQ(fresh, handler->CurrentSession());
  EXPECT_EQ(fresh->UserId, user);
  EXPECT_EQ(known.back(), user + " again");
  EXPECT_TRUE(log.Has("Clearing installation id after recovered user change failed"));
  EXPECT_TRUE(failures.empty());
}

// The device id alone would lead to another player.
TEST_F(Recovery, ARecoveryDuringAStartKeepsThePlayerSignedIn) {
  accounts.takesRefreshTokensOnce = true;
  const SessionRef former = Other();
  handler->ReplaceSession(former);
  const auto launch = [&] {
    Launch();
    time.Finish(server->InitializeAsync({.host = "memory", .serverKey = "key"}));
  };
  launch();  // the start uses the stored session while its refresh token is being used for another one
  standIn->Next(refresh, Fault::Slow(2));
  auto recovering = handler->EnsureFreshSessionAsync();
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_EQ(handler->CurrentSession()->Token, former->Token);
  SessionRef fresh = time.Finish(recovering);
  EXPECT_NE(fresh->Token, former->Token);
  EXPECT_EQ(handler->CurrentSession(), fresh);

  time.Pass(2 * 3600);
  launch();  // the recovery has begun first, while nobody was signed in
  standIn->Next(refresh, Fault::Slow(2));
  recovering = handler->EnsureFreshSessionAsync();
  auto starting = handler->InitializeAsync();
  fresh = time.Finish(recovering);
  EXPECT_TRUE(time.Finish(starting).IsSuccess());
  EXPECT_EQ(handler->CurrentSession(), fresh);
  EXPECT_EQ(keychain->GetString("nakama.token"), fresh->Token);

  handler->ReplaceSession(Other());
  time.Pass(2 * 3600);
  launch();  // the start has begun first
  const std::size_t asked = Asked(refresh);
  standIn->Next(refresh, Fault::Slow(2));
  starting = handler->InitializeAsync();
  time.Pass(1);
  EXPECT_EQ(time.Finish(handler->EnsureFreshSessionAsync()), handler->CurrentSession());
  EXPECT_EQ(Asked(refresh), asked + 1);
  EXPECT_EQ(handler->UserId(), former->UserId);
}

TEST_F(Recovery, ALateAuthenticationResultDoesNotReplaceANewerSession) {
  const auto process = [&](const SessionRef& session) {
    time.Finish(handler->ProcessAuthenticationResult(session, false, "", session));
  };
  const SessionRef first = Other();
  handler->ReplaceSession(first);
  const SessionRef renewed = time.Finish(handler->EnsureFreshSessionAsync());  // of the same player
  ASSERT_NE(renewed, first);
  EXPECT_EQ(known.size(), 1u);
  process(first);
  EXPECT_EQ(handler->CurrentSession(), renewed);
  EXPECT_EQ(known.back(), first->UserId);

  const SessionRef second = Other("a third device");
  handler->ReplaceSession(second);
  accounts.ForgetRefreshTokens();
  time.Finish(handler->EnsureFreshSessionAsync());  // leads to the device's own player, who is announced by it
  const std::size_t announced = known.size();
  process(second);
  EXPECT_EQ(handler->UserId(), user);
  EXPECT_EQ(known.size(), announced);

  handler->ReplaceSession(second);
  handler->Logout();
  process(second);
  EXPECT_FALSE(handler->IsAuthenticated());
  EXPECT_EQ(known.size(), announced);
}

}  // namespace
