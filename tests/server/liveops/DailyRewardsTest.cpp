#include "sdk/core/MorvikTevlaServices.h"
#include "server/liveops/dailyrewards/DailyRewardsImpressionApi.h"
#include "server/liveops/dailyrewards/DailyRewardsModule.h"
#include "server/liveops/dailyrewards/DailyRewardsPostAuthInitializationRunner.h"
#include "server/wire/daily_reward.pb.h"
#include "server/wire/feature_instance.pb.h"
#include "tests/server/liveops/LiveOpsTest.h"
#include "tests/server/support/TestStorage.h"

using namespace server;
namespace api = nakama::api;

namespace {
constexpr auto sync = "nakama.api.DailyReward/DailyRewardSync";
constexpr auto list = "nakama.api.FeatureInstanceService/FeatureInstanceList";

struct DailyRewards : LiveOpsTest<DailyRewardsModule> {
  DailyRewards() {
    client.standIn->On<api::FeatureInstanceListReq, api::FeatureInstanceListResp>(list, [this](const auto&, auto&) {
      api::FeatureInstanceListResp answer;
      for (const std::string& id : containers) {
        answer.add_permanent_instances()->set_feature_id("daily_rewards");
        answer.mutable_permanent_instances()->rbegin()->set_container_id(id);
      }
      return answer;
    });
    client.standIn->On<api::DailyRewardSyncReq, api::DailyRewardSyncResp>(
        sync, [this](const auto&, auto&) { return Answer(); });
  }
  api::DailyRewardSyncResp Answer() const {
    api::DailyRewardSyncResp answer;
    answer.mutable_data()->mutable_streak()->set_status(isRunning ? api::STREAK_RUNNING : api::STREAK_STOPPED);
    api::DailyRewardTrack& track = *answer.mutable_data()->add_tracks();
    track.set_track_id("main");
    for (std::size_t step = 0; step < goals.size(); ++step) {
      track.add_steps()->set_step_num(static_cast<int>(step) + 1);
      track.mutable_steps()->rbegin()->set_status(
          static_cast<api::DailyRewardTrackGoal::DailyRewardTrackGoalStatus>(goals[step] - '0'));
    }
    return answer;
  }
  std::shared_ptr<IDailyRewardsService> Service() { return sdk::MorvikTevlaServices::Get<IDailyRewardsService>(); }
  // Syncs, and returns the events of that sync. Goals are numbered from 1.
  std::string Sync(const std::string& newGoals) {
    goals = newGoals;
    std::string seen;
    const auto container = Service()->Containers().at("a");
    const auto claimable = container->OnGoalBecameClaimable.Add(
        "", [&](const std::string&, const DailyRewardTrackGoal& goal) { seen += "+" + std::to_string(goal.StepNum); });
    const auto claimed = container->OnGoalClaimed.Add(
        "", [&](const std::string&, const DailyRewardTrackGoal& goal) { seen += "!" + std::to_string(goal.StepNum); });
    const auto complete = container->OnTrackCompleted.Add("", [&](const std::string&) { seen += "*"; });
    const auto streak = container->OnStreakStatusChanged.Add(
        "", [&](const DailyRewardStreakData& now) { seen += base::NameOf(now.Status); });
    const auto result = time.Finish(Service()->SyncAllAsync());
    container->OnGoalBecameClaimable.Remove(claimable);
    container->OnGoalClaimed.Remove(claimed);
    container->OnTrackCompleted.Remove(complete);
    container->OnStreakStatusChanged.Remove(streak);
    return result.IsSuccess() ? seen : base::NameOf(result.GetError().GetCode());
  }
  std::vector<std::string> containers{"a"};
  std::string goals = "000";  // 0: not reached, 1: claimable, 2: claimed
  bool isRunning = true;
};

TEST_F(DailyRewards, RaiseEventsForChangesOnly) {
  SignIn("7");
  EXPECT_EQ(DailyRewardsModule::ResultFor("7")->Status, PostAuthInitStatus::Ready);
  EXPECT_EQ(Sync("100"), "+1");
  EXPECT_EQ(Sync("100"), "");
  isRunning = false;
  EXPECT_EQ(Sync("212"), "Stopped!1+2!3");
  EXPECT_EQ(Sync("222"), "!2*");
  EXPECT_EQ(Sync("122"), "");
}

TEST_F(DailyRewards, StartOnceAMissingServiceIsRegistered) {
  using Services = sdk::MorvikTevlaServices;
  Stop();
  const auto storage = Services::Get<IStorageService>();
  Services::Remove<IStorageService>();
  EXPECT_THROW(DailyRewardsModule::Initialize(), base::InvalidOperation);
  Services::Add<IStorageService>(storage);
  Start();
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
}

TEST_F(DailyRewards, AreRemovedWhenTheServerHasNoData) {
  SignIn("7");
  const auto container = Service()->Containers().at("a");
  EXPECT_FALSE(container->CurrentData()->Streak->CurrentCycleTiming);
  client.standIn->On<api::DailyRewardSyncReq, api::DailyRewardSyncResp>(
      sync, [](const auto&, auto&) { return api::DailyRewardSyncResp(); });
  EXPECT_EQ(Sync(""), "");
  EXPECT_EQ(container->CurrentData(), nullptr);
  EXPECT_TRUE(container->IsInitialized());
  client.standIn->On<api::DailyRewardSyncReq, api::DailyRewardSyncResp>(
      sync, [this](const auto&, auto&) { return Answer(); });
  EXPECT_EQ(Sync("210"), "") << "an old claim must not be paid again";
  EXPECT_EQ(Sync("220"), "!2");
}

TEST_F(DailyRewards, FailedAnswersAndUnknownNumbersAreIgnored) {
  SignIn("7");
  client.standIn->On<api::DailyRewardSyncReq, api::DailyRewardSyncResp>(sync, [this](const auto&, auto&) {
    api::DailyRewardSyncResp answer = Answer();
    answer.set_epic_failure(goals[0] == '2');
    answer.mutable_data()->mutable_streak()->set_status(static_cast<api::DailyRewardStreakStatus>(7));
    return answer;
  });
  EXPECT_EQ(Sync("222"), "") << "after a failure of the server, the stored state must not change";
  EXPECT_TRUE(log.Has("Server returned an epic failure for the Daily Rewards request."));
  EXPECT_EQ(Sync("192"), "NotStarted+1!3");
  EXPECT_TRUE(log.Has("Unknown proto goal status: 9, defaulting to NotReached"));
}

TEST_F(DailyRewards, ASyncStopsAtTheFirstContainerWithoutData) {
  containers = {"a", "b"};
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable), 4);
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::NotSynced);
  bool areSynced = false;
  Service()->OnAllSynced.Add("", [&] { areSynced = true; });
  EXPECT_EQ(time.Finish(Service()->SyncAllAsync()), DailyRewardError::RequestFailed);
  EXPECT_EQ(client.standIn->WasAsked(sync).size(), 4u)
      << "the first container must be tried twice for each sync, and the second one never";
  EXPECT_FALSE(areSynced);
  EXPECT_EQ(time.Finish(Service()->SyncAllAsync()), (sdk::Result<bool, DailyRewardError>(true)));
  EXPECT_TRUE(areSynced);
}

