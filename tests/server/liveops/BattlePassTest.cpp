#include "sdk/core/DiagnosticsService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/liveops/battlepass/BattlePassDataCache.h"
#include "server/liveops/battlepass/BattlePassDataInspection.h"
#include "server/liveops/battlepass/BattlePassDebugService.h"
#include "server/liveops/battlepass/BattlePassInstanceSelection.h"
#include "server/liveops/battlepass/BattlePassModule.h"
#include "server/liveops/battlepass/BattlePassPostAuthInitializationRunner.h"
#include "server/liveops/battlepass/BattlePassService.h"
#include "server/liveops/battlepass/BattlePassTrackerRegistry.h"
#include "server/wire/battle_pass.pb.h"
#include "server/wire/feature_instance.pb.h"
#include "tests/sdk/support/TestIdentity.h"
#include "tests/server/liveops/LiveOpsTest.h"
#include "tests/server/support/TestStorage.h"

using namespace server;
namespace api = nakama::api;

namespace {
constexpr auto sync = "nakama.api.BattlePass/BattlePassSync";
constexpr auto unlock = "nakama.api.BattlePass/BattlePassUnlockTrack";

struct BattlePass : LiveOpsTest<BattlePassModule> {
  struct Listed {
    std::string container, instance;
    api::FeatureInstance::FeatureState state;
  };
  BattlePass() {
    client.standIn->On<api::FeatureInstanceListReq, api::FeatureInstanceListResp>(
        "nakama.api.FeatureInstanceService/FeatureInstanceList", [this](const auto&, auto&) {
          api::FeatureInstanceListResp answer;
          if (!permanent.empty()) {
            answer.add_permanent_instances()->set_feature_id("battle_pass");
            answer.mutable_permanent_instances(0)->set_container_id(permanent);
          }
          for (const Listed& one : listed) {
            api::FeatureInstance& instance = *answer.add_instances();
            instance.set_feature_id("battle_pass");
            instance.set_container_id(one.container);
            instance.set_instance_id(one.instance);
            instance.set_state(one.state);
          }
          return answer;
        });
    client.standIn->On<api::BattlePassSyncReq, api::BattlePassSyncResp>(sync, [this](const auto&, auto&) {
      api::BattlePassSyncResp answer;
      *answer.mutable_data() = Season();
      return answer;
    });
    client.standIn->On<api::BattlePassUnlockTrackReq, api::BattlePassUnlockTrackResp>(
        unlock, [this](const auto&, auto&) {
          isPremium = true;
          api::BattlePassUnlockTrackResp answer;
          *answer.mutable_data() = Season();
          return answer;
        });
    sdk::MorvikTevlaServices::Add<sdk::IConnectivityService>(network);
    Hear([this](const std::string& name, const sdk::Properties& event) {
      if (name == "qb_battlepass_step_reached") reported.push_back(event);
    });
  }
  api::BattlePassData Season() const {  // milestones at 10, 50 and 20 tokens, on two tracks
    api::BattlePassData data;
    (*data.mutable_balance())["tokens"] = tokens;
    for (const bool premium : {false, true}) {
      api::BattlePassTrackData& track = (*data.mutable_tracks())[premium ? "battlepass_premium" : "free"];
      track.set_locked(premium && !isPremium);
      for (const auto& [num, needs] : {std::pair(1, 10), {2, 50}, {3, 20}}) {
        api::BattlePassMilestoneData& milestone = (*track.mutable_milestones())[num];
        (*milestone.mutable_requirements())["tokens"] = needs;
        (*milestone.mutable_rewards())["coins"] = needs;
        milestone.set_claimed(!premium && num <= claimed);
      }
    }
    return data;
  }
  PostAuthInitStatus SignIn(const std::string& userId) { return LiveOpsTest::SignIn(userId, 60); }
  std::shared_ptr<IBattlePassService> Service() { return sdk::MorvikTevlaServices::Get<IBattlePassService>(); }
  std::shared_ptr<const BattlePassData> Active() {
    return Service()->Containers().at(Service()->ActiveContainerId())->CurrentData();
  }
  std::shared_ptr<BattlePassPendingUnlockCache> Pending() {
    return time.Finish(client.storage->server::IStorageService::LoadAsync<BattlePassPendingUnlockCache>());
  }
  void GiveUpSync() {  // cancels a sync while it waits for the server
    const base::CancellationSource player;
    const auto syncing = Service()->SyncAsync({}, player.Token());
    time.Pass(1);
    player.Cancel();
    EXPECT_EQ(time.Finish(syncing).GetError().GetCode(), BattlePassError::Cancelled);
  }
  std::vector<Listed> listed{{"old", "s1", api::FeatureInstance::FINISHED},
                             {"now", "s2", api::FeatureInstance::RUNNING}};
  std::string permanent;  // a permanent container; may be empty
  int tokens = 25, claimed = 0;
  bool isPremium = false;
  std::vector<sdk::Properties> reported;
  const std::shared_ptr<TestNetwork> network = std::make_shared<TestNetwork>();
};

TEST_F(BattlePass, TheRunningSeasonIsActiveAndClaimsAreNeverRevoked) {
  std::string finished;
  Service()->OnFinishedBattlePassDetected.Add("", [&](const BattlePassData&) { finished += "!"; });
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  EXPECT_EQ(Service()->ActiveContainerId(), "now");
  claimed = 1;
  ASSERT_TRUE(time.Finish(Service()->SyncAsync()).IsSuccess());
  claimed = 0;
  ASSERT_TRUE(time.Finish(Service()->SyncAsync({{"tokens", 25}})).IsSuccess());
  EXPECT_TRUE(Active()->Tracks.at("free").Milestones.at(1).IsClaimed());
  const std::string asked = client.standIn->WasAsked(sync).back().request;
  EXPECT_NE(asked.find("track_id: \"free\" milestone_num: 1"), std::string::npos) << asked;
  EXPECT_NE(asked.find("instance_id: \"s2\""), std::string::npos) << asked;
  EXPECT_EQ(finished, "");

  listed = {{"old", "s1", api::FeatureInstance::FINISHED}};
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  EXPECT_EQ(Service()->ActiveContainerId() + finished, "old!");
}

TEST_F(BattlePass, ASignOutFirstUploadsClaimsTokensAndUnlocks) {
  SignIn("7");
  EXPECT_FALSE(UnsyncedChangesBeforeLogout::HasUnsyncedChanges());
  BattlePassData further = *Active();
  further.Tracks.at("free").Milestones.at(1).Status = BattlePassMilestoneStatus::Claimed;
  Service()->Containers().at("now")->SetCurrentData(further);
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable), 9);
  time.Finish(Service()->SyncAsync({{"tokens", 30}}));
  EXPECT_FALSE(TellBeforeLogout());
  client.standIn->CalmDown();
  SignIn("7");  // syncs without a balance
  listed.erase(listed.begin());
  SignIn("7");  // binds the container again
  EXPECT_TRUE(TellBeforeLogout());
  const std::string asked = client.standIn->WasAsked(sync).back().request;
  EXPECT_NE(asked.find("track_id: \"free\" milestone_num: 1"), std::string::npos) << asked;
  EXPECT_NE(asked.find("value: 30"), std::string::npos) << asked;

  Pending()->AddUnlock({"now", "battlepass_premium", "s2"});
  EXPECT_TRUE(TellBeforeLogout());
  EXPECT_TRUE(isPremium);

  Pending()->AddUnlock({"now", "battlepass_premium", "s2"});
  client.standIn->Next(unlock, Fault::Refuse(StatusCode::Unavailable), 9);
  const std::size_t before = client.standIn->WasAsked(sync).size();
  TellBeforeLogout();
  EXPECT_EQ(client.standIn->WasAsked(sync).size(), before + 1) << "a failing unlock must leave time for the sync";
}

