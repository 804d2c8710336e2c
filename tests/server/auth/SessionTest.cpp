// Getting, renewing and ending a session, with a server in memory.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "sdk/facade/MtParamsBridge.h"
#include "server/auth/AuthFailure.h"
#include "server/auth/DeviceAuthOperations.h"
#include "server/auth/DeviceIdReadinessGate.h"
#include "server/auth/DeviceNakamaAuthenticator.h"
#include "server/auth/GoogleAuthenticators.h"
#include "server/auth/GrpcNakamaApiClient.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/auth/PreferredIdStore.h"
#include "server/auth/SessionInitReconnectRetry.h"
#include "server/auth/SessionInitSender.h"
#include "server/core/calls/TimeLimit.h"
#include "tests/server/support/TestDevice.h"

using namespace server;
using testing::ElementsAre;

namespace {
constexpr auto signIn = "nakama.api.Nakama/AuthenticateDevice";
constexpr auto refresh = "nakama.api.Nakama/SessionRefresh";
constexpr auto getAccount = "nakama.api.AccountService/GetAccount";
constexpr auto sessionInit = "nakama.api.Nakama/OnSessionInit";

struct SessionTest : testing::Test, TestDevice {};

TEST_F(SessionTest, ANewDeviceGetsAnAccountAndKeepsItsSession) {
  const std::string proposed = PreferredIdStore::GetOrMint();
  EXPECT_TRUE(Initialize().IsSuccess());
  const std::string user = handler->UserId();
  EXPECT_EQ(user, proposed);
  EXPECT_NE(PreferredIdStore::GetOrMint(), proposed);  // used up
  EXPECT_TRUE(Initialize().IsSuccess());               // does nothing
  EXPECT_EQ(Asked(signIn), 1u);

  Launch();
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_EQ(handler->UserId(), user);
  EXPECT_EQ(Asked(signIn), 1u);
  EXPECT_EQ(Asked(refresh), 0u);

  time.Pass(2 * 3600);  // the session has expired, but not the refresh token
  Launch();
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_EQ(Asked(refresh), 1u);

  accounts.ForgetRefreshTokens();
  time.Pass(2 * 3600);
  Launch();
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_EQ(Asked(signIn), 2u);
  EXPECT_THAT(known, ElementsAre(user, user + " again", user + " again", user + " again"));
  for (const std::string& secret : {handler->AuthToken(), keychain->GetString("nakama.refresh_token")}) {
    EXPECT_FALSE(log.Has(secret));
  }
}

TEST_F(SessionTest, AStoredSessionIsUsedIfBothTokensLastMoreThanFiveMinutes) {
  struct Case {
    int sessionSeconds, refreshSeconds;
    bool isTaken;
  };
  for (const Case& one : {Case{301, 3600, true}, {300, 3600, false}, {3600, 301, true}, {3600, 300, false}}) {
    accounts.sessionSeconds = one.sessionSeconds;
    accounts.refreshSeconds = one.refreshSeconds;
    handler->ReplaceSession(std::make_shared<const Session>(accounts.SignIn("device")));
    Launch();
    const std::size_t asked = Asked(refresh);
    EXPECT_TRUE(Initialize().IsSuccess());
    EXPECT_EQ(Asked(refresh) == asked, one.isTaken) << one.sessionSeconds << ", " << one.refreshSeconds;
  }
}

TEST_F(SessionTest, AnalyticsDistinguishFirstLaunchesAndNewPlayers) {
  struct Told : NakamaKelEventTracker {
    void TrackAuthStarted(NakamaLoginType, bool isFirstLaunch) override {
      all += isFirstLaunch ? "first, " : "later, ";
    }
    void TrackAuthSuccess(NakamaLoginType, int, const std::string&, bool isNewUser) override {
      all += isNewUser ? "new; " : "known; ";
    }
    std::string all;
  };
  const auto told = std::make_shared<Told>();
  trackers->Register(told);
  Initialize();
  Launch();
  Initialize();
  accounts.ForgetRefreshTokens();
  time.Pass(2 * 3600);
  Launch();
  standIn->Next(signIn, Fault::Refuse(StatusCode::Unavailable), 9);
  EXPECT_FALSE(Initialize().IsSuccess());  // the session has ended, and there is no new one yet
  standIn->CalmDown();
  Launch();
  Initialize();
  handler->Logout();
  Initialize();
  EXPECT_EQ(told->all, "first, new; later, known; later, later, known; first, new; ");
}

TEST_F(SessionTest, AnAnswerWithoutASessionIsRetried) {
  accounts.emptyAnswers = 2;
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_EQ(Asked(signIn), 3u);
  const std::string user = handler->UserId();
  time.Pass(2 * 3600);
  accounts.emptyAnswers = 1;
  accounts.keepsRefreshTokens = true;
  const std::string refreshToken = keychain->GetString("nakama.refresh_token");
  Launch();
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_EQ(Asked(refresh), 2u);
  EXPECT_EQ(handler->UserId(), user);
  EXPECT_EQ(keychain->GetString("nakama.refresh_token"), refreshToken);
}

TEST_F(SessionTest, ADamagedTokenDoesNotPreventTheSignIn) {
  const std::string user = (Initialize(), handler->UserId());
  for (const char* key : {"nakama.token", "nakama.refresh_token"}) {
    for (const char* damage : {"\xff", "\x01", "\r\n"}) {
      time.Pass(2 * 3600);
      keychain->SetString(key, keychain->GetString(key) + damage);
      Launch();
      EXPECT_TRUE(Initialize().IsSuccess()) << key;
      EXPECT_EQ(handler->UserId(), user) << key;
    }
  }
}

TEST_F(SessionTest, AFullKeychainStoresNoPartOfAnotherPlayersSession) {
  Initialize();
  const std::string user = handler->UserId();
  keychain->isFull = true;
  handler->ReplaceSession(std::make_shared<const Session>(accounts.SignIn("another device")));
  EXPECT_EQ(keychain->GetString("nakama.token") + keychain->GetString("nakama.refresh_token"), "");
  EXPECT_EQ(keychain->GetString("nakama.session_owner"), user);
  const std::string other = handler->UserId();
  time.Finish(handler->StartAuthentificationForDevice());
  EXPECT_EQ(handler->UserId(), other);  // the signed-in player stays in this launch
  keychain->isFull = false;
  Launch();
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_EQ(handler->UserId(), user);  // this device's player
}

TEST_F(SessionTest, WithoutADeviceIdTheSignInFailsAndIsReported) {
  struct Failures : NakamaKelEventTracker {
    void TrackAuthFailed(NakamaLoginType, const std::string& code, const std::string&, int) override {
      codes.push_back(code);
    }
    std::vector<std::string> codes;
  };
  const auto failures = std::make_shared<Failures>();
  trackers->Register(failures);
  identity->deviceId = "";
  EXPECT_EQ(Initialize().Code(), NakamaInitErrorCode::ConnectionTimeout);
  EXPECT_EQ(Asked(signIn), 0u);
  EXPECT_THAT(failures->codes, ElementsAre("ConnectionTimeout"));
}

TEST_F(SessionTest, ALateDeviceIdIsAwaitedForALimitedTime) {
  struct Late : TestIdentity {
    bool IsStickyIdReady() override { return false; }
    base::SharedTask<std::string> GetStickyIdAsync(int seconds, base::CancellationToken token) override {
      co_await base::Delay(std::min(seconds * std::int64_t{1000}, storeMs), token);
      if (seconds * 1000 < storeMs) throw base::TimeoutError("too late");
      co_return "device";
    }
    std::int64_t storeMs = 3000;
  };
  const auto late = std::make_shared<Late>();
  const auto gate = std::make_shared<DeviceIdReadinessGate>(settings, late, 9001);
  EXPECT_EQ(time.Finish(gate->EnsureStoreReadableAsync({})), 3000);
  late->storeMs = 10001;
  EXPECT_THROW(time.Finish(gate->EnsureStoreReadableAsync({})), StickyIdStoreNotReadyException);

  late->deviceId = " ";
  const double start = base::Uptime();
  EXPECT_THROW(time.Finish(gate->EnsureDeviceIdReadableAsync(3000, {})), DeviceIdNotReadableException);
  EXPECT_NEAR(base::Uptime() - start, 6, 0.3);  // the rest of the store's time
  const auto waiting = gate->EnsureDeviceIdReadableAsync(9000, {});
  late->deviceId = "device";
  time.Pass(0.3);
  EXPECT_TRUE(waiting.HasSucceeded());
  settings->useStickyId = false;
  EXPECT_EQ(time.Finish(gate->EnsureStoreReadableAsync({})), 0);
}

TEST_F(SessionTest, AChangedKindOfDeviceIdIsLoggedOnceIfThereIsAnAccount) {
  constexpr auto warning = "UseStickyId changed on this install (sticky -> non_sticky) while it has an account.";
  const auto startWith = [&](bool useStickyId) {
    settings->useStickyId = useStickyId;
    const std::size_t before = log.text.size();
    Launch();
    Initialize();
    return log.text.find(warning, before) != log.text.npos;
  };
  EXPECT_FALSE(startWith(true));
  handler->Logout();
  EXPECT_FALSE(startWith(false));  // there is no account to lose
  EXPECT_FALSE(startWith(true));
  EXPECT_TRUE(startWith(false));
  EXPECT_FALSE(startWith(false));
}

TEST_F(SessionTest, TenRejectedCallsShareOneRefreshAndSucceed) {
  Initialize();
  standIn->Reject(handler->AuthToken());
  const auto client = server->GetClient<IAccountClient>();
  std::vector<base::SharedTask<Account>> calls;
  for (int i = 0; i < 10; ++i) calls.push_back(client->GetAccountAsync());
  for (const auto& call : calls) EXPECT_EQ(time.Finish(call).User->Id, handler->UserId());
  EXPECT_EQ(Asked(refresh), 1u);
  EXPECT_EQ(Asked(getAccount), 20u);
  EXPECT_EQ(handler->RecoveryDiagnostics()->Latest().LastPath, SessionRecoveryDebugPath::Refresh);

  accounts.ForgetRefreshTokens();  // then the device signs in again
  standIn->Reject(handler->AuthToken());
  EXPECT_EQ(time.Finish(client->GetAccountAsync()).User->Id, handler->UserId());
  EXPECT_EQ(Asked(signIn), 2u);
  const SessionRecoveryDiagnostics::Record latest = handler->RecoveryDiagnostics()->Latest();
  EXPECT_EQ(latest.LastPath, SessionRecoveryDebugPath::DeviceAuthentication);
  EXPECT_EQ(latest.ReplayedMethod, std::string("/") + getAccount);
  EXPECT_EQ(latest.Replay, SessionReplayDebugResult::Succeeded);
  EXPECT_EQ(known.size(), 1u);  // the same player, so nothing is announced
}

TEST_F(SessionTest, AnOfflineStartIsReportedAndRepeatedOnceOnline) {
  network->Set(sdk::NetworkState::Disconnected);
  standIn->Next(signIn, Fault::Refuse(StatusCode::Unavailable), 3);
  bool isFinished = false;
  handler->OnInitFinished().Add("test", [&] { isFinished = true; });
  const NakamaInitEventArgs result = Initialize();
  EXPECT_EQ(result.Result, NakamaInitResult::ConnectionFailed);
  EXPECT_EQ(result.Code(), NakamaInitErrorCode::NetworkUnavailable);
  EXPECT_TRUE(isFinished);
  EXPECT_EQ(Asked(signIn), 3u);
  const base::CancellationSource impatient;
  const auto again = handler->InitializeAsync(impatient.Token());
  time.Pass(1);
  impatient.Cancel();
  EXPECT_EQ(time.Finish(again).Result, NakamaInitResult::Cancelled);
  bool isOnMainThread = false;
  handler->OnInitCompletedEvent().Add("test", [&](const auto&) { isOnMainThread = base::MainThread::IsCurrent(); });
  std::thread([&] { network->Set(sdk::NetworkState::Connected); }).join();
  EXPECT_FALSE(handler->IsInitializing());  // begins in the next frame
  time.Pass(1);
  EXPECT_TRUE(handler->IsAuthenticated() && isOnMainThread);
}

TEST_F(SessionTest, CancellingOneCallerDoesNotCancelTheStartForOthers) {
  for (const bool comesLater : {false, true}) {
    standIn->Next("nakama.api.Nakama/Echo", Fault::Slow(4));
    const base::CancellationSource impatient, others;
    const auto first = handler->InitializeAsync(impatient.Token());
    time.Pass(1);
    if (comesLater) impatient.Cancel();  // while it is still running
    const auto second = handler->InitializeAsync(others.Token());
    impatient.Cancel();
    EXPECT_EQ(time.Finish(second).Result, NakamaInitResult::Success);
    EXPECT_EQ(time.Finish(first).Result, comesLater ? NakamaInitResult::Cancelled : NakamaInitResult::Success);
    EXPECT_TRUE(handler->IsAuthenticated());
    handler->Logout();
  }
  standIn->Next("nakama.api.Nakama/Echo", Fault::Slow(4));
  const base::CancellationSource both;
  const auto first = handler->InitializeAsync(both.Token()), second = handler->InitializeAsync(both.Token());
  time.Pass(1);
  both.Cancel();
  EXPECT_EQ(time.Finish(second).Result, NakamaInitResult::Cancelled);
  EXPECT_FALSE(handler->IsAuthenticated());
}

TEST_F(SessionTest, AFailedStartIsRepeatedOnlyIfTheNetworkWasLost) {
  struct Case {
    bool wasOffline, wantsToStaySignedOut, beginsAgain;
  };
  for (const Case& one : {Case{true, false, true}, {false, false, false}, {true, true, false}}) {
    keychain->Forget();
    Launch();
    network->Set(one.wasOffline ? sdk::NetworkState::Disconnected : sdk::NetworkState::Connected);
    standIn->Next(signIn, Fault::Refuse(StatusCode::Unavailable), 3);
    handler->OnAuthenticationFailed().Add("network", [this](const auto&) {  // online again before the start gives up
      network->Set(sdk::NetworkState::Connected);
    });
    handler->OnInitFinished().Add("game", [&] { NakamaAutoAuthSuppress::SetSuppressed(one.wantsToStaySignedOut); });
    EXPECT_EQ(Initialize().Result, NakamaInitResult::ConnectionFailed);
    time.Pass(60);
    EXPECT_EQ(handler->IsAuthenticated(), one.beginsAgain) << one.wasOffline << one.wantsToStaySignedOut;
  }
}

TEST_F(SessionTest, EachStepOfAStartHasATimeLimit) {
  constexpr auto probe = "nakama.api.Nakama/Echo";
  settings->initTimeoutMs = 3000;
  standIn->Next(probe, Fault::Slow(4));
  const NakamaInitEventArgs late = Initialize();
  EXPECT_EQ(late.Result, NakamaInitResult::ConnectionFailed);
  EXPECT_EQ(late.Code(), NakamaInitErrorCode::ConnectionTimeout);
  EXPECT_EQ(late.ErrorMessage, "Operation timed out after 3000ms.");
  EXPECT_EQ(Asked(signIn), 0u);
  standIn->Next(signIn, Fault::Slow(4));  // each of its attempts takes this long
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_TRUE(log.Has("Auth attempt 1 failed (ConnectionTimeout, transient)"));
  handler->Logout();

  settings->initTimeoutMs = 0;  // the default: only the probe times out
  standIn->Next(probe, Fault::Slow(20));
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_TRUE(log.Has("Warmup probe timed out after 5000ms ("));
}

TEST_F(SessionTest, AbandonedWorkKeepsItsCapturedObjectsAlive) {
  const base::SharedCompletion<> answered;
  auto player = std::make_shared<std::string>("7");
  const std::weak_ptr<std::string> seen = player;
  base::AnySharedTask abandoned;
  auto work = [player = std::move(player), answered](base::CancellationToken) -> base::SharedTask<std::string> {
    co_await answered.Task();
    co_return *player;
  };
  const auto waiting = WithinTimeAsync<std::string>(1000, std::move(work), {}, [&](auto task) { abandoned = task; });
  time.WaitFor(base::Settled(waiting));
  EXPECT_TRUE(base::As<base::TimeoutError>(waiting.Failure()));
  EXPECT_FALSE(seen.expired());
  answered.TrySucceed();
  time.WaitFor(abandoned);
  EXPECT_TRUE(abandoned.HasSucceeded());
}

TEST_F(SessionTest, AStoredSessionIsUsedEvenIfAClientFailedToInitialize) {
  struct Broken : GrpcNakamaApiClient {
    void Initialize(const std::shared_ptr<INakamaServer>&) override { throw std::runtime_error("no way"); }
  };
  const std::string user = (Initialize(), handler->UserId());
  Launch();
  server->RegisterClient<INakamaApiClient>(std::make_shared<Broken>(), true);
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_EQ(handler->UserId(), user);
  EXPECT_TRUE(log.Has("Warmup probe failed ("));
}

TEST_F(SessionTest, AHandlerCanBeCreatedWithoutOptionalServicesOnAnyThread) {
  NakamaAuthenticationHandler::Needs needs{.server = server,
                                           .settings = settings,
                                           .identityService = identity,
                                           .keychainService = keychain,
                                           .trackerRegistry = trackers};
  const auto bare = std::make_shared<NakamaAuthenticationHandler>(needs);
  server->SetSessionProvider(bare);
  EXPECT_TRUE(time.Finish(bare->InitializeAsync()).IsSuccess());

  needs.connectivityService = network;
  std::thread([&] { std::make_shared<NakamaAuthenticationHandler>(needs); }).join();
  EXPECT_TRUE(log.Has("NakamaAuthenticationHandler constructed with no SynchronizationContext"));
}

TEST_F(SessionTest, AStartUsesTheCurrentEnvironmentOfTheSettings) {
  settings->SetEnvironment(NakamaEnvironment::Production);  // has no address here
  EXPECT_EQ(Initialize().ErrorMessage, "Server URL cannot be null or empty");
  settings->SetEnvironment(NakamaEnvironment::Development);
  EXPECT_TRUE(Initialize().IsSuccess());
}

TEST_F(SessionTest, ATimeoutOfTheKeychainIsNotReportedAsACancellation) {
  keychain->givesUpWaiting = true;
  EXPECT_EQ(Initialize().Result, NakamaInitResult::ConnectionFailed);
  keychain->givesUpWaiting = false;
  EXPECT_TRUE(Initialize().IsSuccess());
}

TEST_F(SessionTest, SessionInitIsSentAgainAfterTheSessionWasRenewed) {
  Initialize();
  standIn->Reject(handler->AuthToken());
  const std::size_t before = Asked(sessionInit);
  Launch();
  EXPECT_TRUE(Initialize().IsSuccess());
  time.Pass(1);
  EXPECT_EQ(Asked(refresh), 1u);
  EXPECT_EQ(Asked(sessionInit), before + 2);  // refused, and repeated with the new session
}

TEST_F(SessionTest, NoSessionInitIsSentAfterASignOut) {
  struct Slow : sdk::IMtParamsGeneratorAsync {
    static base::SharedTask<std::string> Late() {
      co_await base::Delay(2000);
      co_return "late";
    }
    std::map<std::string, base::SharedTask<std::string>> GetParametersAsync() override { return {{"slow", Late()}}; }
  };
  sdk::MtParamsBridge::RegisterAsync(std::make_shared<Slow>());
  EXPECT_TRUE(Initialize().IsSuccess());
  handler->Logout();
  time.Pass(10);
  EXPECT_EQ(Asked(sessionInit), 0u);
  EXPECT_TRUE(Initialize().IsSuccess());
  time.Pass(10);
  EXPECT_EQ(Asked(sessionInit), 1u);
  sdk::MtParamsBridge::Close();
}

TEST(SignInFailure, HasAnErrorCodeAndMayBeTransient) {
  using base::RpcError;
  const auto broken = std::make_exception_ptr(base::ObjectDisposed("Handle is not initialized."));
  struct Case {
    std::exception_ptr error;
    const char* code;
    bool isOutage, isTransient;
  };
  const Case cases[] = {
      {std::make_exception_ptr(RpcError(14, "gone")), "NetworkUnavailable", true, true},
      {std::make_exception_ptr(RpcError(14, "dns error: no such host")), "DnsLookupFailed", true, true},
      {std::make_exception_ptr(RpcError(13, "Failed to lookup address")), "DnsLookupFailed", true, true},
      {std::make_exception_ptr(RpcError(7, "no")), "AuthFailed", false, false},
      {std::make_exception_ptr(base::Error("outer", broken)), "AuthFailed", false, true},
      {std::make_exception_ptr(base::AggregateError("all", {std::make_exception_ptr(RpcError(7, "no")), broken})),
       "AuthFailed", false, true},
      {std::make_exception_ptr(base::Error("Handle is not initialized")), "AuthFailed", false, false},
  };
  for (const Case& one : cases) {
    const AttemptFailure failure(one.error);
    EXPECT_EQ(failure.ErrorCode, one.code) << base::Describe(one.error);
    EXPECT_EQ(failure.IsNetworkOutage, one.isOutage) << base::Describe(one.error);
    EXPECT_EQ(failure.IsTransient, one.isTransient) << base::Describe(one.error);
  }
  const auto summary = [](int status, const char* detail) {
    return AuthNetworkFailureClassifier::Summarize(std::make_exception_ptr(RpcError(status, detail)));
  };
  EXPECT_EQ(summary(14, "gone\nfor good"), "RpcError: gone");
  EXPECT_EQ(summary(14, ""), "RpcError: RpcError 14");  // a refusal without text
  const AuthRetriesExhaustedException unexplained(3);
  EXPECT_STREQ(unexplained.what(), "Device authentication retries exhausted (max retries: 3).");
  EXPECT_EQ(unexplained.ErrorCode + unexplained.FailureSummary, "");
}

TEST_F(SessionTest, EachFailedAttemptAndTheFinalFailureAreReportedOnce) {
  struct Case {
    const char *method, *line, *end;
    std::size_t lines;
  };
  const Case cases[] = {
      {signIn, "Auth attempt ", "Device authentication retries exhausted (max retries: 2).", 2},
      {refresh, "Session refresh attempt ", "Session refresh retries exhausted (max retries: 2).", 3}};
  std::vector<std::string> errors;
  for (const Case& one : cases) {
    standIn->Next(one.method, Fault::Refuse(StatusCode::Internal, "broken"), 3);
    Launch();
    handler->OnAuthenticationFailed().Add("broken", [](const std::string&) { throw base::IoError("no disk"); });
    handler->OnAuthenticationFailed().Add("test", [&](const std::string& error) { errors.push_back(error); });
    errors.clear();
    const std::size_t before = log.text.size();
    const NakamaInitEventArgs result = Initialize();
    EXPECT_EQ(result.Result, NakamaInitResult::AuthenticationFailed);
    EXPECT_EQ(result.ErrorMessage, one.end);
    EXPECT_THAT(errors, ElementsAre("broken", "broken", "broken", one.end));
    EXPECT_TRUE(log.Has("OnAuthenticationFailed subscriber threw: no disk"));
    std::size_t lines = 0;
    for (std::size_t at = before; (at = log.text.find(one.line, at)) != std::string::npos; ++at) ++lines;
    EXPECT_EQ(lines, one.lines) << log.text.substr(before);
    EXPECT_TRUE(Initialize().IsSuccess());
    time.Pass(2 * 3600);
  }
  EXPECT_TRUE(log.Has("Maximum auth retry attempts (2) reached, giving up"));
}

TEST_F(SessionTest, AFailedRefreshIsLoggedEvenIfASubscriberSignsOut) {
  Initialize();
  time.Pass(2 * 3600);
  Launch();
  handler->OnInitFinished().Add("game", [&] { handler->Logout(); });
  standIn->Next(refresh, Fault::Refuse(StatusCode::Internal));
  EXPECT_EQ(Initialize().Result, NakamaInitResult::Cancelled);
  EXPECT_TRUE(log.Has("Session refresh attempt 1 failed"));
}

TEST_F(SessionTest, ASignOutAfterAFailedAttemptRaisesNoInitFinished) {
  int finished = 0;
  handler->OnInitFinished().Add("test", [&] { ++finished; });
  handler->OnAuthenticationFailed().Add("game", [&](const std::string&) { handler->Logout(); });
  standIn->Next(signIn, Fault::Refuse(StatusCode::Internal));
  EXPECT_EQ(Initialize().Result, NakamaInitResult::Cancelled);
  EXPECT_EQ(finished, 0);
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_EQ(finished, 1);
}

TEST_F(SessionTest, ASignOutInInitFinishedEndsAllReportsOfThatStart) {
  settings->maxAuthRetries = 0;
  Launch();
  int failures = 0;
  handler->OnAuthenticationFailed().Add("test", [&](const std::string&) { ++failures; });
  handler->OnInitFinished().Add("game", [&] { handler->Logout(); });
  standIn->Next(signIn, Fault::Refuse(StatusCode::Internal));
  EXPECT_EQ(Initialize().Result, NakamaInitResult::Cancelled);
  EXPECT_EQ(failures, 1);
}

TEST_F(SessionTest, AFailureAtAnyStepOfAStartKeepsTheAccount) {
  const std::string user = (Initialize(), handler->UserId());
  for (const char* method : {"nakama.api.Nakama/Echo", refresh, signIn, "nakama.api.Nakama/OnSessionInit"}) {
    for (const Fault& fault : {Fault::Cut(), Fault::Late(3), Fault::Refuse(StatusCode::Unavailable), Fault::Twice(),
                               Fault::Refuse(StatusCode::Cancelled)}) {  // by the server, not by the player
      time.Pass(2 * 3600);
      standIn->Next(method, fault);
      Launch();
      EXPECT_TRUE(Initialize().IsSuccess()) << method;
      EXPECT_EQ(handler->UserId(), user) << method;
      time.Pass(60);
    }
  }
  EXPECT_EQ(accounts.UserOf("device"), user);
}

TEST_F(SessionTest, ASignOutDuringARecoveryOrSignInStaysValid) {
  Initialize();
  const auto account = handler->TryGetAnnouncedAccount();
  ASSERT_TRUE(account);
  standIn->Next(refresh, Fault::Slow(2));
  const auto fresh = handler->EnsureFreshSessionAsync();
  time.Pass(1);
  handler->Logout();
  EXPECT_TRUE(account->Scope.IsCancelled());
  time.Pass(5);
  EXPECT_EQ(time.Finish(fresh), nullptr);
  EXPECT_FALSE(handler->IsAuthenticated());
  EXPECT_EQ(keychain->GetString("nakama.token"), "");

  standIn->Next(signIn, Fault::Slow(2));  // also during a running sign-in
  const auto starting = handler->InitializeAsync();
  time.Pass(1);
  handler->Logout();
  time.Pass(5);
  EXPECT_FALSE(handler->IsAuthenticated());
  EXPECT_TRUE(Initialize().IsSuccess());
}

TEST_F(SessionTest, ALateRecoveryDoesNotReplaceASessionSignedInMeanwhile) {
  Initialize();
  accounts.ForgetRefreshTokens();
  standIn->Next(signIn, Fault::Slow(2));
  const auto fresh = handler->EnsureFreshSessionAsync();
  time.Pass(1);
  const SessionRef session = handler->CurrentSession();
  keychain->Forget();
  time.Finish(handler->ProcessAuthenticationResult(session, true));
  EXPECT_EQ(time.Finish(fresh), nullptr);
  EXPECT_EQ(handler->CurrentSession(), session);
  EXPECT_EQ(keychain->GetString("nakama.token"), session->Token);
  EXPECT_EQ(Asked(sessionInit), 2u);
}

TEST_F(SessionTest, AFailedRefreshKeepsTheSessionAndTheNextRefreshSucceeds) {
  Initialize();
  const std::string user = handler->UserId();
  std::vector<std::string> failures;
  handler->OnSessionRecoveryFailed().Add("test", [&](const std::string& reason) { failures.push_back(reason); });
  for (const Fault& fault : {Fault::Cut(), Fault::Late(3), Fault::Slow(100), Fault::Refuse(StatusCode::Unavailable)}) {
    standIn->Next(refresh, fault);
    EXPECT_EQ(time.Finish(handler->EnsureFreshSessionAsync()), nullptr);
    EXPECT_EQ(handler->UserId(), user);
  }
  EXPECT_EQ(failures.size(), 4u);
  EXPECT_EQ(Asked(signIn), 1u);  // a bad network does not cause a new sign-in
  standIn->Reject(handler->AuthToken());
  EXPECT_EQ(time.Finish(server->GetClient<IAccountClient>()->GetAccountAsync()).User->Id, user);
  EXPECT_EQ(known, std::vector{user});
}

TEST_F(SessionTest, ARecoveryRespectsASuppressedAutoSignIn) {
  Initialize();
  handler->Logout();
  NakamaAutoAuthSuppress::SetSuppressed(true);
  NakamaAutoAuthSuppress::Forget();  // until the next launch reads the value
  Launch();
  time.Finish(server->InitializeAsync({.host = "memory", .serverKey = "key"}));
  EXPECT_EQ(time.Finish(handler->EnsureFreshSessionAsync()), nullptr);
  EXPECT_FALSE(handler->IsAuthenticated());

  const base::CancellationSource stop;
  stop.Cancel();
  EXPECT_TRUE(handler->EnsureFreshSessionAsync(stop.Token()).WasCancelled());
}

TEST_F(SessionTest, ASignInInInitFinishedDoesNotHideTheSignedOutResult) {
  std::vector<NakamaInitResult> heard;
  handler->OnInitFinished().Add("hasty", [&, isFirst = true]() mutable {
    if (std::exchange(isFirst, false)) time.Finish(handler->InitializeAsync());
  });
  handler->OnInitCompletedEvent().Add("other", [&](const auto& result) { heard.push_back(result.Result); });
  handler->ReportSignedOutAtBoot();
  EXPECT_THAT(heard, ElementsAre(NakamaInitResult::Success, NakamaInitResult::SignedOut));
}

TEST_F(SessionTest, ALoginAfterASignedOutStartUpdatesItsResultWithoutEvents) {
  int heard = 0;
  handler->OnInitFinished().Add("test", [&] { ++heard; });
  handler->OnInitCompletedEvent().Add("test", [&](const auto&) { ++heard; });
  handler->ReportSignedOutAtBoot();
  EXPECT_EQ(handler->LastInitResult()->Result, NakamaInitResult::SignedOut);
  const auto session = std::make_shared<const Session>(accounts.SignIn("device"));
  time.Finish(handler->ProcessAuthenticationResult(session, true));
  EXPECT_TRUE(handler->LastInitResult()->IsSuccess());
  EXPECT_EQ(handler->LastInitResult()->UserId, session->UserId);
  EXPECT_EQ(heard, 2);
}

TEST_F(SessionTest, OnAccountChangedIsRaisedOncePerChangeAndNotAfterASignOut) {
  std::vector<std::string> changes;
  handler->OnAccountChanged().Add(
      "test", [&](const std::string& from, const std::string& to) { changes.push_back(from + " to " + to); });
  Initialize();
  const std::string first = handler->UserId();
  const auto other = std::make_shared<const Session>(accounts.SignIn("another device"));
  for (int i = 0; i < 2; ++i) time.Finish(handler->ProcessAuthenticationResult(other, false));
  handler->Logout();
  Initialize();
  EXPECT_EQ(handler->UserId(), first);
  EXPECT_THAT(changes, ElementsAre(first + " to " + other->UserId));
}

TEST_F(SessionTest, ASubscriberMayStartAgainAfterAFailedStart) {
  standIn->Next(signIn, Fault::Refuse(StatusCode::InvalidArgument), 9);
  base::SharedTask<NakamaInitEventArgs> again;
  handler->OnInitCompletedEvent().Add("test", [&](const auto&) {
    standIn->CalmDown();
    if (!again) again = handler->InitializeAsync();
  });
  EXPECT_FALSE(Initialize().IsSuccess());
  EXPECT_TRUE(time.Finish(again).IsSuccess());
}

TEST_F(SessionTest, APlayerSignedOutInOnAccountChangedIsNotAnnounced) {
  const auto signInOn = [&](const char* device) { return std::make_shared<const Session>(accounts.SignIn(device)); };
  const std::function<void()> ways[] = {[&] { handler->Logout(); },
                                        [&] { handler->ReplaceSession(signInOn("a third device")); }};
  for (const auto& signOut : ways) {
    Launch();
    Initialize();
    known.clear();
    handler->OnAccountChanged().Add("test", [&](const std::string&, const std::string&) { signOut(); });
    const SessionRef other = signInOn("another device");
    time.WaitFor(handler->ProcessAuthenticationResult(other, false));
    EXPECT_THAT(known, ElementsAre());
    EXPECT_NE(handler->UserId(), other->UserId);
  }
}

TEST_F(SessionTest, AFailedPreparationOfARecoveredPlayerSignsOutAndIsReported) {
  Initialize();
  std::vector<std::string> failures;
  handler->OnSessionRecoveryFailed().Add("test", [&](const std::string& reason) { failures.push_back(reason); });
  handler->OnPostAuthentication().Add("full disk", [](const auto&...) -> base::SharedTask<> {
    return base::FailedTask(std::make_exception_ptr(base::IoError("no space")));
  });
  handler->ReplaceSession(std::make_shared<const Session>(accounts.SignIn("another device")));
  accounts.ForgetRefreshTokens();  // so that this device signs in again, to its own account
  EXPECT_EQ(time.Finish(handler->EnsureFreshSessionAsync()), nullptr);
  EXPECT_FALSE(handler->IsAuthenticated());
  EXPECT_THAT(failures, ElementsAre("Recovered-session cleanup failed: no space"));

  failures.clear();  // subscribers are told even if the sign-out fails
  identity->cannotForget = true;
  EXPECT_EQ(time.Finish(handler->EnsureFreshSessionAsync()), nullptr);
  EXPECT_EQ(failures.size(), 1u);
  EXPECT_TRUE(log.Has("Session recovery failed: " + failures.front()));
}

TEST_F(SessionTest, ASignOutIsCompleteEvenIfACancellationCallbackThrows) {
  Initialize();
  const INakamaSessionRecoveryHost& host = *handler;
  const auto broken = host.GetInitializeLifetimeToken().OnCancelled([] { throw base::InvalidOperation("broken"); });
  EXPECT_NO_THROW(handler->Logout(true));
  EXPECT_TRUE(log.Has("broken") && log.Has("Device identity reset") && log.Has("installation id cleared"));
}

TEST_F(SessionTest, ASignOutWithABrokenKeychainThrowsAndCancelsTheStart) {
  standIn->Next(signIn, Fault::Slow(2));
  const auto starting = handler->InitializeAsync();
  time.Pass(1);
  keychain->isBroken = true;
  EXPECT_THROW(handler->Logout(), base::IoError);
  keychain->isBroken = false;
  EXPECT_EQ(time.Finish(starting).Result, NakamaInitResult::Cancelled);
  time.Pass(5);
  EXPECT_FALSE(handler->IsAuthenticated());
  EXPECT_TRUE(Initialize().IsSuccess());
}

TEST_F(SessionTest, ASignOutStaysValidIfTheKeychainDeletesTheTokensLater) {
  Initialize();
  keychain->keepsAll = true;
  handler->Logout();
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_EQ(Asked(signIn), 2u) << "the stored tokens of a player who has signed out must not be used";
  handler->Logout();
  keychain->keepsAll = false;
  EXPECT_NE(keychain->GetString("nakama.token"), "");
  time.Pass(61);
  EXPECT_EQ(keychain->GetString("nakama.token") + keychain->GetString("nakama.refresh_token"), "");
}

TEST_F(SessionTest, ASignOutDuringAnyStepOfAStartCancelsItAndTheNextWorks) {
  const std::string user = (Initialize(), handler->UserId());
  for (const char* method : {"nakama.api.Nakama/Echo", refresh, signIn, sessionInit}) {
    for (const Fault& fault : {Fault::Slow(2), Fault::Cut(), Fault::Late(2)}) {
      time.Pass(2 * 3600);
      Launch();
      standIn->Next(method, fault);
      const auto starting = handler->InitializeAsync();
      time.Pass(0.5);
      handler->Logout();
      time.Pass(100);
      EXPECT_TRUE(starting.HasEnded()) << method;
      EXPECT_FALSE(handler->IsAuthenticated()) << method;
      EXPECT_EQ(keychain->GetString("nakama.token") + keychain->GetString("nakama.refresh_token"), "") << method;
      EXPECT_TRUE(Initialize().IsSuccess()) << method;
      EXPECT_EQ(handler->UserId(), user) << method;
    }
  }
}

TEST_F(SessionTest, SessionInitIsSentAgainOnceTheNetworkIsBack) {
  standIn->Next(sessionInit, Fault::Refuse(StatusCode::Unavailable), 4);
  network->Set(sdk::NetworkState::Disconnected);
  const auto starting = handler->InitializeAsync();
  time.Pass(31);
  network->Set(sdk::NetworkState::Connected);  // before the last attempt has failed
  time.Pass(60);
  EXPECT_EQ(Asked(sessionInit), 5u);

  standIn->Next(signIn, Fault::Refuse(StatusCode::Unavailable), 3);
  handler->Logout();
  network->Set(sdk::NetworkState::Disconnected);
  const auto again = handler->InitializeAsync();
  time.WaitFor(again);
  handler->Logout();  // the resend is no longer needed
  network->Set(sdk::NetworkState::Connected);
  time.Pass(60);
  EXPECT_FALSE(handler->IsAuthenticated());
}

TEST_F(SessionTest, ALostConnectionCausesOneResendForAllRunningCalls) {
  const auto retry = std::make_shared<SessionInitReconnectRetry>(network);
  int resent = 0;
  const auto resend = [&] { ++resent; };
  network->Set(sdk::NetworkState::Disconnected);
  retry->BeginSend();
  network->Set(sdk::NetworkState::Connected);
  retry->BeginSend();  // has never seen the device offline
  retry->EndSend();
  retry->EndSend();
  retry->Arm(resend);
  time.Pass(0);
  EXPECT_EQ(resent, 1);
  retry->Arm(resend);  // armed again, but nothing has changed since
  time.Pass(0);
  EXPECT_EQ(resent, 1);
  network->Set(sdk::NetworkState::Connected);
  EXPECT_EQ(resent, 2);

  const auto idle = std::make_shared<SessionInitReconnectRetry>(network);
  idle->Arm(resend);  // no call was running
  network->Set(sdk::NetworkState::Connected);
  EXPECT_EQ(resent, 3);
}

TEST_F(SessionTest, SessionInitIsRetriedWithGrowingDelaysForTheSamePlayerOnly) {
  Initialize();
  const auto client = server->GetClient<INakamaApiClient>();
  std::vector<int> pauses;
  const auto pause = [&](int milliseconds) {
    pauses.push_back(milliseconds);
    return base::AllOf({});
  };
  std::string user = "anna";
  const auto send = [&] {
    standIn->Next(sessionInit, Fault::Refuse(StatusCode::Unavailable), 4);
    return time.Finish(SessionInitSender::SendAsync(client, "anna", [&] { return user; }, pause));
  };
  EXPECT_FALSE(send());
  ASSERT_EQ(pauses.size(), 3u);
  for (int least = 500; const int one : pauses) {
    EXPECT_TRUE(one >= least && one <= 2 * least) << one;
    least *= 2;
  }
  user = "ben";
  EXPECT_TRUE(send());
  EXPECT_EQ(pauses.size(), 4u);

  struct Own : GrpcNakamaApiClient {
    base::FreeTask<> OnSessionInitAsync(Token) override {  // throws at the call itself
      if (++calls < 3) throw base::RpcError(static_cast<int>(StatusCode::Unavailable), "no network");
      return base::AllOf({});
    }
    int calls = 0;
  };
  const auto own = std::make_shared<Own>();
  EXPECT_TRUE(time.Finish(SessionInitSender::SendAsync(own, "ben", [&] { return user; }, pause)));
  EXPECT_EQ(own->calls, 3);
  EXPECT_THROW(time.Finish(SessionInitSender::SendAsync(nullptr, "ben", [&] { return user; })), base::ArgumentError);
}

TEST_F(SessionTest, DeviceSignInsRunOneAfterAnother) {
  settings->initTimeoutMs = 10000;
  const auto operations = std::make_shared<DeviceAuthOperations>(settings);
  int running = 0, most = 0;
  const auto slow = [&](base::CancellationToken) -> base::SharedTask<SessionRef> {
    most = std::max(most, ++running);
    co_await base::Delay(1000);
    --running;
    co_return std::make_shared<const Session>("token", "", "user");
  };
  std::vector<base::SharedTask<SessionRef>> all;
  for (int i = 0; i < 4; ++i) all.push_back(operations->AuthenticateDeviceOperationAsync(slow, {}));
  for (const auto& one : all) EXPECT_EQ(time.Finish(one)->UserId, "user");
  EXPECT_EQ(most, 1);

  base::SharedTask<SessionRef> second;
  const auto interrupted = [&](base::CancellationToken token) {
    second = operations->AuthenticateDeviceOperationAsync(slow, {});  // before the first call exists
    return slow(std::move(token));
  };
  time.Finish(operations->AuthenticateDeviceOperationAsync(interrupted, {}));
  EXPECT_EQ(time.Finish(second)->UserId, "user");
  EXPECT_EQ(most, 1);

  using SignIn = std::function<base::SharedTask<SessionRef>(base::CancellationToken)>;
  const SignIn refusing = [](auto) -> base::SharedTask<SessionRef> { throw base::InvalidOperation("no call"); };
  const SignIn silent = [](auto) { return base::SharedTask<SessionRef>(); };
  for (const SignIn& broken : {refusing, silent}) {
    EXPECT_THROW(time.Finish(operations->AuthenticateDeviceOperationAsync(broken, {})), base::InvalidOperation);
    EXPECT_EQ(time.Finish(operations->AuthenticateDeviceOperationAsync(slow, {}))->UserId, "user");
  }

  const auto endless = operations->AuthenticateDeviceOperationAsync(
      [](auto) -> base::SharedTask<SessionRef> {
        co_await base::Delay(60000);
        co_return nullptr;
      },
      {});
  for (int i = 0; i < 2; ++i) {
    const std::size_t before = log.text.size();
    EXPECT_THROW(time.Finish(operations->DrainNativeDeviceAuthAsync({})), NativeDeviceAuthDrainTimeoutException);
    EXPECT_NE(log.text.find("Native device-auth drain still running after 10000ms", before), std::string::npos);
  }
  time.Pass(60);
  time.Finish(operations->DrainNativeDeviceAuthAsync({}));
  EXPECT_TRUE(endless.HasFailed());

  const auto refused = base::FailedTask<SessionRef>(std::make_exception_ptr(base::RpcError(13, "")));
  time.Finish(DeviceAuthOperations::AwaitWithoutObservingResultAsync(refused, "The old one"));
  EXPECT_TRUE(log.Has("The old one ended with RpcError: RpcError 13"));
}

TEST_F(SessionTest, TheEndOfAnAbandonedSignInIsLogged) {
  settings->initTimeoutMs = 10000;
  const auto operations = std::make_shared<DeviceAuthOperations>(settings);
  const auto late = [](base::CancellationToken) -> base::SharedTask<SessionRef> {
    co_await base::Delay(15000);
    throw base::IoError("cut off");
  };
  EXPECT_THROW(time.Finish(operations->AuthenticateDeviceOperationAsync(late, {})), base::TimeoutError);
  time.Finish(operations->DrainNativeDeviceAuthAsync({}));
  EXPECT_TRUE(log.Has("Warning: NakamaLogger.Auth: Native device-auth drain ended with IoError: cut off")) << log.text;
}

TEST_F(SessionTest, DeviceIdRequestsNeedTheAnnouncedAccountAndDelayASignOut) {
  Initialize();
  const AnnouncedAccount account = *handler->TryGetAnnouncedAccount();
  EXPECT_EQ(handler->TryBeginDeviceIdSend({account.UserId, {}}), nullptr);
  auto one = handler->TryBeginDeviceIdSend(account), other = handler->TryBeginDeviceIdSend(account);
  const auto block = handler->BlockRecoveryDeviceAuthFallback();
  EXPECT_EQ(handler->TryBeginDeviceIdSend(account), nullptr);
  one = nullptr;
  const auto late = handler->DrainDeviceIdSendsAsync(2500);
  time.Pass(2);
  EXPECT_FALSE(late.HasEnded());
  time.Pass(1);
  EXPECT_TRUE(late.HasSucceeded());
  EXPECT_TRUE(log.Has("still in flight after 2.5 s"));
  const auto good = handler->DrainDeviceIdSendsAsync(2500);
  other = nullptr;
  time.Pass(0);
  EXPECT_TRUE(good.HasSucceeded());
}

TEST_F(SessionTest, SubscribersFinishBeforeTheGameKnowsTheAccount) {
  struct Slow : std::enable_shared_from_this<Slow> {
    base::SharedTask<> Prepare(std::string, bool, base::CancellationToken) {
      co_await base::Delay(1000);
      order.push_back("ready");
    }
    std::vector<std::string> order;
  };
  const auto slow = std::make_shared<Slow>();
  std::vector<std::string>& order = slow->order;
  handler->OnPostAuthentication().Add<&Slow::Prepare>(slow);
  handler->OnAuthenticationCompleted().Add("game", [&](const std::string&, bool) { order.push_back("known"); });
  Initialize();
  EXPECT_THAT(order, ElementsAre("ready", "known"));
}

TEST_F(SessionTest, SlowAndFailedPostAuthenticationSubscribersAreLogged) {
  handler->OnPostAuthentication().Add("Album.Prepare", [](const auto&...) { return base::Delay(70000); });
  handler->OnPostAuthentication().Add("Mail.Prepare", [](const auto&...) -> base::SharedTask<> {
    co_await base::Delay(10);
    throw base::SocketError("network is down", 10050);
  });
  handler->OnPostAuthentication().Add(
      "Gifts.Prepare", [](const auto&...) -> base::SharedTask<> { throw base::InvalidOperation("no gifts"); });
  handler->OnPostAuthentication().Add("Offers.Prepare", [](const auto&...) {
    return base::AllOf({base::FailedTask(std::make_exception_ptr(base::IoError("no offers"))),
                        base::FailedTask(std::make_exception_ptr(base::IoError("no prices")))});
  });
  Initialize();
  const std::string held =
      "Warning: NakamaLogger.Auth: OnPostAuthentication subscriber still running after 30000ms "
      "(subscriber: Album.Prepare, userId: " +
      handler->UserId() + ")";
  EXPECT_TRUE(log.Has(held));
  EXPECT_EQ(log.text.find("still running"), log.text.rfind("still running"));
  EXPECT_TRUE(log.Has("Warning: NakamaLogger.Auth: Failed to invoke OnPostAuthentication (network): network is down"));
  EXPECT_TRUE(log.Has("Error: NakamaLogger.Auth: Failed to invoke OnPostAuthentication: no gifts"));
  EXPECT_TRUE(log.Has("OnPostAuthentication: no offers") && log.Has("OnPostAuthentication: no prices"));
}

TEST_F(SessionTest, FailedSubscribersAreLoggedOnTheMainThread) {
  const base::SharedCompletion<> preparing(base::Waiters::RunInside);
  handler->OnPostAuthentication().Add("Gifts.Prepare", [&](const auto&...) { return preparing.Task(); });
  handler->PostAuthWatchdogMs() = 0;
  const auto starting = handler->InitializeAsync();
  time.Pass(100);
  std::thread([&] { preparing.TryFail(base::InvalidOperation("no gifts")); }).join();
  EXPECT_FALSE(log.Has("Failed to invoke OnPostAuthentication"));
  time.WaitFor(starting);
  EXPECT_TRUE(log.Has("Failed to invoke OnPostAuthentication: no gifts"));
  EXPECT_FALSE(log.Has("still running")) << "the watchdog is off, so it must not log";
}

TEST_F(SessionTest, AStartAfterAFailedSubscriberUsesTheSameSession) {
  std::exception_ptr failure = std::make_exception_ptr(base::TimeoutError("too slow"));
  handler->OnPostAuthentication().Add(
      "storage", [&](const auto&...) { return failure ? base::FailedTask(failure) : base::AllOf({}); });
  const NakamaInitEventArgs result = Initialize();
  EXPECT_EQ(result.Result, NakamaInitResult::AuthenticationFailed);  // since the connection works
  EXPECT_EQ(result.ErrorMessage, "too slow");
  const SessionRef session = handler->CurrentSession();
  ASSERT_NE(session, nullptr);
  failure = nullptr;
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_EQ(handler->CurrentSession(), session);
  EXPECT_EQ(Asked(refresh), 0u);
  EXPECT_THAT(known, ElementsAre(session->UserId + " again"));

  handler->ReplaceSession(std::make_shared<const Session>(accounts.SignIn("another device")));
  EXPECT_EQ(Initialize().UserId, handler->UserId());

  for (const auto& error : {std::make_exception_ptr(base::IoError("no space")),
                            std::make_exception_ptr(base::Cancelled())}) {  // by the subscriber: the player stays
    failure = error;
    const auto other = std::make_shared<const Session>(accounts.SignIn("device of " + base::TypeNameOf(error)));
    time.WaitFor(handler->ProcessAuthenticationResult(other, false));
    failure = nullptr;
    EXPECT_TRUE(Initialize().IsSuccess());
    EXPECT_EQ(known.back(), other->UserId + " again");
  }
}

TEST_F(SessionTest, ADeviceSignInRenewsTheSessionOnlyIfItHasExpired) {
  Initialize();
  const SessionRef session = handler->CurrentSession();
  time.Finish(handler->StartAuthentificationForDevice());
  EXPECT_EQ(handler->CurrentSession(), session);
  time.Pass(2 * 3600);
  const auto recovering = handler->EnsureFreshSessionAsync();  // the refresh token can be used once
  time.Finish(handler->StartAuthentificationForDevice());
  EXPECT_EQ(time.Finish(recovering), handler->CurrentSession());
  EXPECT_NE(handler->AuthToken(), session->Token);
  EXPECT_EQ(handler->UserId(), session->UserId);
  EXPECT_EQ(Asked(refresh), 1u);

  time.Pass(2 * 3600);
  standIn->Next(refresh, Fault::Refuse(StatusCode::Unavailable), 3);
  const auto offline = handler->StartAuthentificationForDevice();
  time.WaitFor(offline);
  EXPECT_TRUE(base::As<AuthRetriesExhaustedException>(offline.Failure()));
  EXPECT_EQ(handler->UserId(), session->UserId);
  EXPECT_EQ(Asked(signIn), 1u);
}

TEST_F(SessionTest, APlayerWhosePreparationFailedDuringAStartIsPreparedByTheNext) {
  std::function<base::SharedTask<>()> prepare;
  handler->OnPostAuthentication().Add("storage", [&](const auto&...) { return prepare(); });
  for (const bool joinsSignIn : {false, true}) {  // the start, which began after the sign-in
    prepare = [] { return base::Delay(5000); };
    const base::AnySharedTask signingIn =
        joinsSignIn ? base::AnySharedTask(handler->StartAuthentificationForDevice()) : handler->InitializeAsync();
    time.Pass(3);
    prepare = [] { return base::FailedTask(std::make_exception_ptr(base::IoError("no space"))); };
    const auto other = std::make_shared<const Session>(accounts.SignIn(joinsSignIn ? "a third device" : "another"));
    time.WaitFor(handler->ProcessAuthenticationResult(other, false));
    EXPECT_TRUE(Initialize().IsSuccess());
    EXPECT_TRUE(signingIn.HasSucceeded());
    prepare = [] { return base::AllOf({}); };
    EXPECT_TRUE(Initialize().IsSuccess());
    EXPECT_EQ(known.back(), other->UserId + " again");
  }
}

TEST_F(SessionTest, AReturningPlayerWhosePreparationFailedIsPreparedByTheNextStart) {
  Initialize();
  std::function<base::SharedTask<>()> prepare = [] { return base::Delay(5000); };
  handler->OnPostAuthentication().Add("storage", [&](const auto&...) { return prepare(); });
  const auto comes = [&](const char* deviceId) {
    return handler->ProcessAuthenticationResult(std::make_shared<const Session>(accounts.SignIn(deviceId)), false);
  };
  const auto firstVisit = comes("anna's");
  prepare = [] { return base::AllOf({}); };
  time.Finish(comes("ben's"));
  prepare = [] { return base::FailedTask(std::make_exception_ptr(base::IoError("no space"))); };
  time.WaitFor(comes("anna's"));
  time.Finish(firstVisit);  // it ends last and announces nothing
  prepare = [] { return base::AllOf({}); };
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_EQ(known.back(), handler->UserId() + " again");
}

TEST_F(SessionTest, ARenewalDuringAFailedPreparationIsFollowedByANewPreparation) {
  Initialize();
  time.Finish(handler->ProcessAuthenticationResult(std::make_shared<const Session>(accounts.SignIn("ben's")), false));
  std::function<base::SharedTask<>()> prepare = [this]() -> base::SharedTask<> {
    co_await base::Delay(1000);
    co_await handler->EnsureFreshSessionAsync();
    throw base::IoError("no space");
  };
  handler->OnPostAuthentication().Add("storage", [&](const auto&...) { return prepare(); });
  accounts.ForgetRefreshTokens();  // so that this device signs in again, to its own account
  EXPECT_EQ(time.Finish(handler->EnsureFreshSessionAsync()), handler->CurrentSession());
  EXPECT_FALSE(handler->TryGetAnnouncedAccount());
  prepare = [] { return base::AllOf({}); };
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_EQ(known.back(), handler->UserId() + " again");
}

struct SignInTimes : NakamaKelEventTracker {
  void TrackAuthSuccess(NakamaLoginType, int milliseconds, const std::string&, bool) override {
    all.push_back(milliseconds);
  }
  std::vector<int> all;
};

TEST_F(SessionTest, TheReportedDurationEndsWhenTheSessionIsReceived) {
  const auto times = std::make_shared<SignInTimes>();
  trackers->Register(times);
  ComeFromEarlierRelease(false);
  Launch();
  standIn->Next(signIn, Fault::Slow(3));
  standIn->Next(getAccount, Fault::Slow(7));  // the check of the account
  Initialize();
  EXPECT_THAT(times->all, ElementsAre(3000));
}

TEST_F(SessionTest, ASignInDuringAStartDoesNotReportTheStartsDuration) {
  const auto times = std::make_shared<SignInTimes>();
  trackers->Register(times);
  ComeFromEarlierRelease(false);
  Launch();
  standIn->Next(signIn, Fault::Slow(3));
  standIn->Next(getAccount, Fault::Slow(7));
  const auto starting = handler->InitializeAsync();
  time.Pass(5);
  time.Finish(handler->ProcessAuthenticationResult(std::make_shared<const Session>(accounts.SignIn("other")), false));
  time.Finish(starting);
  EXPECT_THAT(times->all, ElementsAre(0));
}

TEST_F(SessionTest, AnotherAccountSignedInDuringADeviceSignInIsKept) {
  enum class Before { Nobody, EarlierRelease, TheSame };
  for (const Before before : {Before::Nobody, Before::EarlierRelease, Before::TheSame}) {
    SCOPED_TRACE(static_cast<int>(before));
    keychain->Forget();
    if (before == Before::EarlierRelease) ComeFromEarlierRelease(false);
    if (before == Before::TheSame) {  // the player's session has expired
      handler->ReplaceSession(std::make_shared<const Session>(accounts.SignIn("other")));
      accounts.ForgetRefreshTokens();
      time.Pass(2 * 3600);
    }
    Launch();
    known.clear();
    standIn->Next(signIn, Fault::Refuse(StatusCode::Unavailable));  // then the game no longer waits for the start
    const auto starting = handler->InitializeAsync();
    const auto other = std::make_shared<const Session>(accounts.SignIn("other"));
    handler->OnInitFinished().Add("test", [&] { sdk::Forget(handler->ProcessAuthenticationResult(other, false)); });
    EXPECT_EQ(time.Finish(starting).UserId, other->UserId);
    EXPECT_EQ(handler->CurrentSession(), other);
    EXPECT_EQ(keychain->GetString("nakama.token"), other->Token);
    EXPECT_THAT(known, ElementsAre(other->UserId));
  }
}

TEST_F(SessionTest, AnotherAccountSignedInDuringThePlatformCheckIsKept) {
  struct Slow : GoogleSignInNakamaAuthenticator {
    using GoogleSignInNakamaAuthenticator::GoogleSignInNakamaAuthenticator;
    base::SharedTask<std::string> GetCurrentPlatformUserIdAsync(int, Token) override {
      co_await base::Delay(2000);
      co_return "anna";
    }
  };
  Initialize();
  identity->googleId = "anna";
  time.Finish(handler->PlatformAccounts()->RecordAsync(NakamaLoginType::GoogleSignIn, handler->UserId()));
  ownLogins = {std::make_shared<Slow>(settings, identity)};
  Launch();
  known.clear();
  const auto starting = handler->InitializeAsync();
  time.Pass(1);
  const auto other = std::make_shared<const Session>(accounts.SignIn("other"));
  time.Finish(handler->ProcessAuthenticationResult(other, false));
  EXPECT_FALSE(starting.HasEnded());
  EXPECT_EQ(time.Finish(starting).UserId, other->UserId);
  EXPECT_EQ(handler->CurrentSession(), other);
  EXPECT_THAT(known, ElementsAre(other->UserId));
}

TEST_F(SessionTest, CancellingOneCallerDoesNotCancelTheDeviceSignIn) {
  standIn->Next(signIn, Fault::Slow(5));
  time.Finish(server->InitializeAsync({.host = "memory", .serverKey = "key"}));
  const base::CancellationSource first, second;
  const auto one = handler->StartAuthentificationForDevice(first.Token()),
             two = handler->StartAuthentificationForDevice(second.Token()),
             three = handler->StartAuthentificationForDevice();
  time.Pass(1);
  second.Cancel();
  time.Pass(1);
  EXPECT_TRUE(two.WasCancelled() && !one.HasEnded());
  first.Cancel();
  time.Finish(three);
  EXPECT_TRUE(one.WasCancelled());
  EXPECT_THAT(known, ElementsAre(handler->UserId()));
}

TEST_F(SessionTest, ADeviceSignInStartedByASubscriberJoinsTheRunningOne) {
  std::vector<base::SharedTask<>> joined;
  const auto signInWhenItMayGoOn = [&] {
    handler->OnInitFinished().Add("game", [&] {
      if (joined.size() < 9) joined.push_back(handler->StartAuthentificationForDevice());
    });
  };
  signInWhenItMayGoOn();
  const auto tooEarly = handler->StartAuthentificationForDevice();  // its first attempt fails at once
  time.Finish(server->InitializeAsync({.host = "memory", .serverKey = "key"}));
  time.Finish(tooEarly);
  Launch();
  signInWhenItMayGoOn();
  Initialize();  // with the stored session, which takes no time
  EXPECT_EQ(joined.size(), 2u);
  for (const auto& one : joined) time.Finish(one);
  EXPECT_THAT(known, ElementsAre(handler->UserId(), handler->UserId() + " again"));
}

TEST_F(SessionTest, ASignOutCancelsAWaitingSignIn) {
  struct Stubborn : DeviceNakamaAuthenticator {  // ignores the cancellation
    using DeviceNakamaAuthenticator::DeviceNakamaAuthenticator;
    std::string AuthenticatorId() const override { return "GoogleSignIn"; }
    base::SharedTask<SessionRef> AuthenticateAsyncWithDeviceId(ApiClient client, Token) override {
      co_await base::Delay(5000);
      co_return co_await DeviceNakamaAuthenticator::AuthenticateAsyncWithDeviceId(client, {});
    }
  };
  ownLogins = {std::make_shared<Stubborn>(settings, identity)};
  Launch();
  const auto first = handler->InitializeAsync();
  time.Pass(1);
  handler->Logout();
  const auto second = handler->StartAuthentificationForDevice();
  time.Pass(1);
  EXPECT_FALSE(second.HasEnded());
  handler->Logout();
  time.Pass(60);
  EXPECT_TRUE(first.HasEnded() && second.WasCancelled());
  EXPECT_FALSE(handler->IsAuthenticated());
}

TEST_F(SessionTest, APlayerWhoReturnsDuringThePreparationIsAnnouncedOnce) {
  handler->OnPostAuthentication().Add("slow", [pause = std::int64_t{1000}](const auto&...) -> base::SharedTask<> {
    for (int i = 0; i < 2; ++i) co_await base::Delay(pause);
  });
  const auto first = handler->InitializeAsync();
  time.Pass(0.5);
  handler->Logout();
  EXPECT_FALSE(time.Finish(first).IsSuccess());
  const auto second = handler->InitializeAsync();
  time.Pass(1.8);
  EXPECT_TRUE(known.empty());
  EXPECT_TRUE(time.Finish(second).IsSuccess());
  EXPECT_EQ(known.size(), 1u);
}

TEST_F(SessionTest, ALateFailureOfAnEarlierPreparationCausesNoNewAnnouncement) {
  std::function<base::SharedTask<>()> prepare = []() -> base::SharedTask<> {
    co_await base::Delay(5000);
    throw base::IoError("no space");
  };
  handler->OnPostAuthentication().Add("storage", [&](const auto&...) { return prepare(); });
  const auto first = handler->InitializeAsync();
  time.Pass(1);
  handler->Logout();
  prepare = [] { return base::AllOf({}); };
  EXPECT_TRUE(Initialize().IsSuccess());
  time.WaitFor(first);
  time.Pass(10);
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_EQ(known.size(), 1u);
}

TEST_F(SessionTest, AStartCancelledByASignOutRaisesNoEvent) {
  handler->OnPostAuthentication().Add("quick", [](const auto&, bool, const base::CancellationToken& scope) {
    const base::SharedCompletion<> ended(base::Waiters::RunInside);
    ended.CancelWith(scope);
    return ended.Task();
  });
  int heard = 0;
  handler->OnInitCompletedEvent().Add("game", [&](const auto&) { ++heard; });
  const auto starting = handler->InitializeAsync();
  time.Pass(1);
  EXPECT_TRUE(handler->IsAuthenticated());
  handler->Logout();
  EXPECT_EQ(time.Finish(starting).Result, NakamaInitResult::Cancelled);
  EXPECT_EQ(heard, 0);  // a subscriber that starts again now would do so during the sign-out
  EXPECT_FALSE(handler->LastInitResult());
}

TEST_F(SessionTest, OtherLoginsCanBeLinkedAndSignInToTheirAccount) {
  Initialize();
  const auto client = server->GetClient<IAccountClient>();
  const auto link = [&](NakamaLoginType type, NakamaAuthenticatorInfo info) {
    return time.Finish(handler->GetAuthenticator(type)->LinkAsync(client, info));
  };
  using Type = NakamaLoginType;
  EXPECT_EQ(link(Type::EmailPassword, {.Email = "a@example.com"}), LinkResult::Fail);
  EXPECT_EQ(link(Type::EmailPassword, {.Email = "a@example.com", .Password = "x"}), LinkResult::Success);
  // The game has no verifier for the code.
  EXPECT_EQ(link(Type::EmailCode, {.Email = "b@example.com"}), LinkResult::Fail);
  EXPECT_EQ(link(Type::GoogleSignIn, {}), LinkResult::Fail);  // not signed in
  standIn->Next("nakama.api.AccountService/LinkGoogle", Fault::Refuse(StatusCode::InvalidArgument));
  EXPECT_EQ(link(Type::GoogleSignIn, {.Token = "anna"}), LinkResult::Success);  // with the other call
  EXPECT_EQ(Asked("nakama.api.AccountService/LinkGoogleWithCode"), 1u);
  EXPECT_TRUE(time.Finish(handler->GetAuthenticator(Type::GoogleSignIn)->IsLinkedAsync(client)));

  const SessionRef ben = time.Finish(handler->GetAuthenticator(Type::GoogleSignIn)
                                         ->AuthenticateAsync(server->GetClient<INakamaApiClient>(), {.Token = "ben"}));
  EXPECT_NE(ben->UserId, handler->UserId());
  EXPECT_EQ(link(Type::GoogleSignIn, {.Token = "ben"}), LinkResult::AnotherAccountAlreadyExists);
}

}  // namespace
