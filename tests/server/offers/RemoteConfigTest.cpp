#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include "base/Log.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/PersistenceRoots.h"
#include "server/core/calls/RefreshSignals.h"
#include "server/offers/remoteconfig/RemoteConfigCacheStore.h"
#include "server/offers/remoteconfig/RemoteConfigMerge.h"
#include "server/offers/remoteconfig/RemoteConfigModule.h"
#include "server/offers/remoteconfig/RemoteConfigRefreshTrigger.h"
#include "server/offers/remoteconfig/RemoteConfigService.h"
#include "server/wire/remote_configs.pb.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/StandInConfigs.h"
#include "tests/server/support/TestClient.h"
#include "tests/server/support/TestDevice.h"

using namespace server;
namespace api = nakama::api;
using Services = sdk::MorvikTevlaServices;

namespace {
constexpr auto method = "nakama.api.RemoteConfigs/RemoteConfigsGet";

struct RemoteConfigs : testing::Test {
  RemoteConfigs() {
    std::filesystem::remove_all(sdk::PersistenceRoots::Primary() + "/RemoteConfig");
    configs.Set("prices", "{\"ball\":5}");
    configs.Set("season", "{\"name\":\"spring\"}");
    Services::Add<sdk::CompressedFileSystem>(files);
    Services::Add<sdk::IConnectivityService>(network);
    Services::Add<IRefreshSignalService>(signals);
    client.server->AddInterceptor(std::make_shared<RefreshSignalInterceptor>(signals));
    Start();
  }
  ~RemoteConfigs() override { time.WaitFor(RemoteConfigModule::Shutdown()); }

  void Start() {
    RemoteConfigModule::Initialize();
    RemoteConfigModule::Api()->OnConfigsUpdated().Add("Test", [this](const RemoteConfigUpdate& update) {
      for (const std::string& key : update.ChangedKeys) told += "+" + key;
      for (const std::string& key : update.RemovedKeys) told += "-" + key;
    });
    client.Connect();
    time.Pass(0);
  }
  void Restart() {
    time.WaitFor(RemoteConfigModule::Shutdown());
    time.WaitFor(client.server->ShutdownAsync());
    Start();
  }
  void SignIn(const std::string& userId) {
    time.Finish(client.player->SignIn(userId));
    time.Pass(0);
  }
  std::string Told() { return std::exchange(told, ""); }
  std::string Json(const std::string& key) const {
    const auto now = RemoteConfigModule::Api()->Configs();
    return now->contains(key) ? now->at(key).Json : "none";
  }
  std::size_t Fetches() const { return client.standIn->WasAsked(method).size(); }
  std::string Refresh() {
    const auto answer = time.Finish(RemoteConfigModule::Api()->RefreshAsync());
    return answer.IsSuccess() ? "Success" : base::NameOf(answer.GetError().GetCode());
  }