TEST_F(BattlePass, AFinishedSeasonDoesNotHideTheNextInTheSameContainer) {
  listed = {{"now", "s1", api::FeatureInstance::FINISHED}, {"now", "s2", api::FeatureInstance::RUNNING}};
  SignIn("7");
  EXPECT_EQ(Service()->Containers().at("now")->BackendInstanceId(), "s2");
  std::swap(listed[0], listed[1]);
  isPremium = true;
  SignIn("7");
  ASSERT_EQ(reported.size(), 2u);
  for (const sdk::Properties& step : reported) EXPECT_EQ(step.Find("feature_instance_id")->ToJson(), "\"s2\"");

  int finished = 0;
  Service()->OnFinishedBattlePassDetected.Add("", [&](const BattlePassData&) { ++finished; });
  listed = {{"now", "s2", api::FeatureInstance::FINISHED}, {"now", "s3", api::FeatureInstance::ANTICIPATION}};
  SignIn("7");
  EXPECT_EQ(Service()->Containers().at("now")->BackendInstanceId(), "s2");
  EXPECT_EQ(finished, 1) << "a season that has not begun must not replace the finished one";
  std::swap(listed[0], listed[1]);
  SignIn("7");
  EXPECT_EQ(Service()->Containers().at("now")->BackendInstanceId(), "s2")
      << "otherwise the player would lose bought rewards of the finished season";
  EXPECT_EQ(finished, 2);

  permanent = "now";
  SignIn("7");
  EXPECT_EQ(Service()->Containers().at("now")->BackendInstanceId(), "s2");
  EXPECT_EQ(finished, 2) << "a permanent pass must not count as finished";
}

TEST_F(BattlePass, CanBeInitializedWithoutTheModule) {
  SignIn("7");
  const auto instances = sdk::MorvikTevlaServices::Get<IFeatureInstanceService>();
  const auto associations = std::make_shared<BattlePassFeatureInstanceAssociationCache>();
  const auto run = [&](const std::string& featureId, bool isCurrent) {
    return time.Finish(BattlePassPostAuthInitializationRunner::RunAsync(Service(), instances, associations, featureId,
                                                                        "7", {}, [=] { return isCurrent; }));
  };
  EXPECT_EQ(run("battle_pass", false), PostAuthInitStatus::UserChanged);
  EXPECT_EQ(run("battle_pass", true), PostAuthInitStatus::Ready);
  EXPECT_EQ(run("another_pass", true), PostAuthInitStatus::NoActiveInstance);
  EXPECT_TRUE(Service()->Containers().empty());
  EXPECT_THROW(run(" ", true), base::ArgumentError);
}

// A service of the game's own. It always has another container bound.
struct Other : IBattlePassService {
  ContainerMap Containers() override {
    ContainerMap containers;
    containers.Add("another", nullptr);
    return containers;
  }
  base::FreeTask<> BindContainerIds(std::vector<Mapping> mappings) override {
    told = std::move(mappings);
    return base::AllOf({});
  }
  void SetActiveContainerId(const std::string&) override {}
  std::string ActiveContainerId() override { return "another"; }
  base::FreeTask<sdk::Result<BattlePassSyncResult, BattlePassError>> SyncAsync(std::map<std::string, int>,
                                                                               base::CancellationToken) override {
    co_return BattlePassSyncResult::FromServer(nullptr);
  }
  void NotifyFinishedBattlePassDetected() override {}
  base::FreeTask<> ShutdownAsync() override { return base::AllOf({}); }
  std::vector<Mapping> told;
};

TEST_F(BattlePass, TheModuleInitializesTheServiceRegisteredByTheGame) {
  using Services = sdk::MorvikTevlaServices;
  const auto modules = Service();
  Services::Remove<IBattlePassService>();
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::NotStarted);
  EXPECT_TRUE(log.Has("InitializeAfterAuthenticationAsync skipped: IBattlePassService is not registered"));
  const auto own = std::make_shared<Other>();
  Services::Add<IBattlePassService>(own);
  SignIn("7");
  EXPECT_EQ(own->told.size(), 2u);
  EXPECT_TRUE(modules->Containers().empty());
  time.Finish(modules->ShutdownAsync());
}

TEST_F(BattlePass, IsNotReadyWhenTheGameHasBoundOtherContainers) {
  SignIn("7");
  const auto run = [&](std::shared_ptr<IFeatureInstanceService> instances) {
    return time.Finish(BattlePassPostAuthInitializationRunner::RunAsync(
        std::make_shared<Other>(), instances, std::make_shared<BattlePassFeatureInstanceAssociationCache>(),
        "battle_pass", "7", {}));
  };
  EXPECT_EQ(run(sdk::MorvikTevlaServices::Get<IFeatureInstanceService>()), PostAuthInitStatus::NoActiveInstance);
  EXPECT_TRUE(log.Has("2 resolved instance(s) are not bound"));
  EXPECT_EQ(run(nullptr), PostAuthInitStatus::NotSynced)
      << "without the list of instances, the server's state is unknown";
}