TEST_F(DailyRewards, StoredDataAreUsedAndMissedClaimsReportedLater) {
  SignIn("7");
  EXPECT_EQ(Sync("110"), "+1+2");
  Stop();
  const auto pending = time.Finish(client.storage->server::IStorageService::LoadAsync<PendingDailyRewardClaimsCache>());
  pending->Claims = {{"a", "main", 2}, {"a", "main", 2}};
  Start();
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable));
  SignIn("7");
  EXPECT_EQ(DailyRewardsModule::ResultFor("7")->Status, PostAuthInitStatus::NotSynced);
  ASSERT_TRUE(Service()->IsInitialized());
  EXPECT_EQ(Service()->Containers().at("a")->CurrentData()->Tracks.at(0).Steps.size(), 3u);
  EXPECT_EQ(Sync("110"), "");
  EXPECT_EQ(Sync("120"), "!2");
  time.Pass(0);
  EXPECT_EQ(client.storage->Flushed(StorageType::Of<PendingDailyRewardClaimsCache>()), R"({"Claims":[]})");

  client.storage->isFull = true;
  Sync("000");
  time.Pass(0);
  EXPECT_TRUE(log.Has("Data cache flush failed: "));
  client.storage->isFull = false;
  Sync("000");
  time.Pass(0);
  EXPECT_EQ(client.storage->Flushed(StorageType::Of<DailyRewardDataCache>()).find("laimed"), std::string::npos);
}