  base::LogCapture log;
  FakeTime time;
  TestClient client;
  StandInConfigs configs{client.standIn};
  const std::shared_ptr<TestNetwork> network = std::make_shared<TestNetwork>();
  const std::shared_ptr<RefreshSignalService> signals = std::make_shared<RefreshSignalService>();
  const std::shared_ptr<sdk::CompressedFileSystem> files =
      std::make_shared<sdk::CompressedFileSystem>(std::make_shared<TestKeychain>());
  std::string told;
};

TEST_F(RemoteConfigs, AreFetchedAtTheSignInKeptOfflineAndDeletedAtTheSignOut) {
  EXPECT_EQ(Refresh(), "RequestFailed");  // no player is signed in
  SignIn("a");
  EXPECT_EQ(Told(), "+prices+season");
  EXPECT_EQ(Json("prices"), "{\"ball\":5}");

  configs.Set("prices", "{\"ball\":6}");
  configs.Remove("season");
  client.standIn->Next(method, Fault::Refuse(StatusCode::Unavailable), 99);
  Restart();
  EXPECT_EQ(Told(), "+prices+season");  // the stored settings
  EXPECT_EQ(Refresh(), "RequestFailed");
  EXPECT_EQ(Json("prices"), "{\"ball\":5}");

  client.standIn->CalmDown();
  network->Set(sdk::NetworkState::Disconnected);
  network->Set(sdk::NetworkState::Connected);
  time.Pass(1);
  EXPECT_EQ(Told(), "+prices-season");
  // The request contains the known versions.
  EXPECT_NE(client.standIn->WasAsked(method).back().request.find("season"), std::string::npos);

  time.Finish(client.player->SignOut());
  time.Pass(0);
  EXPECT_EQ(Told(), "-prices");
  Restart();
  EXPECT_EQ(Json("prices"), "none");
}

TEST_F(RemoteConfigs, ConfigsOfAnotherAccountAreNeverVisible) {
  SignIn("a");
  Restart();
  Told();
  client.standIn->Next(method, Fault::Refuse(StatusCode::InvalidArgument));
  SignIn("b");  // takes over the device without a sign-out
  EXPECT_EQ(Told(), "-prices-season");
  EXPECT_EQ(Json("prices"), "none");

  client.standIn->Next(method, Fault::Slow(5));
  const auto late = RemoteConfigModule::Api()->RefreshAsync();
  time.Pass(1);
  time.Finish(client.player->SignIn("c"));
  EXPECT_EQ(base::NameOf(time.Finish(late).GetError().GetCode()), "Cancelled");
  time.Pass(1);
  EXPECT_EQ(Told(), "+prices+season");  // player c's own settings
  EXPECT_EQ(client.standIn->WasAsked(method).back().request, "");
}

TEST_F(RemoteConfigs, AreFetchedAgainAfterAResetOfTheLocalData) {
  SignIn("a");
  Told();
  client.standIn->Next(method, Fault::Slow(5));
  const auto refreshing = RemoteConfigModule::Api()->RefreshAsync();
  time.Pass(1);
  time.Finish(sdk::InvokeAllAsync(client.player->OnClearLocalData()));
  EXPECT_EQ(time.Finish(refreshing).GetError().GetCode(), RemoteConfigError::Cancelled);
  time.Pass(1);
  EXPECT_EQ(Told(), "-prices-season+prices+season");
  EXPECT_EQ(client.standIn->WasAsked(method).back().request, "");  // the request contains no known versions
}

TEST_F(RemoteConfigs, ALoadIsCancelledByASignOut) {
  SignIn("a");
  client.standIn->Next(method, Fault::Slow(5));
  const auto service = std::dynamic_pointer_cast<RemoteConfigService>(RemoteConfigModule::Api());
  const auto refreshing = service->RefreshAsync({});
  const auto loading = service->LoadCachedAsync();  // runs after the refresh
  time.Finish(client.player->SignOut());
  EXPECT_EQ(time.Finish(loading).GetError().GetCode(), RemoteConfigError::Cancelled);
  EXPECT_EQ(Json("prices"), "none");
}

TEST_F(RemoteConfigs, ConfigsRequestedBeforeASignInStayWithThatPlayer) {
  bool isDown = false;
  client.standIn->On<api::RemoteConfigsGetReq, api::RemoteConfigsGetResp>(method, [&](const auto&, auto& caller) {
    if (caller.userId.empty() || isDown) throw base::RpcError(static_cast<int>(StatusCode::Unavailable), "not now");
    api::RemoteConfigsGetResp answer;
    (*answer.mutable_configs())["prices"].set_value("those of " + caller.userId);
    isDown = true;
    return answer;
  });
  const auto early = RemoteConfigModule::Api()->RefreshAsync();
  time.Pass(0.1);
  SignIn("a");
  time.WaitFor(early);
  time.Pass(10);
  Restart();
  SignIn("b");
  EXPECT_EQ(Json("prices"), "none");
}

TEST_F(RemoteConfigs, ManySignalsCauseOneFetchAfterAPause) {
  SignIn("a");
  time.Pass(200);
  const std::size_t before = Fetches();
  for (int price = 10; price < 15; ++price) {
    configs.Set("prices", std::to_string(price));
    signals->ObserveHeader("1=" + std::to_string(price - 7));  // as in the header of the next answer
  }
  time.Pass(61);
  EXPECT_EQ(Json("prices"), "14");
  EXPECT_EQ(Fetches(), before + 1);

  Refresh();
  configs.Set("prices", "20");
  signals->ObserveHeader("1=8");
  time.Pass(59);
  EXPECT_EQ(Fetches(), before + 2);
  time.Pass(2);
  EXPECT_EQ(Json("prices"), "20");
}

TEST_F(RemoteConfigs, WithoutAutoRefreshOnlyTheGameAndSignalsCauseFetches) {
  sdk::SettingsAsset::Preload(RemoteConfigSettingsAsset{.enabled = true, .autoRefreshOnAuth = false});
  Restart();
  sdk::SettingsAsset::Preload(RemoteConfigSettingsAsset{.enabled = true});  // restores the value for other tests
  client.standIn->Next(method, Fault::Refuse(StatusCode::InvalidArgument));
  SignIn("a");
  EXPECT_EQ(Fetches(), 0u);
  EXPECT_EQ(Refresh(), "RequestFailed");
  network->Set(sdk::NetworkState::Disconnected);
  network->Set(sdk::NetworkState::Connected);
  time.Pass(1);
  EXPECT_EQ(Fetches(), 1u);

  EXPECT_EQ(Refresh(), "Success");
  configs.Set("prices", "7");
  signals->ObserveHeader("1=3");
  time.Pass(61);
  EXPECT_EQ(Json("prices"), "7");
}

TEST_F(RemoteConfigs, AreNotFetchedForARemovedService) {
  SignIn("a");
  time.Pass(200);
  const std::size_t before = Fetches();
  signals->ObserveHeader("1=summer");
  Services::Remove<IRemoteConfigService>();  // without a shutdown of the module
  client.server->UnregisterClient<IRemoteConfigClient>();
  RemoteConfigModule::Initialize();
  time.Pass(61);
  EXPECT_EQ(Fetches(), before);
}

TEST(RemoteConfigModule, ThrowsWithoutAFileSystem) {
  const TestClient client;
  EXPECT_THROW(RemoteConfigModule::Initialize(), base::ArgumentNullError);
  EXPECT_FALSE(client.server->TryGetClient<IRemoteConfigClient>());  // the next start can register its own client
}

TEST(RemoteConfigMerge, KeepsTheOldVersionOfEntriesReceivedWithoutAValue) {
  const base::LogCapture log;
  const RemoteConfigCacheEntries cached = {{"gone", {"1", "{}"}}, {"old", {"1", "{}"}}, {"prices", {"1", "5"}}};
  const auto next = RemoteConfigMerge::Apply(cached, {{"old", {"2"}}, {"prices", {"2", "6"}}, {"unknown", {"1"}}});
  EXPECT_EQ(RemoteConfigMerge::KnownVersions(next),
            (std::map<std::string, std::string>{{"old", "1"}, {"prices", "2"}}));
  EXPECT_TRUE(log.Has("Remote config 'unknown' came back without a value but is not cached")) << log.text;
  const auto update = RemoteConfigMerge::Diff(RemoteConfigUpdateSource::Server, RemoteConfigMerge::ToSnapshot(cached),
                                              RemoteConfigMerge::ToSnapshot(next));
  EXPECT_EQ(update.ChangedKeys, std::vector<std::string>{"prices"});
  EXPECT_EQ(update.RemovedKeys, std::vector<std::string>{"gone"});
}

TEST(RemoteConfigRefreshTrigger, UsesTheRealTimeByDefault) {
  FakeTime time;
  const auto signals = std::make_shared<RefreshSignalService>();
  int refreshes = 0;
  const auto refresh = [&](const base::CancellationToken&) {
    ++refreshes;
    return base::AllOf({});
  };
  const auto trigger = RemoteConfigRefreshTrigger::Create(
      signals, 1, refresh, std::make_shared<const RemoteConfigSettingsAsset>(), nullptr, [] { return 0.5; }, nullptr);
  trigger->OnRefreshSucceeded("spring", 0);
  time.Pass(100);
  signals->ObserveHeader("1=summer");
  time.Pass(29);
  EXPECT_EQ(refreshes, 0);
  time.Pass(2);
  EXPECT_EQ(refreshes, 1);
  trigger->Dispose();
}

TEST(RemoteConfigRefreshTrigger, RefreshesOncePerSignalAndForgetsSignalsAtAReset) {
  const base::LogCapture log;
  FakeTime time;
  const auto signals = std::make_shared<RefreshSignalService>();
  std::vector<base::SharedCompletion<>> refreshes;
  const auto refresh = [&](const base::CancellationToken&) { return refreshes.emplace_back().Task(); };
  const auto trigger = RemoteConfigRefreshTrigger::Create(
      signals, 1, refresh, std::make_shared<RemoteConfigSettingsAsset>(), nullptr, [] { return 0; });
  trigger->OnRefreshSucceeded("spring", 0);
  time.Pass(100);
  signals->ObserveHeader("1=summer");
  time.Pass(1);
  ASSERT_EQ(refreshes.size(), 1u);
  signals->ObserveHeader("1=autumn");  // during the refresh
  trigger->OnRefreshSucceeded("summer", 0);
  refreshes[0].TrySucceed();
  time.Pass(59);
  EXPECT_EQ(refreshes.size(), 1u);
  time.Pass(2);
  ASSERT_EQ(refreshes.size(), 2u);

  refreshes[1].TryFail(base::TimeoutError("nobody answers"));
  time.Pass(200);
  EXPECT_EQ(refreshes.size(), 2u);
  signals->ObserveHeader("1=winter");
  trigger->Reset(1);
  trigger->OnRefreshSucceeded("autumn", 0);  // from the previous account
  time.Pass(200);
  EXPECT_EQ(refreshes.size(), 2u);
  trigger->OnRefreshSucceeded("autumn", 1);
  time.Pass(61);
  ASSERT_EQ(refreshes.size(), 3u);
  refreshes[2].TrySucceed();
  trigger->Dispose();
}

TEST(RemoteConfigCacheStore, WaitsForTheKeychain) {
  struct SleepyKeychain : TestKeychain {
    base::SharedTask<> WaitForReady(double, base::CancellationToken) override {
      co_await base::Delay(500);
      isAwake = true;
    }
    bool IsReady() const override { return isAwake; }
    bool isAwake = false;
  };
  FakeTime time;
  const auto keychain = std::make_shared<SleepyKeychain>();
  RemoteConfigCacheFile file;
  file.Entries["prices"] = {"1", "{}"};
  for (const bool isSaving : {true, false}) {  // each in a separate run of the game
    keychain->isAwake = false;
    const auto store = std::make_shared<RemoteConfigCacheStore>(std::make_shared<sdk::CompressedFileSystem>(keychain),
                                                                sdk::PersistenceRoots::Primary());
    if (isSaving) time.WaitFor(store->SaveAsync(file));
    if (!isSaving) EXPECT_EQ(time.Finish(store->LoadAsync()).Entries.size(), 1u);
  }
}

TEST(RemoteConfigCacheStore, WritesTheFileInTheFormatThatItReads) {
  FakeTime time;
  const std::string root = sdk::PersistenceRoots::Primary(), path = root + "/RemoteConfig/cache.dat";
  const auto files = std::make_shared<sdk::CompressedFileSystem>(std::make_shared<TestKeychain>());
  const auto store = std::make_shared<RemoteConfigCacheStore>(files, root);
  time.WaitFor(store->SaveAsync({}));  // creates the folder
  const std::string text = R"({"SchemaVersion":1,"OwnerUserId":null,"AppVersion":"1.2","FetchedAtUnix":1772359200,)"
                           R"("Entries":{"prices":{"Version":"3","Json":"{\"ball\":5}"}}})";
  files->Write(path, text);
  const base::LogCapture log;
  time.WaitFor(store->SaveAsync(time.Finish(store->LoadAsync())));
  EXPECT_EQ(files->Read(path), text);
  EXPECT_EQ(log.text, "");
}