TEST_F(BattlePass, LogsWhyAnInitializationWithoutTheModuleIsSkipped) {
  const auto service = Service();
  Stop();
  time.Finish(BattlePassModule::InitializeAfterAuthenticationAsync("7", {}));
  EXPECT_TRUE(log.Has("InitializeAfterAuthenticationAsync skipped: IBattlePassService is not registered"));
  EXPECT_EQ(BattlePassModule::ResultFor("7")->Status, PostAuthInitStatus::NotStarted);
  EXPECT_THROW(time.Finish(BattlePassModule::InitializeAfterAuthenticationAsync(" ", {})), base::ArgumentError);
  sdk::MorvikTevlaServices::Add<IBattlePassService>(service);  // the game has registered it itself
  log.text.clear();
  time.Finish(BattlePassModule::InitializeAfterAuthenticationAsync("7", {}));
  EXPECT_TRUE(log.Has("skipped: feature instance association cache is null."));
  EXPECT_FALSE(log.Has("is not registered"));
  sdk::MorvikTevlaServices::Remove<IBattlePassService>();
  Start();
  EXPECT_FALSE(BattlePassModule::ResultFor("7"));
}

TEST_F(BattlePass, StartsOnceAMissingServiceIsRegistered) {
  Stop();
  sdk::MorvikTevlaServices::Remove<sdk::IConnectivityService>();
  EXPECT_THROW(BattlePassModule::Initialize(), base::InvalidOperation);
  sdk::MorvikTevlaServices::Add<sdk::IConnectivityService>(network);
  Start();
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
}

TEST_F(BattlePass, OnlyTheActiveContainerIsReportedAsReady) {
  SignIn("7");
  int ready = 0;
  Service()->OnActiveContainerReady.Add("", [&] { ++ready; });
  Service()->OnInstanceBound.Add("", [this] {  // and activates another container at once
    if (Service()->ActiveContainerId() == "old") Service()->SetActiveContainerId("now");
  });
  ASSERT_TRUE(time.Finish(Service()->Containers().at("old")->SyncAsync()).IsSuccess());
  Service()->SetActiveContainerId("old");
  EXPECT_EQ(Service()->ActiveContainerId(), "now");
  EXPECT_EQ(ready, 0);
}

TEST_F(BattlePass, EachNewStepIsReportedOnce) {
  SignIn("7");
  ASSERT_EQ(reported.size(), 1u);  // the third milestone costs less than the second
  EXPECT_EQ(reported[0].Find("current_step")->ToJson() + reported[0].Find("is_last_step")->ToJson(), "2true");
  EXPECT_EQ(reported[0].Find("feature_instance_id")->ToJson(), "\"s2\"");
  tokens = 12;
  time.Finish(Service()->SyncAsync());
  tokens = 99;
  time.Finish(Service()->SyncAsync());
  EXPECT_EQ(reported.size(), 1u);
  isPremium = true;
  time.Finish(Service()->SyncAsync());
  ASSERT_EQ(reported.size(), 2u);
  EXPECT_EQ(reported[1].Find("track_id")->ToJson() + reported[1].Find("is_track_payer")->ToJson(),
            "\"battlepass_premium\"true");
}

TEST_F(BattlePass, TheSettingsNameThePremiumTrack) {
  Stop();
  sdk::SettingsAsset::Preload(BattlePassSettingsAsset{.premiumTrackId = "free"});
  Start();
  SignIn("7");
  sdk::SettingsAsset::Preload(BattlePassSettingsAsset());
  ASSERT_EQ(reported.size(), 1u);
  EXPECT_EQ(reported[0].Find("is_track_payer")->ToJson(), "true")
      << "the track that the settings name is open, although the premium track is locked";
}

TEST_F(BattlePass, AStepIsReportedOnceItsFeatureInstanceIsKnown) {
  SignIn("7");
  Stop();
  Start();
  reported.clear();
  isPremium = true;
  client.standIn->Next("nakama.api.FeatureInstanceService/FeatureInstanceList", Fault::Refuse(StatusCode::Unavailable),
                       2);
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::NotSynced);
  EXPECT_FALSE(Active()->Tracks.at("battlepass_premium").Locked);
  EXPECT_TRUE(reported.empty());
  SignIn("7");
  ASSERT_EQ(reported.size(), 1u);
  EXPECT_EQ(reported[0].Find("feature_instance_id")->ToJson(), "\"s2\"");
}

TEST_F(BattlePass, EachRegisteredTrackerReceivesSteps) {
  struct Listener : IBattlePassEventTracker {
    void OnLiveOpsStepReachedBattlePass(const IBattlePassLiveOpsStepReachedBattlePassEvent& event) override {
      heard += event.ToLiveOpsStepReachedParameters().Find("current_step")->ToJson();
      throw base::InvalidOperation("no more");
    }
    std::string heard;
  };
  const auto listener = std::make_shared<Listener>(), other = std::make_shared<Listener>();
  const auto registry = sdk::MorvikTevlaServices::Get<IBattlePassTrackerRegistry>();
  registry->Register(listener);
  registry->Register(other);
  registry->Register(other);
  EXPECT_TRUE(log.Has("BattlePassTrackerRegistry: tracker '")) << "registering a tracker twice must be logged";
  SignIn("7");
  EXPECT_EQ(listener->heard + other->heard, "22");
  EXPECT_TRUE(log.Has("Listener failed on OnLiveOpsStepReachedBattlePass: no more"));
  EXPECT_EQ(Active()->Balance, sdk::MorvikTevlaServices::Get<IBattlePassDataInspection>()->CurrentData()->Balance);
  Stop();
  Start();
  SignIn("7");
  EXPECT_EQ(reported.size(), 1u) << "a step must not be reported again after a restart";
}

TEST_F(BattlePass, AThrowingTrackerDoesNotStopStepsOfOtherTracks) {
  struct Listener : IBattlePassEventTracker {
    void OnLiveOpsStepReachedBattlePass(const IBattlePassLiveOpsStepReachedBattlePassEvent&) override {
      throw std::bad_alloc();
    }
  };
  sdk::MorvikTevlaServices::Get<IBattlePassTrackerRegistry>()->Register(std::make_shared<Listener>());
  isPremium = true;
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  EXPECT_EQ(reported.size(), 2u);
}

