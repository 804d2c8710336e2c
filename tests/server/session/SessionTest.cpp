// The way to a session and back, against a server in memory.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/accounts/GrpcAccountClient.h"
#include "server/auth/GrpcNakamaApiClient.h"
#include "server/auth/NakamaAuthenticationHandler.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/auth/PreferredIdStore.h"
#include "server/auth/SessionRecoveryInterceptor.h"
#include "server/core/NakamaServer.h"
#include "tests/server/support/FakeTime.h"
#include "tests/server/support/StandInAccounts.h"
#include "tests/server/support/TestIdentity.h"

using namespace server;
using testing::ElementsAre;

namespace {
constexpr auto signIn = "nakama.api.Nakama/AuthenticateDevice";
constexpr auto refresh = "nakama.api.Nakama/SessionRefresh";
constexpr auto getAccount = "nakama.api.AccountService/GetAccount";

struct SessionTest : testing::Test {
  SessionTest() {
    engine::Files::SetPlayerFolder(testing::TempDir() + "session");
    engine::Preferences::DeleteAll();
    NakamaAutoAuthSuppress::Forget();
    PreferredIdStore::Forget();
    Launch();
  }
  ~SessionTest() override { time.WaitFor(server->ShutdownAsync()); }

  // As a start of the game: only keychain, preferences and the server remember anything.
  void Launch() {
    if (server) time.WaitFor(server->ShutdownAsync());
    server = std::make_shared<NakamaServer>(standIn, std::make_shared<TestTime>(), "1.0");
    settings->maxAuthRetries = 2;
    handler = std::make_shared<NakamaAuthenticationHandler>(
        NakamaAuthenticationHandler::Needs{.server = server,
                                           .settings = settings,
                                           .identityService = identity,
                                           .keychainService = keychain,
                                           .trackerRegistry = std::make_shared<NakamaTrackerRegistry>(),
                                           .connectivityService = network,
                                           .environment = {.host = "memory", .serverKey = "key"}});
    server->SetSessionProvider(handler);
    server->AddInterceptor(std::make_shared<SessionRecoveryInterceptor>(SessionRecoveryInterceptor::Needs{
        .sessionRecovery = handler,
        .sessionProvider = handler,
        .tryStartReplay = [weak = std::weak_ptr(handler)](
                              const auto& session,
                              const auto& start) { return weak.lock()->TryStartSessionReplay(session, start); },
        .getSentAt = [] { return std::string("0"); },
        .recoveryWaitMs = 60000}));
    server->RegisterClient<IAccountClient>(std::make_shared<GrpcAccountClient>());
    server->RegisterClient<INakamaApiClient>(std::make_shared<GrpcNakamaApiClient>());
    handler->OnAuthenticationCompleted.Add("test", [this](const std::string& user, bool recovered) {
      known.push_back(user + (recovered ? " again" : ""));
    });
  }
  NakamaInitEventArgs Initialize() { return time.Finish(handler->InitializeAsync()); }
  std::size_t Asked(const char* method) const { return standIn->WasAsked(method).size(); }