TEST_F(DailyRewards, AReportedClaimIsRemovedFromTheFileOnceTheDiskHasSpace) {
  Restart(StorageType::Of<PendingDailyRewardClaimsCache>(),
          R"({"Claims":[{"ContainerId":"a","TrackId":"main","StepNum":2}]})");
  SignIn("7");
  client.storage->isFull = true;
  EXPECT_EQ(Sync("020"), "!2");
  time.Pass(0);
  client.storage->isFull = false;
  Sync("020");
  time.Pass(0);
  EXPECT_EQ(client.storage->Flushed(StorageType::Of<PendingDailyRewardClaimsCache>()), R"({"Claims":[]})")
      << "a reported claim must leave the file, otherwise it would be reported again";
}

TEST_F(DailyRewards, EndedRewardsAreRemovedFromTheFileOnceTheDiskHasSpace) {
  SignIn("7");
  containers.clear();
  client.storage->isFull = true;
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::NoActiveInstance);
  client.storage->isFull = false;
  SignIn("7");
  EXPECT_EQ(client.storage->Flushed(StorageType::Of<DailyRewardDataCache>()), R"({"DataByContainerId":{}})");
}

TEST_F(DailyRewards, AClaimIsReportedOnceEvenIfAnEarlierSyncFailsLate) {
  SignIn("7");
  EXPECT_EQ(Sync("100"), "+1");
  client.standIn->Next(sync, Fault::Slow(300));
  const auto late = Service()->SyncAllAsync();
  time.Pass(1);
  EXPECT_EQ(Sync("200"), "!1");
  time.Finish(late);
  EXPECT_EQ(Sync("200"), "");
}

TEST_F(DailyRewards, AnOutdatedAnswerChangesNothing) {
  SignIn("7");
  EXPECT_EQ(Sync("100"), "+1");
  client.standIn->Next(sync, Fault::Slow(5));
  const auto late = Service()->SyncAllAsync();
  time.Pass(1);
  EXPECT_EQ(Sync("200"), "!1");
  EXPECT_EQ(time.Finish(late), (sdk::Result<bool, DailyRewardError>(true)));
  EXPECT_EQ(Sync("200"), "") << "an outdated answer must not make a claim count again";
}

TEST_F(DailyRewards, AMissedClaimIsReportedOnceEvenIfItsHandlerSyncsAgain) {
  SignIn("7");
  goals = "200";
  time.Finish(Service()->SyncAllAsync());
  const auto storage = client.storage;
  time.Finish(storage->server::IStorageService::LoadAsync<PendingDailyRewardClaimsCache>())->Claims = {
      {"a", "main", 1}};
  int told = 0;
  Service()->Containers().at("a")->OnGoalClaimed.Add("", [&](const std::string&, const DailyRewardTrackGoal&) {
    if (++told < 3) time.Finish(Service()->SyncAllAsync());
  });
  time.Finish(Service()->SyncAllAsync());
  EXPECT_EQ(told, 1);
}