TEST_F(BattlePass, AnUnlockIsRepeatedUntilConfirmedButNotForAnotherSeason) {
  SignIn("7");
  std::string discarded;
  Service()->OnPendingUnlockDiscarded.Add("",
                                          [&](const BattlePassDiscardedUnlock& one) { discarded += one.InstanceId; });
  Pending()->Unlocks = {{"now", "battlepass_premium", "s1"}, {"now", "battlepass_premium", "s2"}};
  client.standIn->Next(unlock, Fault::Refuse(StatusCode::Unavailable));
  ASSERT_TRUE(time.Finish(Service()->SyncAsync()).IsSuccess());
  EXPECT_EQ(client.standIn->WasAsked(unlock).size(), 2u);
  EXPECT_FALSE(Active()->Tracks.at("battlepass_premium").Locked);
  EXPECT_EQ(discarded, "s1");
  EXPECT_TRUE(Pending()->Unlocks.empty());
  EXPECT_EQ(Pending()->Discarded.size(), 1u);

  client.storage->isFull = true;
  Pending()->Unlocks = {{"now", "battlepass_premium", "s0"}};
  time.Finish(Service()->SyncAsync());
  EXPECT_EQ(discarded, "s1") << "a change that could not be written must not be announced";
  client.storage->isFull = false;

  Pending()->Unlocks = {{"now", "battlepass_premium", "s2"}};
  listed = {{"now", "s3", api::FeatureInstance::RUNNING}};
  client.standIn->Next(sync, Fault::Refuse(StatusCode::InvalidArgument), 2);
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::NotSynced);
  EXPECT_EQ(Service()->Containers().at("now")->CurrentData(), nullptr);  // no data of the old season
  EXPECT_EQ(discarded, "s1s2");
}

TEST_F(BattlePass, ARefusedUnlockIsReportedAndKeptForTheSupport) {
  client.standIn->On<api::BattlePassUnlockTrackReq, api::BattlePassUnlockTrackResp>(unlock, [this](const auto&, auto&) {
    api::BattlePassUnlockTrackResp answer;
    answer.set_status(api::UNLOCK_INVALID_TRACK);
    *answer.mutable_data() = Season();
    return answer;
  });
  SignIn("7");
  std::string discarded;
  Service()->OnPendingUnlockDiscarded.Add("", [&](const BattlePassDiscardedUnlock& one) { discarded += one.TrackId; });
  Pending()->Unlocks = {{"now", "battlepass_premium", "s2"}, {"now", "another", "s2"}};
  for (int i = 0; i < 2; ++i) ASSERT_TRUE(time.Finish(Service()->SyncAsync()).IsSuccess());
  EXPECT_EQ(discarded, "battlepass_premiumanother");
  EXPECT_EQ(client.standIn->WasAsked(unlock).size(), 2u);
  EXPECT_EQ(Pending()->Discarded.size(), 2u);
}

TEST_F(BattlePass, AnUnconfirmedUnlockDelaysTheSyncForALimitedTime) {
  SignIn("7");
  Pending()->Unlocks = {{"now", "battlepass_premium", "s2"}, {"now", "another", ""}};
  client.standIn->Next(unlock, Fault::Refuse(StatusCode::Unavailable), 99);
  const double begin = base::Uptime();
  EXPECT_FALSE(time.Finish(Service()->SyncAsync()).Value().FromCache);
  EXPECT_NEAR(base::Uptime() - begin, 22.568, 0.01);
  EXPECT_EQ(client.standIn->WasAsked(unlock).size(), 9u);
  EXPECT_EQ(Pending()->Unlocks.size(), 2u);

  network->Set(sdk::NetworkState::Disconnected);
  Pending()->AddUnlock({"now", "battlepass_premium", "s1"});
  time.Finish(Service()->SyncAsync());
  EXPECT_EQ(client.standIn->WasAsked(unlock).size(), 9u);
  EXPECT_EQ(Pending()->Unlocks.size(), 2u) << "the unlock of the last season must be removed";
}

TEST_F(BattlePass, AnUnlockThatThrowsDoesNotStopTheSync) {
  struct Broken : IBattlePassClient {
    bool IsReady() const override { return true; }
    base::FreeTask<std::optional<BattlePassData>> SyncAsync(std::string, std::map<std::string, int>,
                                                            std::vector<BattlePassClaimedMilestoneRef>, int,
                                                            base::CancellationToken) override {
      co_return BattlePassData();
    }
    base::FreeTask<std::optional<BattlePassData>> UnlockTrackAsync(std::string, std::string,
                                                                   base::CancellationToken) override {
      throw base::InvalidOperation("no coroutine");
    }
  };
  SignIn("7");
  Pending()->Unlocks = {{"now", "battlepass_premium", "s2"}};
  const auto service = BattlePassService::Create(
      {.client = std::make_shared<Broken>(), .isOnlineReady = [] { return true; }}, client.storage);
  time.Finish(service->BindContainerIds({{"now", "s2"}}));
  EXPECT_TRUE(time.Finish(service->Containers().at("now")->SyncAsync()).IsSuccess());
  EXPECT_TRUE(log.Has("on container 'now' (attempt 1): no coroutine"));
  EXPECT_EQ(Pending()->Unlocks.size(), 1u);
  time.Finish(service->ShutdownAsync());
}

TEST_F(BattlePass, AnAnswerFromBeforeAnUnlockDoesNotLockTheTrackAgain) {
  SignIn("7");
  client.standIn->Next(sync, Fault::Slow(5));
  const auto late = Service()->SyncAsync();
  time.Pass(1);
  Pending()->Unlocks = {{"now", "battlepass_premium", "s2"}};
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable));
  time.Finish(Service()->SyncAsync());
  EXPECT_FALSE(time.Finish(late).Value().Data->Tracks.at("battlepass_premium").Locked);
  EXPECT_FALSE(Active()->Tracks.at("battlepass_premium").Locked);
}

TEST_F(BattlePass, ASyncOfTheLastSeasonDoesNotDiscardUnlocksOfThisOne) {
  SignIn("7");
  const auto last = Service()->Containers().at("now");
  listed = {{"now", "s3", api::FeatureInstance::RUNNING}};
  SignIn("7");
  Pending()->Unlocks = {{"now", "battlepass_premium", "s3"}};
  time.Finish(last->SyncAsync());
  EXPECT_EQ(Pending()->Unlocks.size(), 1u);
}