// A client of the game's own.
struct DeafClient : IRemoteConfigClient {
  bool IsReady() const override { return true; }
  base::FreeTask<RemoteConfigFetchResult> GetAsync(std::map<std::string, std::string>,
                                                   base::CancellationToken) override {
    ++calls;
    throw base::TimeoutError("nobody answers");  // throws in the call itself, not in its task
  }
  int calls = 0;
};

TEST(RemoteConfigService, RepeatsACallOfAClientThatThrows) {
  const base::LogCapture log;
  FakeTime time;
  const auto files = std::make_shared<sdk::CompressedFileSystem>(std::make_shared<TestKeychain>());
  const auto client = std::make_shared<DeafClient>();
  const auto service = std::make_shared<RemoteConfigService>(RemoteConfigService::Needs{
      .client = client,
      .store = std::make_shared<RemoteConfigCacheStore>(files, sdk::PersistenceRoots::Primary()),
      .currentUserId = [] { return "a"; },
      .settings = std::make_shared<RemoteConfigSettingsAsset>()});
  EXPECT_EQ(time.Finish(service->RefreshAsync({})).GetError().GetCode(), RemoteConfigError::RequestFailed);
  EXPECT_EQ(client->calls, 3);
}

// Created without a main thread and without settings.
TEST(RemoteConfigService, ASubscriberMayRefreshWhenTheConfigsAreCleared) {
  const base::LogCapture log;
  FakeTime time;
  const auto files = std::make_shared<sdk::CompressedFileSystem>(std::make_shared<TestKeychain>());
  std::shared_ptr<RemoteConfigService> service;
  std::thread([&] {
    service = std::make_shared<RemoteConfigService>(RemoteConfigService::Needs{
        .client = std::make_shared<DeafClient>(),
        .store = std::make_shared<RemoteConfigCacheStore>(files, sdk::PersistenceRoots::Primary()),
        .currentUserId = [] { return "b"; }});
  }).join();
  base::SharedTask<IRemoteConfigService::Answer> refreshing;
  service->OnConfigsUpdated().Add("", [&](const RemoteConfigUpdate&) { refreshing = service->RefreshAsync({}); });
  for (const char* userId : {"a", "b"}) time.WaitFor(service->HandleAuthenticatedAsync(userId));
  ASSERT_TRUE(refreshing);
  EXPECT_EQ(time.Finish(refreshing).GetError().GetCode(), RemoteConfigError::RequestFailed);
}

TEST_F(RemoteConfigs, AreFetchedAgainIfTheFileIsDamagedOrNewer) {
  SignIn("a");
  const std::string path = sdk::PersistenceRoots::Primary() + "/RemoteConfig/cache.dat";
  for (const std::string content :
       {"nonsense", "null", "[]", R"({"SchemaVersion":2,"Entries":{"prices":{}}})",
        R"({"SchemaVersion":"new","Entries":{"season":{}}})", R"({"OwnerUserId":7,"Entries":{"season":{}}})",
        R"({"OwnerUserId":"a","Entries":{"prices":7}})"}) {
    files->Write(path, content);
    Told();
    Restart();
    EXPECT_EQ(Told(), "") << content;
    EXPECT_EQ(Refresh(), "Success") << content;
    EXPECT_EQ(Json("prices"), "{\"ball\":5}") << content;
  }
  constexpr std::string_view corrupt = "Remote config cache is corrupt; starting empty: ";
  std::size_t warnings = 0;
  for (auto at = log.text.find(corrupt); at != log.text.npos; at = log.text.find(corrupt, at + 1)) ++warnings;
  EXPECT_GE(warnings, 3u);
}
}  // namespace