TEST_F(DailyRewards, AFileThatCannotBeReadIsNeverOverwritten) {
  const std::string written = R"({"DataByContainerId":{"a":{}}})";
  Restart(StorageType::Of<DailyRewardDataCache>(), written);
  client.storage->reading = MemoryStorage::Reading::Fails;
  SignIn("7");
  EXPECT_TRUE(Service()->IsInitialized());
  EXPECT_EQ(client.storage->Flushed(StorageType::Of<DailyRewardDataCache>()), written);
  client.storage->Invalidate({StorageType::Of<Purse>()});
  EXPECT_TRUE(Service()->Containers().empty()) << "data of the previous player must not stay visible";
}

TEST_F(DailyRewards, AStoredNullIsNotShownWithoutAConnection) {
  Restart(StorageType::Of<DailyRewardDataCache>(), R"({"DataByContainerId":{"a":null}})");
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable), 9);
  SignIn("7");
  EXPECT_EQ(Service()->Containers().at("a")->CurrentData(), nullptr);
  EXPECT_FALSE(Service()->IsInitialized());

  Restart(StorageType::Of<DailyRewardDataCache>(), R"({"DataByContainerId":{"a":{"Streak":null,"Tracks":[]}}})");
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable), 9);
  SignIn("7");
  EXPECT_NE(Service()->Containers().at("a")->CurrentData(), nullptr) << "an empty stored state must be used, too";
}

TEST_F(DailyRewards, AreLoadedAgainAfterTheStorageWasShutDown) {
  client.storage->reading = MemoryStorage::Reading::IsShutDown;
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready) << "the rewards must work with the server's data";
  EXPECT_EQ(client.storage->Flushed(StorageType::Of<DailyRewardDataCache>()), "")
      << "without the owner, nothing may be written";
  client.storage->reading = MemoryStorage::Reading::Works;
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  EXPECT_NE(client.storage->Flushed(StorageType::Of<DailyRewardDataCache>()), "");
}

TEST_F(DailyRewards, UseTheServersDataWhileTheStorageIsBusy) {
  client.storage->reading = MemoryStorage::Reading::IsBusy;
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  client.storage->reading = MemoryStorage::Reading::Works;
  EXPECT_EQ(Sync("100"), "+1");
  EXPECT_EQ(client.storage->Flushed(StorageType::Of<DailyRewardDataCache>()), "")
      << "a file that could not be read must not be overwritten";
}

TEST_F(DailyRewards, ACancelledWriteIsMadeUpForByTheNextSync) {
  SignIn("7");
  client.storage->isCancelling = true;
  Sync("100");
  time.Pass(0);
  EXPECT_TRUE(log.Has("Data cache flush cancelled; coordinator stops without retrying."));
  client.storage->isCancelling = false;
  time.Pass(0);
  const auto written = [&] { return client.storage->Flushed(StorageType::Of<DailyRewardDataCache>()); };
  EXPECT_EQ(written().find("Unclaimed"), std::string::npos);
  Sync("100");
  time.Pass(0);
  EXPECT_NE(written().find("Unclaimed"), std::string::npos);
}

TEST_F(DailyRewards, ContainersKeepTheOrderOfTheirBinding) {
  containers = {"b", "a", "b", "c"};
  SignIn("7");
  std::string ids;
  for (const auto& [id, container] : Service()->Containers()) ids += id;
  EXPECT_EQ(ids, "bac");
}

TEST_F(DailyRewards, ABindWritesTheFileOnlyIfContainersWereRemoved) {
  SignIn("7");
  client.storage->isFull = true;
  for (const std::string id : {"a", "b"}) {
    time.Finish(Service()->BindContainerIds({id}));
    time.Pass(0);
    EXPECT_EQ(log.Has("Data cache flush failed: "), id == "b");
  }
}

TEST_F(DailyRewards, AreReadyEvenIfAFullDiskKeepsOldClaims) {
  Restart(StorageType::Of<PendingDailyRewardClaimsCache>(),
          R"({"Claims":[{"ContainerId":"gone","TrackId":"main","StepNum":2}]})");
  client.storage->isFull = true;
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  EXPECT_TRUE(log.Has("PendingClaimsCache: pruned 1 stale pending claim(s) for unbound containers."));
  EXPECT_TRUE(log.Has("Pending-claims cache flush failed: "));
  client.storage->isFull = false;
  Sync("000");
  time.Pass(0);
  EXPECT_EQ(client.storage->Flushed(StorageType::Of<PendingDailyRewardClaimsCache>()), R"({"Claims":[]})");
}