TEST_F(BattlePass, ADiscardedUnlockIsReportedEvenIfTheSyncIsCancelled) {
  SignIn("7");
  int lost = 0;
  Service()->OnPendingUnlockDiscarded.Add("", [&](const BattlePassDiscardedUnlock&) { ++lost; });
  Pending()->Unlocks = {{"now", "battlepass_premium", "s1"}, {"now", "battlepass_premium", "s2"}};
  client.standIn->Next(unlock, Fault::Slow(20));
  GiveUpSync();
  EXPECT_EQ(lost, 1);
}

TEST_F(BattlePass, AConfirmedUnlockIsRemovedFromTheFileEvenIfTheSyncIsCancelled) {
  SignIn("7");
  Pending()->Unlocks = {{"now", "battlepass_premium", "s2"}, {"now", "another", "s2"}};
  const auto written = [&] { return client.storage->Flushed(StorageType::Of<BattlePassPendingUnlockCache>()); };
  time.Finish(client.storage->Flush(Pending()));
  ASSERT_NE(written().find("battlepass_premium"), std::string::npos);
  client.standIn->Next(unlock, Fault());
  client.standIn->Next(unlock, Fault::Slow(20));
  GiveUpSync();
  EXPECT_EQ(written().find("battlepass_premium"), std::string::npos)
      << "a confirmed unlock must leave the file, otherwise it would count as lost after the season";
  EXPECT_NE(written().find("another"), std::string::npos);
}

TEST_F(BattlePass, AConfirmedUnlockIsRemovedFromTheFileOnceTheDiskHasSpace) {
  SignIn("7");
  Pending()->Unlocks = {{"now", "battlepass_premium", "s2"}};
  const auto written = [&] { return client.storage->Flushed(StorageType::Of<BattlePassPendingUnlockCache>()); };
  time.Finish(client.storage->Flush(Pending()));
  client.storage->isFull = true;
  time.Finish(Service()->SyncAsync());
  EXPECT_NE(written().find("battlepass_premium"), std::string::npos);
  client.storage->isFull = false;
  time.Finish(Service()->SyncAsync());
  time.Pass(0);
  EXPECT_EQ(written().find("battlepass_premium"), std::string::npos)
      << "a confirmed unlock must leave the file, otherwise it would count as lost after the season";
}

TEST_F(BattlePass, ADiscardedUnlockIsNotReportedToTheNextPlayer) {
  SignIn("7");
  int lost = 0;
  Service()->OnPendingUnlockDiscarded.Add("", [&](const BattlePassDiscardedUnlock&) { ++lost; });
  Pending()->Unlocks = {{"gone", "battlepass_premium", "s0"}};
  bool hasChanged = false;
  Service()->OnContainersChanged.Add("", [&] {
    if (!std::exchange(hasChanged, true)) client.storage->Invalidate();
  });
  time.Finish(Service()->BindContainerIds({{"now", "s2"}}));
  EXPECT_TRUE(hasChanged);
  EXPECT_EQ(lost, 0);
  EXPECT_TRUE(log.Has("BindContainerIds aborted: ")) << "the log must name the reason why no lost unlock was reported";
}

TEST_F(BattlePass, DataOfOnePlayerAreNeverSentForTheNext) {
  claimed = 3;
  SignIn("7");
  Pending()->Unlocks = {{"now", "battlepass_premium", "s2"}};
  client.standIn->Next(unlock, Fault::Refuse(StatusCode::Unavailable));
  const auto repeating = Service()->SyncAsync();
  claimed = 0;
  base::SharedTask<sdk::Result<BattlePassSyncResult, BattlePassError>> early;
  client.player->OnPostAuthentication().Add("", [&](std::string, bool, base::CancellationToken) {
    early = Service()->SyncAsync();  // the storage still belongs to the former player
    client.storage->Invalidate();
    return base::AllOf({});
  });
  SignIn("8");
  EXPECT_TRUE(repeating.HasEnded() && early.HasEnded());
  for (const StandInServer::Asked& call : client.standIn->WasAsked()) {
    const bool isOfSeven = call.method == unlock || call.request.find("claimed_milestones") != std::string::npos;
    EXPECT_FALSE(isOfSeven && call.userId == "8") << call.method << " " << call.request;
  }
}

TEST_F(BattlePass, ALateAnswerForTheLastPlayerDiscardsNoUnlockOfTheNext) {
  client.storage->Put(StorageType::Of<BattlePassPendingUnlockCache>(),
                      R"({"Unlocks":[{"ContainerId":"now","TrackId":"battlepass_premium","InstanceId":"s2"}]})");
  client.storage->reading = MemoryStorage::Reading::Hangs;
  const auto seasons = std::exchange(listed, {});
  SignIn("7");
  client.storage->reading = MemoryStorage::Reading::Works;
  listed = seasons;
  LiveOpsTest::SignIn("8", 1000);
  EXPECT_TRUE(isPremium) << "the player has paid for the premium track";
}

TEST_F(BattlePass, NoEventFollowsIfASubscriberChangesTheAccount) {
  SignIn("7");
  time.Finish(Service()->BindContainerIds({{"now", "s3"}}));  // the container has no data yet
  std::string told;
  Service()->OnInitialized.Add("", [&] { client.storage->Invalidate(); });
  Service()->OnActiveContainerReady.Add("", [&] { told += "ready "; });
  Service()->OnSynced.Add("", [&] { told += "synced "; });
  time.Finish(Service()->SyncAsync());
  EXPECT_EQ(told, "");
}

TEST_F(BattlePass, AFinishedSeasonIsNotReportedToTheNextPlayer) {
  int told = 0;
  Service()->OnFinishedBattlePassDetected.Add("", [&](const BattlePassData&) { ++told; });
  listed = {{"old", "s1", api::FeatureInstance::FINISHED}};
  SignIn("7");
  EXPECT_EQ(told, 1);
  client.standIn->Next(sync, Fault::Slow(40));
  const auto late = BattlePassModule::InitializeAfterAuthenticationAsync("7", {});
  time.Pass(5);
  listed = {{"now", "s2", api::FeatureInstance::RUNNING}};
  SignIn("8");
  EXPECT_TRUE(late.HasEnded());
  EXPECT_EQ(told, 1);
}