  FakeTime time;
  const std::shared_ptr<StandInServer> standIn = std::make_shared<StandInServer>();
  StandInAccounts accounts{standIn};
  const std::shared_ptr<NakamaSettingsAsset> settings = std::make_shared<NakamaSettingsAsset>();
  const std::shared_ptr<TestIdentity> identity = std::make_shared<TestIdentity>();
  const std::shared_ptr<TestKeychain> keychain = std::make_shared<TestKeychain>();
  const std::shared_ptr<TestNetwork> network = std::make_shared<TestNetwork>();
  std::shared_ptr<NakamaServer> server;
  std::shared_ptr<NakamaAuthenticationHandler> handler;
  std::vector<std::string> known;
  const base::LogCapture log;
};

TEST_F(SessionTest, AFreshDeviceGetsAnAccountAndKeepsItsSession) {
  const std::string proposed = PreferredIdStore::GetOrMint();
  EXPECT_TRUE(Initialize().IsSuccess());
  const std::string user = handler->UserId();
  EXPECT_EQ(user, proposed);
  EXPECT_NE(PreferredIdStore::GetOrMint(), proposed);  // spent
  EXPECT_TRUE(Initialize().IsSuccess());               // nothing happens
  EXPECT_EQ(Asked(signIn), 1u);

  Launch();
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_EQ(handler->UserId(), user);
  EXPECT_EQ(Asked(signIn), 1u);
  EXPECT_EQ(Asked(refresh), 0u);

  time.Pass(2 * 3600);  // the session has expired, the refresh token has not
  Launch();
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_EQ(Asked(refresh), 1u);

  accounts.ForgetRefreshTokens();
  time.Pass(2 * 3600);
  Launch();
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_EQ(Asked(signIn), 2u);
  EXPECT_THAT(known, ElementsAre(user, user + " again", user + " again", user));
}

TEST_F(SessionTest, TenRejectedCallsShareOneRefreshAndTheirCallersNoticeNothing) {
  Initialize();
  standIn->Reject(handler->AuthToken());
  const auto client = server->GetClient<IAccountClient>();
  std::vector<base::SharedTask<Account>> calls;
  for (int i = 0; i < 10; ++i) calls.push_back(client->GetAccountAsync());
  for (const auto& call : calls) EXPECT_EQ(time.Finish(call).User->Id, handler->UserId());
  EXPECT_EQ(Asked(refresh), 1u);
  EXPECT_EQ(Asked(getAccount), 20u);

  accounts.ForgetRefreshTokens();  // then the device signs in again
  standIn->Reject(handler->AuthToken());
  EXPECT_EQ(time.Finish(client->GetAccountAsync()).User->Id, handler->UserId());
  EXPECT_EQ(Asked(signIn), 2u);
  EXPECT_EQ(known.size(), 1u);  // the same player: nothing to tell
}

TEST_F(SessionTest, AnOfflineStartSaysSoAndRecoversByItself) {
  network->Set(sdk::NetworkState::Disconnected);
  standIn->Next(signIn, Fault::Refuse(StatusCode::Unavailable), 3);
  bool isFinished = false;
  handler->OnInitFinished.Add("test", [&] { isFinished = true; });
  const NakamaInitEventArgs result = Initialize();
  EXPECT_EQ(result.Result, NakamaInitResult::ConnectionFailed);
  EXPECT_EQ(result.Code(), NakamaInitErrorCode::NetworkUnavailable);
  EXPECT_TRUE(isFinished);
  EXPECT_EQ(Asked(signIn), 3u);
  network->Set(sdk::NetworkState::Connected);
  time.Pass(1);
  EXPECT_TRUE(handler->IsAuthenticated());
}

TEST_F(SessionTest, AConnectionThatBreaksAtAnyStepCostsNoAccount) {
  const std::string user = (Initialize(), handler->UserId());
  for (const char* method : {"nakama.api.Nakama/Echo", refresh, signIn, "nakama.api.Nakama/OnSessionInit"}) {
    for (const Fault& fault : {Fault::Cut(), Fault::Late(3), Fault::Refuse(StatusCode::Unavailable), Fault::Twice()}) {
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

TEST_F(SessionTest, ASignOutHasTheLastWord) {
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

  standIn->Next(signIn, Fault::Slow(2));  // also over a sign-in that is under way
  const auto starting = handler->InitializeAsync();
  time.Pass(1);
  handler->Logout();
  time.Pass(5);
  EXPECT_FALSE(handler->IsAuthenticated());
  EXPECT_TRUE(Initialize().IsSuccess());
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
  handler->OnPostAuthentication.Add<&Slow::Prepare>(slow);
  handler->OnAuthenticationCompleted.Add("game", [&](const std::string&, bool) { order.push_back("known"); });
  Initialize();
  EXPECT_THAT(order, ElementsAre("ready", "known"));
}

}  // namespace