TEST_F(DailyRewards, ALateAnswerDoesNotStoreARemovedContainerAgain) {
  containers = {"a", "b"};
  SignIn("7");
  const auto storage = client.storage;
  time.Finish(storage->server::IStorageService::LoadAsync<PendingDailyRewardClaimsCache>())->Claims = {
      {"a", "main", 1}};
  storage->writingMs = 2000;
  client.standIn->Next(sync, Fault::Slow(1));
  const auto late = Service()->SyncAllAsync();
  time.Finish(Service()->BindContainerIds({"b"}));
  time.Finish(late);
  time.Pass(10);
  EXPECT_EQ(storage->Flushed(StorageType::Of<DailyRewardDataCache>()).find("\"a\""), std::string::npos);
}

TEST_F(DailyRewards, AStoppedServiceDoesNotUseTheStorage) {
  SignIn("7");
  const auto service = Service();
  EXPECT_EQ(sdk::MorvikTevlaServices::Get<IDailyRewardFeatureInstanceAssociationCache>()->TryGetInstanceId("a"), "a");
  Stop();
  EXPECT_FALSE(sdk::MorvikTevlaServices::TryGet<IDailyRewardTrackerRegistry>());
  client.storage->reading = MemoryStorage::Reading::IsShutDown;
  time.Finish(service->BindContainerIds({"a"}));
  EXPECT_TRUE(log.Has("BindContainerIds ignored: the Daily Rewards service has shut down."));
  EXPECT_TRUE(service->Containers().empty());
}

TEST_F(DailyRewards, AStoppedServiceDoesNotEmptyTheFile) {
  SignIn("7");
  client.storage->writingMs = 2000;
  Sync("100");
  const auto emptying =
      std::dynamic_pointer_cast<IEmptyOnlineSnapshotApplier>(Service())->ApplyEmptyOnlineSnapshotAsync({});
  Stop();
  time.WaitFor(emptying);
  EXPECT_NE(client.storage->Flushed(StorageType::Of<DailyRewardDataCache>()), R"({"DataByContainerId":{}})");
}

TEST_F(DailyRewards, AShutdownDoesNotWaitForAHangingStorage) {
  client.storage->reading = MemoryStorage::Reading::Hangs;
  SignIn("7", 1);
  const auto ending = DailyRewardsModule::Shutdown();
  time.Pass(1);
  EXPECT_TRUE(ending.HasEnded());
}

TEST_F(DailyRewards, DataOfTheNextPlayerRaiseNoEventsInOldContainers) {
  SignIn("7");
  goals = "222";
  int claimed = 0;
  Service()->Containers().at("a")->OnGoalClaimed.Add("", [&](const std::string&, const auto&) { ++claimed; });
  client.player->OnPostAuthentication().Add("", [&](std::string, bool, base::CancellationToken) -> base::SharedTask<> {
    co_await base::Settled(Service()->SyncAllAsync());  // the new player's containers are not listed yet
  });
  client.standIn->Next(list, Fault::Slow(5));
  SignIn("8");
  EXPECT_EQ(claimed, 0);
}

TEST_F(DailyRewards, NoMoreClaimsAreReportedAfterAChangeOfThePlayer) {
  SignIn("7");
  goals = "222";
  int claimed = 0;
  Service()->Containers().at("a")->OnGoalClaimed.Add("", [&](const std::string&, const auto&) {
    ++claimed;
    client.storage->Invalidate();
  });
  time.Finish(Service()->SyncAllAsync());
  EXPECT_EQ(claimed, 1);
}

TEST_F(DailyRewards, EveryClaimIsReportedEvenIfASubscriberStopsTheModule) {
  SignIn("7");
  base::SharedTask<> ending;
  Service()->Containers().at("a")->OnDataUpdated.Add("", [&](const auto&) { ending = DailyRewardsModule::Shutdown(); });
  EXPECT_EQ(Sync("220"), "!1!2");
  time.WaitFor(ending);
}