TEST_F(BattlePass, ALateAnswerOfTheLastSeasonDoesNotChangeTheNext) {
  SignIn("7");
  claimed = 3;
  client.standIn->Next(sync, Fault::Slow(40));
  const auto late = Service()->SyncAsync();
  time.Pass(1);
  claimed = 0;
  listed = {{"now", "s3", api::FeatureInstance::RUNNING}};
  int told = 0;
  Service()->OnSynced.Add("", [&] { ++told; });
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  // The caller gets the result.
  EXPECT_TRUE(time.Finish(late).Value().Data->Tracks.at("free").Milestones.at(1).IsClaimed());
  EXPECT_EQ(told, 1) << "only the sync of the new season must raise OnSynced";
  ASSERT_TRUE(time.Finish(Service()->SyncAsync()).IsSuccess());
  EXPECT_FALSE(Active()->Tracks.at("free").Milestones.at(1).IsClaimed());
}

TEST_F(BattlePass, ClaimsOfTheGameAreSentWithTheNextSync) {
  SignIn("7");
  BattlePassData data = *Active();
  data.Tracks.at("free").Milestones.at(2).Status = BattlePassMilestoneStatus::Claimed;
  data.InfiniteClaimCount = 4;
  Service()->Containers().at("now")->SetCurrentData(data);
  ASSERT_TRUE(time.Finish(Service()->SyncAsync()).IsSuccess());
  const std::string asked = client.standIn->WasAsked(sync).back().request;
  EXPECT_NE(asked.find("track_id: \"free\" milestone_num: 2"), std::string::npos) << asked;
  EXPECT_NE(asked.find("infinite_claim_count: 4"), std::string::npos) << asked;
  EXPECT_TRUE(Active()->Tracks.at("free").Milestones.at(2).IsClaimed());
  EXPECT_EQ(Active()->InfiniteClaimCount, 4);
  EXPECT_TRUE(log.Has("Never-revoke: server reported InfiniteClaimCount=0 below local 4; keeping local."));
}

TEST_F(BattlePass, ClaimsDuringASyncAreInItsResultWithoutAWarning) {
  SignIn("7");
  const auto now = Service()->Containers().at("now");
  const auto claim = [&](int num) {
    BattlePassData data = *now->CurrentData();
    data.Tracks.at("free").Milestones.at(num).Status = BattlePassMilestoneStatus::Claimed;
    now->SetCurrentData(data);
  };
  client.standIn->Next(sync, Fault::Slow(5));
  const auto syncing = Service()->SyncAsync();
  time.Pass(1);
  claim(1);
  now->OnDataUpdated.Add("", [&](const IBattlePassContainer::Data&) { claim(3); });
  Service()->OnSynced.Add("", [&] { claim(2); });
  const auto result = time.Finish(syncing).Value().Data;
  for (const int num : {1, 2, 3}) EXPECT_TRUE(result->Tracks.at("free").Milestones.at(num).IsClaimed()) << num;
  EXPECT_FALSE(log.Has("Never-revoke"));
  time.Finish(Service()->SyncAsync());
  EXPECT_TRUE(log.Has("Never-revoke: server still reports track='free' milestone=1 as Unclaimed"));
}

TEST_F(BattlePass, AMissingInstanceIdIsReplacedByTheLastKnown) {
  SignIn("7");
  listed.clear();
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::NoActiveInstance);
  EXPECT_TRUE(Service()->Containers().empty());
  listed = {{"now", " ", api::FeatureInstance::RUNNING}};
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  EXPECT_EQ(Service()->Containers().at("now")->BackendInstanceId(), "s2");
  SignIn("7");
  const auto first = log.text.find("substituting last recorded 's2'");
  ASSERT_NE(first, std::string::npos);
  EXPECT_EQ(log.text.find("substituting last recorded 's2'", first + 1), std::string::npos);
  listed = {{"next", "", api::FeatureInstance::RUNNING}, {"last", "", api::FeatureInstance::RUNNING}};
  SignIn("7");
  EXPECT_TRUE(log.Has("container 'next' resolved with a blank instance id and none is recorded"));
  log.text.clear();
  std::swap(listed[0], listed[1]);
  SignIn("7");
  EXPECT_FALSE(log.Has("resolved with a blank instance id"))
      << "the missing instance id must be logged once, whatever the order of the list";
}

TEST_F(BattlePass, TheGameCanBindContainersItself) {
  SignIn("7");
  int changes = 0;
  Service()->OnContainersChanged.Add("", [&] { ++changes; });
  for (int round = 0; round < 2; ++round) {
    time.Finish(Service()->BindContainerIds({{"always"}, {"", "s1"}, {"now", "s2"}, {"now", "s3"}}));
  }
  EXPECT_EQ(changes, 1) << "binding the same containers again must change nothing";
  EXPECT_EQ(Service()->Containers().size(), 2u);
  EXPECT_EQ(Service()->Containers().at("always")->BackendInstanceId(), "always")
      << "a container without seasons must use its own id";
  EXPECT_EQ(Service()->Containers().at("now")->BackendInstanceId(), "s2");
  EXPECT_EQ(Service()->ActiveContainerId(), "now");
}

TEST_F(BattlePass, AFailedSyncWithoutStoredDataReturnsTheReason) {
  client.standIn->On<api::BattlePassSyncReq, api::BattlePassSyncResp>(
      sync, [](const auto&, auto&) { return api::BattlePassSyncResp(); });
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::NotSynced);
  EXPECT_EQ(client.standIn->WasAsked(sync).size(), 1u);
  const auto result = time.Finish(Service()->Containers().at("old")->SyncAsync());
  EXPECT_EQ(result.GetError().Message(), "Sync for container 'old' returned an invalid result.");
}

TEST_F(BattlePass, DataInAFailedAnswerAreIgnored) {
  SignIn("7");
  client.standIn->On<api::BattlePassSyncReq, api::BattlePassSyncResp>(sync, [](const auto&, auto&) {
    api::BattlePassSyncResp answer;
    answer.set_epic_failure(true);
    answer.mutable_data();
    return answer;
  });
  EXPECT_TRUE(time.Finish(Service()->SyncAsync()).Value().FromCache);
  EXPECT_TRUE(log.Has("Server returned an epic failure for the Battle Pass request."));
  EXPECT_EQ(Active()->Balance.at("tokens"), 25);
}

TEST_F(BattlePass, ContinuesWithStoredDataWhenTheServerFails) {
  SignIn("7");
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable));
  const auto result = time.Finish(Service()->SyncAsync());
  EXPECT_TRUE(result.IsSuccess() && result.Value().FromCache);
  client.storage->Invalidate();
  EXPECT_TRUE(Service()->Containers().empty());
  EXPECT_EQ(Service()->ActiveContainerId(), "");
  EXPECT_THROW(time.Finish(Service()->SyncAsync()), base::InvalidOperation);
}