TEST_F(DailyRewards, EveryClaimIsReportedEvenIfASubscriberBindsAgain) {
  SignIn("7");
  base::SharedTask<> binding;
  Service()->Containers().at("a")->OnDataUpdated.Add("", [&](const auto&) {
    binding = Service()->BindContainerIds({"a"});
    time.Pass(1);
  });
  EXPECT_EQ(Sync("220"), "!1!2");
  time.WaitFor(binding);
}

TEST_F(DailyRewards, AreNotReportedAsReadyIfASubscriberChangesThePlayer) {
  SignIn("7");
  time.Finish(Service()->BindContainerIds({"b"}));
  const auto container = Service()->Containers().at("b");
  bool areReady = false;
  container->OnDataUpdated.Add("", [&](const auto&) { client.storage->Invalidate(); });
  container->OnFirstInitialized.Add("", [&] { areReady = true; });
  time.Finish(Service()->SyncAllAsync());
  EXPECT_FALSE(areReady);
}

TEST_F(DailyRewards, AreNotReportedAsSyncedIfASubscriberChangesThePlayer) {
  SignIn("7");
  time.Finish(Service()->BindContainerIds({"a"}));
  bool areSynced = false;
  Service()->OnInitialized.Add("", [&] { client.storage->Invalidate(); });
  Service()->OnAllSynced.Add("", [&] { areSynced = true; });
  EXPECT_EQ(time.Finish(Service()->SyncAllAsync()), (sdk::Result<bool, DailyRewardError>(false)));
  EXPECT_FALSE(areSynced);
}

TEST_F(DailyRewards, ALostAnswerForUnboundContainersIsNoFailure) {
  SignIn("7");
  client.standIn->Next(sync, Fault::Slow(300));
  const auto late = Service()->SyncAllAsync();
  time.Pass(1);
  client.storage->Invalidate();
  EXPECT_TRUE(Service()->Containers().empty());
  EXPECT_EQ(time.Finish(late), (sdk::Result<bool, DailyRewardError>(false)));
  EXPECT_TRUE(log.Has("SyncAllAsync finished after the Daily Rewards bindings were dropped"));
}

TEST_F(DailyRewards, CanBeInitializedFromTheRegistrationCallback) {
  Stop();
  sdk::MorvikTevlaServices::WhenServiceRegistered<IDailyRewardsService>(
      [](const auto&) { (void)DailyRewardsModule::InitializeAfterAuthenticationAsync("7", {}); });
  Start();
  EXPECT_FALSE(log.Has("InitializeAfterAuthenticationAsync skipped"));
}

TEST_F(DailyRewards, CanBeInitializedWithoutTheModule) {
  SignIn("7");
  const auto service = Service();
  const auto instances = sdk::MorvikTevlaServices::Get<IFeatureInstanceService>();
  const auto associations = std::make_shared<DailyRewardFeatureInstanceAssociationCache>();
  const auto run = [&](auto featureInstances, bool isCurrent) {
    return time.Finish(DailyRewardsPostAuthInitializationRunner::RunAsync(service, featureInstances, associations, "7",
                                                                          {}, [=] { return isCurrent; }));
  };
  EXPECT_EQ(run(instances, false), PostAuthInitStatus::UserChanged);
  containers = {"b"};
  EXPECT_EQ(run(decltype(instances)(), true), PostAuthInitStatus::NotSynced);
  EXPECT_TRUE(Service()->Containers().contains("a")) << "without the list of instances, the containers must stay";
  instances->InvalidateListCache();
  EXPECT_EQ(run(instances, true), PostAuthInitStatus::Ready);
  EXPECT_TRUE(Service()->Containers().contains("b"));
  EXPECT_THROW(time.Finish(DailyRewardsPostAuthInitializationRunner::SyncAllOrLogAsync(nullptr, {})),
               base::ArgumentNullError);
}

TEST_F(DailyRewards, TheModuleInitializesTheServiceRegisteredByTheGame) {
  using Services = sdk::MorvikTevlaServices;
  struct OwnRewards : IDailyRewardsService {
    ContainerMap Containers() override { return bound; }
    bool IsInitialized() override { return false; }
    base::FreeTask<> BindContainerIds(std::vector<std::string> ids, base::CancellationToken) override {
      for (const std::string& id : ids) bound.Add(id, nullptr);
      co_return;
    }
    base::FreeTask<sdk::Result<bool, DailyRewardError>> SyncAllAsync(base::CancellationToken) override {
      ++syncs;
      co_return true;
    }
    base::FreeTask<> ShutdownAsync() override { co_return; }
    ContainerMap bound;
    int syncs = 0;
  };
  const auto reset = [&] {
    StorageClearedSignal::Cleared().Raise(StorageClearReason::LocalDataReset);
    time.Pass(30);
  };
  const auto own = std::make_shared<OwnRewards>();
  const auto modules = Service();
  Services::Remove<IDailyRewardsService>();
  SignIn("7");
  EXPECT_TRUE(log.Has("InitializeAfterAuthenticationAsync skipped: IDailyRewardsService is not registered"));
  log.text.clear();
  reset();
  EXPECT_FALSE(log.Has("InitializeAfterAuthenticationAsync skipped"))
      << "after a reset without a sign-in, nothing may be logged";
  Services::Add<IDailyRewardsService>(own);
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  EXPECT_TRUE(own->bound.contains("a"));
  EXPECT_TRUE(modules->Containers().empty());
  reset();
  EXPECT_EQ(own->syncs, 1) << "a service of the game handles a reset itself, so the module must not sync it again";
  time.Finish(modules->ShutdownAsync());
}

TEST_F(DailyRewards, AreSyncedAgainAfterAResetOfThePlayersData) {
  SignIn("7");
  const auto before = client.standIn->WasAsked(sync).size();
  StorageClearedSignal::Cleared().Raise(StorageClearReason::LocalDataReset);
  time.Pass(30);
  EXPECT_EQ(client.standIn->WasAsked(sync).size(), before + 1);
  EXPECT_EQ(DailyRewardsModule::ResultFor("7")->Status, PostAuthInitStatus::Ready);
  EXPECT_TRUE(Service()->Containers().contains("a"));
}

TEST_F(DailyRewards, BelongToOnePlayer) {
  SignIn("7");
  client.standIn->Next(sync, Fault::Slow(10));
  const auto syncing = Service()->SyncAllAsync();
  time.Pass(1);
  client.storage->Invalidate();
  EXPECT_TRUE(Service()->Containers().empty());
  EXPECT_EQ(time.Finish(syncing), (sdk::Result<bool, DailyRewardError>(false)));
  EXPECT_EQ(client.storage->Flushed(StorageType::Of<DailyRewardDataCache>()), "");

  SignIn("7");
  goals = "222";
  client.standIn->Next(sync, Fault::Slow(40));
  const auto late = Service()->SyncAllAsync();
  time.Pass(1);
  client.storage->Invalidate();
  containers = {"a", "b", "a"};
  goals = "000";
  SignIn("8");
  time.Finish(late);
  EXPECT_EQ(client.storage->Flushed(StorageType::Of<DailyRewardDataCache>()).find("Claimed"), std::string::npos);
  EXPECT_EQ(Service()->Containers().size(), 2u);
  containers.clear();
  SignIn("9");
  EXPECT_EQ(DailyRewardsModule::ResultFor("9")->Status, PostAuthInitStatus::NoActiveInstance);
  time.Pass(0);
  EXPECT_EQ(client.storage->Flushed(StorageType::Of<DailyRewardDataCache>()), R"({"DataByContainerId":{}})");
  time.Finish(client.player->SignOut());
  EXPECT_EQ(time.Finish(Service()->SyncAllAsync()), DailyRewardError::NotReady);
}
}  // namespace