TEST_F(BattlePass, AnInvalidationDuringALoadRepeatsTheLoad) {
  Restart(StorageType::Of<BattlePassDataCache>(), "{}");
  client.storage->readingMs = 2000;
  const auto binding = Service()->BindContainerIds({{"now", "s2"}});
  time.Pass(1);
  // The invalidation does not name types that are still being loaded.
  client.storage->Invalidate({StorageType::Of<Purse>()});
  time.Finish(binding);
  EXPECT_TRUE(log.Has("Discarding a cache load that started before a storage invalidation"));
  EXPECT_EQ(Service()->Containers().size(), 1u);
}

TEST_F(BattlePass, TheLogDistinguishesAnAccountSwitchFromASignOut) {
  constexpr auto switched = "Error: BattlePassLogger.Service: Storage was invalidated (account link/switch)";
  SignIn("7");
  client.storage->Invalidate();
  SignIn("8");
  EXPECT_TRUE(log.Has(switched));
  EXPECT_FALSE(log.Has("Storage reset (logout"));
  log.text.clear();
  StorageClearedSignal::Cleared().Raise(StorageClearReason::LogoutStarted);
  client.storage->Invalidate();
  SignIn("9");
  EXPECT_TRUE(log.Has("Storage reset (logout"));
  EXPECT_FALSE(log.Has(switched));
  log.text.clear();
  SignIn("10");  // the storage learns of this player later
  EXPECT_TRUE(log.Has(switched));
  EXPECT_FALSE(log.Has("Storage reset (logout"));
}

TEST_F(BattlePass, ALogSubscriberMayReadContainers) {
  const auto diagnostics = std::make_shared<sdk::DiagnosticsService>();
  sdk::MorvikTevlaServices::Add<sdk::DiagnosticsService>(diagnostics);
  diagnostics->StartListeningForApplicationLogs();
  std::size_t known = 9;
  diagnostics->OnLogReceivedEvent.Add("", [&](const std::string& line, const std::string&, base::LogLevel) {
    if (line.find("Storage was invalidated") != std::string::npos) known = Service()->Containers().size();
  });
  SignIn("7");
  client.storage->Invalidate({StorageType::Of<BattlePassDataCache>()});
  EXPECT_TRUE(Service()->Containers().empty());
  EXPECT_EQ(known, 0u) << "no container of the last player may be visible";
  sdk::MorvikTevlaServices::Remove<sdk::DiagnosticsService>();
}

TEST_F(BattlePass, ReadsTheFileOfAnEarlierRelease) {
  Restart(StorageType::Of<BattlePassDataCache>(),
          R"({"SchemaVersion":2,"DataByContainerId":{"now":{"Balance":{"tokens":25},"Tracks":{"free":{"Locked":false,)"
          R"("Milestones":{"10":{"Status":0,"Requirements":{"tokens":90}},"2":{"Status":1,"Rewards":{"coins":5}}}}},)"
          R"("InfiniteReward":null}},"InstanceIdByContainerId":{"now":"s2"},"HasSyncedOnceByContainerId":{"now":true},)"
          R"("LastStepReachedEmittedByContainerAndTrack":{"now":{"free":2}}})");
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable));
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::NotSynced);
  const auto& milestones = Active()->Tracks.at("free").Milestones;
  EXPECT_TRUE(milestones.begin()->first == 2 && milestones.begin()->second.IsClaimed());
  const std::string asked = client.standIn->WasAsked(sync).back().request;
  EXPECT_NE(asked.find("track_id: \"free\" milestone_num: 2"), std::string::npos) << asked;
  ASSERT_TRUE(time.Finish(Service()->SyncAsync()).IsSuccess());
  EXPECT_TRUE(reported.empty()) << "a step that an earlier release has reported must not be reported again";
  const std::string written = client.storage->Flushed(StorageType::Of<BattlePassDataCache>());
  EXPECT_NE(written.find("\"SchemaVersion\":3"), std::string::npos)
      << "the file must be written in the present format: " << written;
}

TEST_F(BattlePass, ANullInTheFileIsIgnored) {
  Restart(StorageType::Of<BattlePassPendingUnlockCache>(), R"({"Unlocks":[null],"Discarded":[null]})");
  SignIn("7");
  EXPECT_TRUE(Pending()->Discarded.empty());
}

TEST_F(BattlePass, StartsWithStoredDataWithoutAConnection) {
  SignIn("7");
  Pending()->Unlocks = {{"now", "battlepass_premium", "s3"}, {"next", "battlepass_premium", "s4"}};
  Stop();
  Start();
  client.standIn->Next("nakama.api.FeatureInstanceService/FeatureInstanceList", Fault::Refuse(StatusCode::Unavailable),
                       2);
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable), 2);
  client.standIn->Next(unlock, Fault::Refuse(StatusCode::Unavailable), 9);
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::NotSynced);
  EXPECT_EQ(Service()->ActiveContainerId(), "now");
  EXPECT_EQ(Active()->Balance.at("tokens"), 25);
  EXPECT_EQ(Pending()->Unlocks.size(), 2u)
      << "both unlocks must stay, since the device may not know the new seasons yet";
}

TEST(BattlePassSelection, TheRunningSeasonIsPreferred) {
  base::LogCapture log;
  using enum FeatureState;
  const auto choose = [](const BattlePassInstanceSelection::Instances& instances) {
    const auto choice = BattlePassInstanceSelection::ResolveActiveContainer(instances);
    return choice.PreferredContainerId + (choice.ShouldNotifyFinishedOnly ? " finished" : "") +
           (choice.IsLifecycleUnspecified ? " unspecified" : "") + (choice.HasRunningAndFinishedSlots() ? " both" : "");
  };
  const BattlePassInstanceInfo over{"over", "1", "", Finished, false}, planned{"planned", "2", "", NotStarted, false},
      now{"now", "3", "Running", {}, false}, always{"always", {}, "", Finished, true},
      strange{"strange", "4", "", static_cast<FeatureState>(9), false}, unknown{"unknown", "5", "Odd", {}, false};
  EXPECT_EQ(choose({over, planned, now}), "now both");
  EXPECT_TRUE(log.Has("Unexpected FeatureState 'NotStarted' for container 'planned'."));
  EXPECT_EQ(choose({strange, now}), "now");
  EXPECT_EQ(choose({over}), "over finished");
  EXPECT_EQ(choose({over, always}), "always both");
  EXPECT_EQ(choose({unknown, planned}), "unknown unspecified");
  EXPECT_EQ(choose({}), "");
}

TEST(BattlePassStepReached, ContainsOnlyKnownValues) {
  using Builder = BattlePassStepReachedPayloadBuilder;
  BattlePassData data;
  data.Balance = {{"tokens", 150}};
  data.Tracks["t"].Milestones = {{10, {BattlePassMilestoneStatus::Claimed, {}, {}, {}}},
                                 {20, {{}, {}, {{"tokens", 100}}, {{"gems", 5}}}},
                                 {30, {{}, {}, {{"tokens", 200}}, {}}}};
  const auto event = Builder::CreateEvent("t", Builder::ComputeHighestSatisfiedStepIndex0Based("t", &data), &data, "i",
                                          "battle_pass", "p");
  EXPECT_EQ(event->ToLiveOpsStepReachedParameters().ToJson(),
            R"({"name":"battle_pass","track_id":"t","current_step":1,"rewards":[{"item":"gems","nb_units":5}],)"
            R"("balance":[{"item":"tokens","nb_units":150}],"is_last_step":false,"is_track_payer":false,)"
            R"("feature_instance_id":"i",)"
            R"("tracks":"{\"tracks\":[{\"track_id\":\"t\",\"participation_count\":0,\"current_step\":1}]}",)"
            R"("completed_rewards":0})");
  for (const BattlePassData* some : std::initializer_list<const BattlePassData*>{&data, nullptr}) {
    const auto nothing =
        Builder::CreateEvent("other", 3, some, "", "battle_pass", "")->ToLiveOpsStepReachedParameters();
    EXPECT_EQ(nothing.Find("rewards")->ToJson() + nothing.Find("is_last_step")->ToJson(), "[]false");
    EXPECT_EQ(Builder::ComputeHighestSatisfiedStepIndex0Based("other", some), -1);
  }
  const BattlePassSettingsAsset spaced{.premiumTrackId = " gold "}, blank{.premiumTrackId = " "};
  EXPECT_EQ(Builder::ResolvePremiumTrackId(&spaced), "gold");
  EXPECT_EQ(Builder::ResolvePremiumTrackId(&blank), "battlepass_premium");
  EXPECT_EQ(Builder::ResolvePremiumTrackId(nullptr), "battlepass_premium");
}

TEST(BattlePassUnlocks, AreRemovedAndDiscardedOneByOne) {
  BattlePassPendingUnlockCache cache;
  const auto all = [](const auto&) { return true; };
  cache.AddUnlock({"a", "t", "1"});
  cache.AddUnlock({"a", "t", "1"});
  cache.AddUnlock({"b", "t", "1"});
  const auto found = cache.FindUnlocks([](const PendingTrackUnlock& one) { return one.ContainerId == "a"; });
  EXPECT_FALSE(cache.RemoveUnlock({"a", "t", "1"}))
      << "an unlock that is still in the list must not count as confirmed";
  EXPECT_TRUE(cache.RemoveUnlock(found.front()));
  EXPECT_FALSE(cache.RemoveUnlock(found.front()));
  EXPECT_EQ(cache.UnlockCount(), 2);
  EXPECT_EQ(found.size(), 2u);
  EXPECT_EQ(cache.Discard(all).size(), 2u);
  EXPECT_FALSE(cache.HasUnlock(all));
  EXPECT_TRUE(cache.RemoveFirstDiscarded(all));
  ASSERT_EQ(cache.CopyDiscarded().size(), 1u);
  EXPECT_EQ(cache.CopyDiscarded()[0].ToText(), "BattlePassDiscardedUnlock(container=b, track=t, instance=1)");
}
TEST(BattlePassData, InspectionFindsMilestonesByTokensAndStatus) {
  const auto needs = [](std::map<std::string, int> what) {
    return BattlePassMilestoneData{{}, {}, std::move(what), {}};
  };
  BattlePassData data;
  data.Tracks["a"].Milestones = {
      {1, needs({{"tokens", 10}})}, {2, needs({{"tokens", 50}})}, {3, needs({{"tokens", 20}})}};
  data.Tracks["a"].Milestones[1].Status = BattlePassMilestoneStatus::Claimed;
  data.Tracks["B"].Milestones = {{7, needs({{"xp", 5}, {"gems", 9}})}};
  using Inspection = BattlePassDataInspection;
  EXPECT_EQ(Inspection::GetHighestSatisfiedMilestoneByTokens("a", {{"tokens", 25}}, data), 3);
  EXPECT_EQ(Inspection::GetHighestSatisfiedMilestoneByTokens("a", {{"Tokens", 25}}, data), std::nullopt);
  EXPECT_EQ(Inspection::GetHighestSatisfiedMilestoneByTokens("B", {}, data), 7)
      << "a milestone that needs two kinds of tokens cannot be checked, and counts as reached";
  EXPECT_EQ(Inspection::GetHighestSatisfiedMilestoneByTokens("c", {{"tokens", 25}}, data), std::nullopt);
  EXPECT_EQ(Inspection::GetBalanceForRequirementKey({{"xp", 4}}, {{"xp", 5}}), 4);
  std::string seen;
  for (const auto& one : Inspection::GetMilestonesByStatus(data, "", BattlePassMilestoneStatus::Unclaimed)) {
    seen += one.TrackId + std::to_string(one.MilestoneNum) + " ";
  }
  EXPECT_EQ(seen, "B7 a2 a3 ");
  EXPECT_EQ(Inspection::GetMilestonesByStatus(data, "a", BattlePassMilestoneStatus::Claimed).size(), 1u);
}

TEST_F(BattlePass, AStepIsReportedOnceEvenIfATrackerShutsTheModuleDown) {
  struct Listener : IBattlePassEventTracker {
    void OnLiveOpsStepReachedBattlePass(const IBattlePassLiveOpsStepReachedBattlePassEvent&) override {
      ending = BattlePassModule::Shutdown();
    }
    base::SharedTask<> ending;
  };
  const auto listener = std::make_shared<Listener>();
  sdk::MorvikTevlaServices::Get<IBattlePassTrackerRegistry>()->Register(listener);
  SignIn("7");
  time.WaitFor(listener->ending);
  EXPECT_EQ(reported.size(), 1u);
  const auto type = StorageType::Of<BattlePassDataCache>();
  Restart(type, client.storage->Flushed(type));
  SignIn("7");
  EXPECT_EQ(reported.size(), 1u);
}
}  // namespace
