#include <thread>

#include "sdk/core/MorvikTevlaServices.h"
#include "server/liveops/lavaquest/LavaQuestContainerHandler.h"
#include "server/liveops/lavaquest/LavaQuestLogger.h"
#include "server/liveops/lavaquest/LavaQuestModule.h"
#include "server/liveops/lavaquest/LavaQuestPostAuthInitializationRunner.h"
#include "server/liveops/lavaquest/LavaQuestTrackerRegistry.h"
#include "server/wire/lava_quest.pb.h"
#include "tests/sdk/support/TestIdentity.h"
#include "tests/server/liveops/LiveOpsTest.h"
#include "tests/server/support/StandInLiveOps.h"

using namespace server;
namespace api = nakama::api;

namespace {
constexpr auto sync = "nakama.api.LavaQuest/LavaQuestSync";

// The member answer stands for the server's state. The handler copies it when it is called, so a
// test changes the server by editing that member before the next request is handled.
struct LavaQuest : LiveOpsTest<LavaQuestModule> {
  LavaQuest() {
    liveOps.Run("lava_quest", "a");
    client.standIn->On<api::LavaQuestSyncReq, api::LavaQuestSyncResp>(sync,
                                                                      [this](const auto&, auto&) { return answer; });
    // The same clock object stays in the fixture, so a test can put it wrong or remove and restore
    // the service later.
    sdk::MorvikTevlaServices::Add<sdk::ITrustedTimeService>(clock);
    sdk::MorvikTevlaServices::Add<sdk::IConnectivityService>(std::make_shared<TestNetwork>());
    Hear([this](const std::string& name, const sdk::Properties& event) {
      if (name == "qb_lava_quest_step_reached") reported.push_back(event);
    });
  }
  // Sets the server's answer.
  void Answer(int runId, api::LavaQuestRunStatus state, int step = 0, int resurrections = 0) {
    // Clearing first matters: a status, failure flag or cooldown set by an earlier step of a test
    // would otherwise leak into this answer.
    answer.Clear();
    api::LavaQuestData& data = *answer.mutable_data();
    data.set_state(state);
    // With five levels, steps run from 0 to 4, so a higher step is reported as 4.
    data.mutable_info()->set_total_levels(5);
    data.mutable_run()->set_run_id(runId);
    data.mutable_run()->set_current_step(step);
    data.mutable_run()->set_resurrect_count(resurrections);
    (*data.mutable_run()->mutable_prize())["coins"] = 10;
  }
  // The end is given relative to now and negative while the cooldown still runs: -120 means 120
  // seconds are left.
  void AnswerLost(int runId, int cooldownEnd) {
    Answer(runId, api::LAVA_QUEST_RUN_STATE_LOST);
    answer.mutable_data()->mutable_cooldown()->set_end_delta_seconds(cooldownEnd);
  }
  // Looked up anew on every call, because a bind or another sign-in can replace the container that
  // a test got before. Container "a" must be bound.
  std::shared_ptr<ILavaQuestContainer> Container() { return LavaQuestModule::Api()->Containers().at("a"); }
  sdk::Result<LavaQuestSyncResult, LavaQuestError> Sync() { return time.Finish(Container()->SyncAsync()); }
  // Returns the events of a sync, and the run after it: "won 3 Won".
  std::string Follow() {
    std::string seen;
    const auto container = Container();
    const auto listen = [&](auto& event, const char* name) {
      // Drops the listeners of the previous call, which refer to that call's local string and
      // would write to it after its end.
      event.RemoveAll();
      event.Add("", [&seen, name](const LavaQuestRun&) { seen += std::string(name) + " "; });
    };
    listen(container->OnRunStarted, "started");
    listen(container->OnRunWon, "won");
    listen(container->OnRunLost, "lost");
    listen(container->OnRunResurrected, "resurrected");
    listen(container->OnRewardClaimed, "claimed");
    Sync();
    const auto& run = container->CurrentData()->Run;
    // Events come in the order they were raised, then the run id and state. "started 2 Active"
    // means one event, while "2 Lost" means that the sync raised none of the five.
    return seen + (run ? std::to_string(run->RunId) + " " + base::NameOf(run->State) : "no run");
  }
  // Reads the record through the storage service, so tests see what the module has stored and not
  // just what a container holds.
  std::shared_ptr<LavaQuestDataCache> Cache() {
    return time.Finish(client.storage->server::IStorageService::LoadAsync<LavaQuestDataCache>());
  }

  const std::shared_ptr<TestDeviceTime> clock = std::make_shared<TestDeviceTime>();
  StandInLiveOps liveOps{client.standIn};
  api::LavaQuestSyncResp answer;
  std::vector<sdk::Properties> reported;
};

// The bind of "b" lets the next round raise OnInitialized again, although the sign-in came before.
// Its subscriber invalidates the storage in the middle of the round, so the round must end as
// dropped and must not go on to raise OnAllSynced.
TEST_F(LavaQuest, ASubscriberMayDropTheBindingsAtTheFirstSync) {
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING);
  SignIn("7");
  const auto service = LavaQuestModule::Api();
  time.Finish(service->BindContainerIds({"b"}));
  bool areSynced = false;
  service->OnInitialized.Add("", [&] { client.storage->Invalidate(); });
  service->OnAllSynced.Add("", [&] { areSynced = true; });
  EXPECT_EQ(time.Finish(service->SyncAllAsync()).Value().Status, LavaQuestSyncAllStatus::BindingsDropped);
  EXPECT_FALSE(areSynced);
}

TEST_F(LavaQuest, ASignOutFirstUploadsTheProgressOfTheRun) {
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING, 1);
  SignIn("7");
  EXPECT_FALSE(UnsyncedChangesBeforeLogout::HasUnsyncedChanges());
  // A changed copy is handed back to the container, which makes step 3 local progress that the
  // server, still at step 1, has not heard of.
  LavaQuestData further = *Container()->CurrentData();
  further.Run->CurrentStep = 3;
  Container()->SetCurrentData(further);
  // While the server refuses, the progress cannot be uploaded, and the logout must be told so
  // instead of losing the step silently.
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable), 9);
  EXPECT_FALSE(TellBeforeLogout());
  client.standIn->CalmDown();
  EXPECT_TRUE(TellBeforeLogout());
  // This copy keeps the number of requests before the last call, so the comparison below shows
  // whether that call sent one.
  const auto asked = client.standIn->WasAsked(sync);
  EXPECT_NE(asked.back().request.find("current_step: 3"), std::string::npos) << asked.back().request;
  EXPECT_TRUE(TellBeforeLogout());
  EXPECT_EQ(client.standIn->WasAsked(sync).size(), asked.size()) << "without changes, nothing may be sent";
}

TEST_F(LavaQuest, TheServersRunIsUsedUnlessItIsOutdated) {
  using enum api::LavaQuestRunStatus;
  Answer(1, LAVA_QUEST_RUN_STATE_RUNNING);
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  // The rows build on each other: every answer is judged against the run left by the rows before
  // it, so their order cannot be changed. The run id is compared first, as in the third row, where
  // run 1 cannot replace run 2. Within run 2, a higher resurrection count turns the running answer
  // into a "resurrected" event.
  const struct {
    int run;
    api::LavaQuestRunStatus state;
    int resurrections;
    const char* expected;
  } answers[] = {
      {1, LAVA_QUEST_RUN_STATE_LOST, 0, "1 Active"},  // the run may have been revived in the meantime
      {2, LAVA_QUEST_RUN_STATE_LOST, 0, "lost 2 Lost"},
      {1, LAVA_QUEST_RUN_STATE_WON, 0, "2 Lost"},  // an outdated answer
      {2, LAVA_QUEST_RUN_STATE_RUNNING, 0, "started 2 Active"},
      {2, LAVA_QUEST_RUN_STATE_RUNNING, 1, "resurrected 2 Active"},
      {2, LAVA_QUEST_RUN_STATE_WON, 1, "won 2 Won"},
      {2, LAVA_QUEST_RUN_STATE_CLAIMED, 1, "claimed 2 Claimed"},
      {2, LAVA_QUEST_RUN_STATE_WON, 1, "2 Claimed"},  // a claimed reward stays claimed
  };
  for (const auto& one : answers) {
    Answer(one.run, one.state, 0, one.resurrections);
    EXPECT_EQ(Follow(), one.expected);
  }
  // The request names the run the client holds, here run 2 after the answers for run 1 were passed
  // over.
  EXPECT_NE(client.standIn->WasAsked(sync).back().request.find("run_id: 2"), std::string::npos);
  answer.Clear();
  // This answer carries no data at all. The status alone must remove the run, while the quest's
  // Info from earlier answers stays.
  answer.set_status(api::LAVA_QUEST_SYNC_STALE_CYCLE);
  EXPECT_EQ(Follow(), "no run");
  EXPECT_TRUE(Container()->CurrentData()->Info);
}

// A step counts as reported across cut connections, repeated syncs and a restart of the module, so
// the number of events must grow by one per new step and not per answer.
TEST_F(LavaQuest, EachStepIsReportedOnceDespiteLostAnswersAndRestarts) {
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING, 2);
  client.standIn->Next(sync, Fault::Cut());
  SignIn("7");
  ASSERT_EQ(reported.size(), 1u);
  // Step 9 is beyond the five levels. The event for the won run therefore says step 4 and marks it
  // as the last.
  Answer(1, api::LAVA_QUEST_RUN_STATE_WON, 9);
  client.standIn->Next(sync, Fault::Cut());
  // The answer was lost on its way, so the sync falls back to the cached run at step 2, which has
  // already been reported.
  EXPECT_TRUE(Sync().Value().FromCache);
  EXPECT_EQ(reported.size(), 1u);
  // The first sync gets the won run and reports it. The second sync, and the one after the
  // restart, must add nothing.
  Sync();
  Sync();
  Stop();
  Start();
  SignIn("7");
  ASSERT_EQ(reported.size(), 2u);
  const auto tell = [&](const char* key) { return reported[1].Find(key)->ToJson(); };
  // The three values are joined: step 4, last step true and the instance id "a-1", which belongs
  // to container "a".
  EXPECT_EQ(tell("current_step") + tell("is_last_step") + tell("feature_instance_id"), "4true\"a-1\"");
  EXPECT_EQ(tell("rewards"), base::JsonOf(std::string(R"([{"item":"coins","nb_units":10}])")));
  EXPECT_EQ(
      tell("tracks"),
      base::JsonOf(std::string(R"({"tracks":[{"track_id":"lava_quest","participation_count":0,"current_step":4}]})")));

  reported.clear();
  for (int won = 0; won <= 5; ++won) {  // the next run, level by level
    // The steps sent are 0, 1, 2, 3, 4 and 4 again, the last time with the run won. Since step 4
    // was reported while the run was still active, winning adds no sixth event.
    Answer(2, won < 5 ? api::LAVA_QUEST_RUN_STATE_RUNNING : api::LAVA_QUEST_RUN_STATE_WON, std::min(won, 4));
    Sync();
    Sync();
  }
  std::string steps;
  for (const sdk::Properties& event : reported) steps += event.Find("current_step")->ToJson();
  EXPECT_EQ(steps, "01234");
}

// A step waits for the id of its feature instance. It is reported with the id as soon as the list
// of instances arrives, or with an empty id once the run has moved on to another step, so that no
// step is lost.
TEST_F(LavaQuest, AStepIsReportedOnceItsFeatureInstanceIsKnown) {
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING, 1);
  SignIn("7");
  Stop();
  Start();
  reported.clear();
  struct Listener : ILavaQuestEventTracker {
    void OnLiveOpsStepReachedLavaQuest(const ILavaQuestLiveOpsStepReachedLavaQuestEvent& event) override {
      heard += event.EventName() + event.ToLiveOpsStepReachedParameters().Find("current_step")->ToJson();
      // A failing tracker must not stop the others: the fixture still has to receive both events,
      // and this listener has to be called again for the second one.
      throw std::runtime_error("its own fault");
    }
    std::string heard;
  };
  const auto listener = std::make_shared<Listener>();
  sdk::MorvikTevlaServices::Get<ILavaQuestTrackerRegistry>()->Register(listener);
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING, 2);
  // Without the list the sign-in cannot finish as synced, yet the container already holds step 2.
  // The event is held back, as the empty list of reports shows.
  client.standIn->Next("nakama.api.FeatureInstanceService/FeatureInstanceList", Fault::Refuse(StatusCode::Unavailable),
                       2);
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::NotSynced);
  EXPECT_EQ(Container()->CurrentData()->Run->CurrentStep, 2);
  EXPECT_TRUE(reported.empty());
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING, 3);
  // The run goes from step 2 to 3 while the instance is still unknown, so step 2 is reported now,
  // without an id. The sign-in after it brings the list and releases step 3 with "a-1".
  Sync();
  SignIn("7");
  ASSERT_EQ(reported.size(), 2u);
  EXPECT_EQ(reported[0].Find("feature_instance_id")->ToJson(), "\"\"") << "the step was over before the list came";
  EXPECT_EQ(reported[1].Find("feature_instance_id")->ToJson(), "\"a-1\"");
  EXPECT_EQ(listener->heard, "qb_lava_quest_step_reached2qb_lava_quest_step_reached3");
}

// A container built by hand, outside the module's service, reports at its first sync. It has no
// source for an instance id, so it must not wait for one and sends an empty string.
TEST_F(LavaQuest, AContainerCreatedByTheCallerReportsItsSteps) {
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING, 2);
  SignIn("7");
  reported.clear();
  const LiveOpsTexts texts{};
  const auto lose = [] { return [] {}; };
  const auto caches = LiveOpsCaches::Create(texts, LavaQuestLog(), client.storage,
                                            {{StorageType::Of<LavaQuestDataCache>()}}, lose, [] {});
  // The caches are run before the handler uses them, with a load that has nothing to wait for.
  time.Finish(caches->RunAsync([] { return base::AllOf({}); }));
  // A separate registry: the event reaches the fixture through the tracker registered here, not
  // through the module's own trackers.
  const auto trackers = std::make_shared<LavaQuestTrackerRegistry>();
  trackers->Register(std::make_shared<LavaQuestKelEventTracker>());
  const LavaQuestNeeds needs{
      .client = client.server->GetClient<ILavaQuestClient>(), .trustedTime = clock, .trackers = trackers};
  const auto own = std::make_shared<LavaQuestContainerHandler>("b", std::make_shared<LavaQuestNeeds>(needs), caches);
  time.Finish(own->SyncAsync({}));
  ASSERT_EQ(reported.size(), 1u);
  EXPECT_EQ(reported[0].Find("feature_instance_id")->ToJson(), "\"\"");
}

// Goes through the cases where local data and the server's answer compete. Changes made while a
// request is under way win over its answer, and the next request carries them.
TEST_F(LavaQuest, ProgressOfTheGameIsKeptAndSentToTheServer) {
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING, 1);
  SignIn("7");
  LavaQuestData data = *Container()->CurrentData();
  // The delay leaves room to change the data after the request was sent. The answer says step 1,
  // the game has reached 2, and the result must be 2.
  client.standIn->Next(sync, Fault::Slow(5));
  const auto syncing = Container()->SyncAsync();
  data.Run->CurrentStep = 2;  // before the server has answered
  Container()->SetCurrentData(data);
  EXPECT_EQ(time.Finish(syncing).Value().Data->Run->CurrentStep, 2);

  // An answer without a run does not remove a run that has begun since.
  for (const auto status : {api::LAVA_QUEST_SYNC_OK, api::LAVA_QUEST_SYNC_STALE_RUN_ID}) {
    answer.set_status(status);
    answer.mutable_data()->clear_run();
    client.standIn->Next(sync, Fault::Slow(5));
    const auto asking = Container()->SyncAsync();
    // The new run begins after the request has left, so the missing run in the answer refers to
    // the one before. The ids go from 1 to 2 in the first pass and to 3 in the second.
    ++data.Run->RunId;
    Container()->SetCurrentData(data);
    const auto seen = time.Finish(asking).Value().Data;
    ASSERT_TRUE(seen->Run);
    EXPECT_EQ(seen->Run->RunId, data.Run->RunId);
  }
  answer.set_status(api::LAVA_QUEST_SYNC_OK);

  data.Run->State = LavaQuestRunState::Lost;
  Container()->SetCurrentData(data);
  // Noted at the moment of the loss. The sync comes 100 seconds later, and its request must carry
  // this time and not its own.
  const std::string lostAt = std::to_string(TestTime().Timestamp());
  time.Pass(100);
  AnswerLost(data.Run->RunId, -60);
  Sync();
  const std::string told = client.standIn->WasAsked(sync).back().request;
  EXPECT_NE(told.find("LOST"), std::string::npos);
  EXPECT_NE(told.find(lostAt), std::string::npos) << told;
  EXPECT_EQ(Container()->CurrentData()->Run->State, LavaQuestRunState::Lost);
  // A state outside the enum cannot be translated for the request. The sync logs that, sends
  // nothing and answers from the cache, so the count of requests stays the same.
  data.Run->State = static_cast<LavaQuestRunState>(9);
  Container()->SetCurrentData(data);
  const std::size_t asked = client.standIn->WasAsked(sync).size();
  EXPECT_TRUE(Sync().Value().FromCache);
  EXPECT_TRUE(log.Has("Unknown LavaQuestRunState value: 9."));
  EXPECT_EQ(client.standIn->WasAsked(sync).size(), asked);
}

TEST_F(LavaQuest, AChangeOnAFullDiskIsWrittenAtTheShutdown) {
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING, 1);
  SignIn("7");
  LavaQuestData data = *Container()->CurrentData();
  data.Run->CurrentStep = 3;
  client.storage->isFull = true;
  Container()->SetCurrentData(data);
  // Lets the write be attempted while the disk is full. Only the shutdown that follows, with space
  // again, can bring step 3 into the file.
  time.Pass(1);
  client.storage->isFull = false;
  Stop();
  LavaQuestDataCache kept;
  ASSERT_TRUE(base::FromJson(client.storage->Flushed(StorageType::Of<LavaQuestDataCache>()), kept));
  EXPECT_EQ(kept.DataByContainerId.at("a").Run->CurrentStep, 3);
}

// For one and the same loss, the stored cooldown may shrink but not grow, and the time of the loss
// stays fixed. Another run starts afresh, and a running one removes both entries.
TEST_F(LavaQuest, TheCooldownAfterALossIsNeverProlonged) {
  const auto left = [&] {
    const auto& seconds = Cache()->CooldownSecondsByContainerId;
    // A missing entry counts as zero, so a zero here does not tell whether the cooldown ended or
    // was removed.
    return seconds.contains("a") ? seconds.at("a") : 0;
  };
  AnswerLost(1, -120);
  SignIn("7");
  const base::Date lostAt = Cache()->TrueLossAtUtcByContainerId.at("a");
  EXPECT_EQ(left(), 120);
  AnswerLost(1, -90);
  Sync();
  EXPECT_EQ(left(), 90);
  AnswerLost(1, -100);  // an outdated answer
  Sync();
  EXPECT_EQ(left(), 90);
  // Once the server has said zero, the cooldown is over for this loss, and the 50 seconds that
  // follow must not bring it back.
  AnswerLost(1, 0);
  Sync();
  AnswerLost(1, -50);
  Sync();
  EXPECT_EQ(left(), 0);
  EXPECT_EQ(Cache()->TrueLossAtUtcByContainerId.at("a"), lostAt);
  const std::string asked = client.standIn->WasAsked(sync).back().request;
  // The request repeats the stored time of the loss, although several answers have come in since.
  EXPECT_NE(asked.find("updated_at_unix: " + std::to_string(lostAt.UnixSeconds())), std::string::npos) << asked;
  AnswerLost(2, 0);  // another loss, without a cooldown
  Sync();
  EXPECT_FALSE(Cache()->TrueLossAtUtcByContainerId.contains("a"));
  // The smallest int has no positive counterpart in an int: negated, it is 2147483648. The sign
  // must therefore be changed in a wider type, or it would overflow.
  AnswerLost(3, std::numeric_limits<int>::min());
  Sync();
  EXPECT_EQ(left(), 2147483648.0);
  Answer(4, api::LAVA_QUEST_RUN_STATE_RUNNING);
  Sync();
  EXPECT_TRUE(left() == 0 && Cache()->TrueLossAtUtcByContainerId.empty());
}

// The loss is recorded while the clock is five hours ahead, then five hours behind. After the
// clock is put right, the stored times must be corrected to the real moment, within two seconds.
TEST_F(LavaQuest, TheCooldownIsRightAfterTheDevicesClockWasWrong) {
  SignIn("7");
  for (const int ahead : {18000, -18000}) {
    clock->ahead = ahead;
    // The second pass uses another run id, so it is a new loss and not a repeat of the first.
    AnswerLost(ahead > 0 ? 1 : 2, -600);
    const base::Date lostAt = base::Date::UtcNow();
    Sync();
    time.Pass(100);
    clock->SetRight();
    time.Pass(1);
    LavaQuestDataCache kept;
    ASSERT_TRUE(base::FromJson(client.storage->Flushed(StorageType::Of<LavaQuestDataCache>()), kept));
    EXPECT_NEAR(kept.LostAtUtcByContainerId.at("a").SecondsSince(lostAt), 0, 2) << ahead;
    EXPECT_NEAR(kept.TrueLossAtUtcByContainerId.at("a").SecondsSince(lostAt), 0, 2) << ahead;
    // Of the 600 seconds, 100 and 1 have passed since the loss, which leaves 499.
    answer.mutable_data()->mutable_cooldown()->set_end_delta_seconds(-499);
    Sync();
    EXPECT_EQ(Cache()->CooldownSecondsByContainerId.at("a"), 499) << ahead;
  }
}

TEST_F(LavaQuest, TheFileOfAnEarlierBuildIsMigrated) {
  // The entry of "b" is a number where an object belongs. It must not keep the file from being
  // read and written again with schema version 3.
  Restart(StorageType::Of<LavaQuestDataCache>(), R"({"SchemaVersion":2,"DataByContainerId":{"a":{},"b":7}})");
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING);
  SignIn("7");
  const std::string written = client.storage->Flushed(StorageType::Of<LavaQuestDataCache>());
  EXPECT_NE(written.find("\"SchemaVersion\":3"), std::string::npos) << written;
}

// Nothing has been cached at first, so each refusal comes back as an error. As soon as one good
// answer is kept, the same failure is covered by the cache and only logged.
TEST_F(LavaQuest, InvalidAnswersAreRefusedWithAReason) {
  const auto refusal = [&] { return Sync().GetError().Message(); };
  Answer(1, static_cast<api::LavaQuestRunStatus>(7));
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Failed);
  EXPECT_EQ(refusal(), "Unknown LavaQuestRunStatus value: 7.");
  // The unknown state 7 is still in the answer, so this also shows that the status is checked
  // before the run.
  answer.set_status(static_cast<api::LavaQuestSyncStatus>(3));
  EXPECT_EQ(refusal(), "Unknown LavaQuestSyncStatus value: 3.");
  // The failure flag in turn comes before the status, which is still the unknown 3.
  answer.set_epic_failure(true);
  EXPECT_EQ(refusal(), "Server returned an epic failure for the Lava Quest request.");
  answer.Clear();
  const std::size_t asked = client.standIn->WasAsked(sync).size();
  EXPECT_EQ(refusal(), "Sync for container 'a' returned an invalid result.");
  // Exactly one request more: an answer that arrived but is invalid is not asked for again.
  EXPECT_EQ(client.standIn->WasAsked(sync).size(), asked + 1);

  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING);
  EXPECT_FALSE(Sync().Value().FromCache);
  answer.set_epic_failure(true);
  EXPECT_TRUE(Sync().Value().FromCache);
  EXPECT_TRUE(log.Has("using cached data as fallback: Server returned an epic failure"));
}

TEST_F(LavaQuest, ASignInDoesNotWaitLongForASlowServer) {
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING);
  // Twenty seconds is longer than the five of the round's deadline. The sign-in gives up waiting,
  // but the container is bound and can be synced later; it just has no data yet.
  client.standIn->Next(sync, Fault::Slow(20));
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::NotSynced);
  EXPECT_TRUE(log.Has("Post-auth SyncAllAsync stopped after the 5s round deadline."));
  EXPECT_FALSE(Container()->IsInitialized());
}

TEST_F(LavaQuest, CanBeInitializedWithoutTheModule) {
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING);
  SignIn("7");
  const auto service = LavaQuestModule::Api();
  const auto instances = sdk::MorvikTevlaServices::Get<IFeatureInstanceService>();
  const auto associations = std::make_shared<LavaQuestFeatureInstanceAssociationCache>();
  // Stands in for the module's own call. The first argument answers whether the player is still
  // the current one, the second is the deadline of the round.
  const auto run = [&](bool isCurrent, double seconds) {
    return time.Finish(LavaQuestPostAuthInitializationRunner::RunAsync(
        service, instances, associations, "lava_quest", "7", {}, [=] { return isCurrent; }, seconds));
  };
  EXPECT_EQ(run(false, 5), PostAuthInitStatus::UserChanged);
  // When the player has changed, the runner must stop before it fills the associations, or they
  // would belong to the wrong player.
  EXPECT_FALSE(associations->TryGetInstanceId("a"));
  client.standIn->Next(sync, Fault::Slow(2));
  // The answer takes two seconds, so this deadline passes first. The odd fraction checks that the
  // log rounds it to "0.5s".
  EXPECT_EQ(run(true, 0.50004), PostAuthInitStatus::NotSynced);
  EXPECT_TRUE(log.Has("stopped after the 0.5s round deadline."));
  EXPECT_EQ(run(true, 5), PostAuthInitStatus::Ready);
  EXPECT_EQ(associations->TryGetInstanceId("a"), "a-1");
  // A caller that cancels just before the bind keeps the old containers.
  const base::CancellationSource patience;
  // Empties the associations, so that finding "a" again shows that the runner has processed the
  // list.
  associations->UpdateFromList({});
  const auto giveUp = [&] {
    // The runner asks this whether the player is still current. It cancels at the first question
    // after the list has been read and still returns true, so the run ends by the cancellation and
    // not as a changed player.
    if (associations->TryGetInstanceId("a")) patience.Cancel();
    return true;
  };
  const auto givenUp = LavaQuestPostAuthInitializationRunner::RunAsync(service, instances, associations, "lava_quest",
                                                                       "7", patience.Token(), giveUp);
  EXPECT_THROW(time.Finish(givenUp), base::Cancelled);
  EXPECT_EQ(service->Containers().size(), 1u);
  // The call itself does not throw: the missing associations are reported through the task, so the
  // error appears when it is finished.
  const auto refused =
      LavaQuestPostAuthInitializationRunner::RunAsync(service, instances, nullptr, "lava_quest", "7", {});
  EXPECT_THROW(time.Finish(refused), base::ArgumentNullError);
}

TEST_F(LavaQuest, TheModuleInitializesTheServiceRegisteredByTheGame) {
  using Services = sdk::MorvikTevlaServices;
  // A minimal service of the game's own. It notes the bound ids without containers and succeeds in
  // every sync, so the test can see which service the module prepares.
  struct OwnQuest : ILavaQuestService {
    ContainerMap Containers() override { return bound; }
    bool IsInitialized() override { return false; }
    base::FreeTask<> BindContainerIds(std::vector<std::string> ids, base::CancellationToken) override {
      for (const std::string& id : ids) bound.Add(id, nullptr);
      co_return;
    }
    base::FreeTask<sdk::Result<LavaQuestSyncAllResult, LavaQuestError>> SyncAllAsync(base::CancellationToken) override {
      co_return LavaQuestSyncAllResult();
    }
    base::FreeTask<> ShutdownAsync() override { co_return; }
    ContainerMap bound;
  };
  const auto own = std::make_shared<OwnQuest>();
  // The module's own service, held here because the registration is removed next. It must stay
  // without containers throughout.
  const auto modules = LavaQuestModule::Api();
  Services::Remove<ILavaQuestService>();
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::NotStarted);
  EXPECT_TRUE(log.Has("InitializeAfterAuthenticationAsync skipped: ILavaQuestService is not registered"));
  Services::Add<ILavaQuestService>(own);
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  EXPECT_TRUE(own->bound.contains("a"));
  EXPECT_TRUE(modules->Containers().empty());
  // Emptied by hand, so that finding "a" afterwards proves a new bind after the reset.
  own->bound = {};
  StorageClearedSignal::Cleared().Raise(StorageClearReason::LocalDataReset);
  time.Pass(30);
  EXPECT_TRUE(own->bound.contains("a")) << "the service must also be prepared after a reset";
  time.Finish(modules->ShutdownAsync());
}

TEST_F(LavaQuest, SyncAllContinuesAfterAFailedContainer) {
  // The answer is still empty here, so this sign-in leaves container "a" without data. The rounds
  // below rely on that.
  SignIn("7");
  std::map<std::string, api::LavaQuestSyncResp> answers;
  // Replaces the fixture's handler by one that answers by container id, so that one container can
  // fail while the other succeeds.
  client.standIn->On<api::LavaQuestSyncReq, api::LavaQuestSyncResp>(
      sync, [&](const auto& request, auto&) { return answers[request.container_id()]; });
  const auto service = LavaQuestModule::Api();
  // The empty id and the repeated "a" must not show up in the results of the rounds.
  time.Finish(service->BindContainerIds({"a", "", "b", "a"}));
  int initialized = 0, allSynced = 0;
  service->OnInitialized.Add("", [&] { ++initialized; });
  service->OnAllSynced.Add("", [&] { ++allSynced; });
  const auto round = [&](const api::LavaQuestSyncResp& a, const api::LavaQuestSyncResp& b) {
    answers = {{"a", a}, {"b", b}};
    return time.Finish(service->SyncAllAsync());
  };
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING);
  const api::LavaQuestSyncResp good = answer;
  api::LavaQuestSyncResp failed, strange;
  failed.set_epic_failure(true);
  strange.set_status(static_cast<api::LavaQuestSyncStatus>(3));
  using Ids = std::vector<std::string>;

  // If no container succeeds, the round itself fails, and with the error of the first container,
  // not of the second.
  EXPECT_EQ(round(strange, failed).GetError().Message(), "Unknown LavaQuestSyncStatus value: 3.");
  EXPECT_EQ(initialized, 0);
  const auto half = round(failed, good).Value();
  // "a" has nothing cached to fall back on, so it counts as failed, but the round goes on to "b".
  // One synced container is enough to raise OnInitialized.
  EXPECT_EQ(half.Status, LavaQuestSyncAllStatus::PartialFailure);
  EXPECT_EQ(half.FailedContainerId(), "a");
  EXPECT_EQ(half.SyncedContainerIds, Ids{"b"});
  EXPECT_EQ(initialized, 1);
  const auto kept = round(good, failed).Value();
  // Here "b" fails too, but its data from the round before serve instead, so the round counts as a
  // success. OnAllSynced is held back until every container got its answer from the server.
  EXPECT_EQ(kept.Status, LavaQuestSyncAllStatus::AllSucceeded);
  EXPECT_EQ(kept.CachedContainerIds, Ids{"b"});
  EXPECT_EQ(allSynced, 0);
  EXPECT_TRUE(round(good, good).Value().HasAllFromServer());
  EXPECT_EQ(allSynced, 1);
  // Further successful rounds do not raise OnInitialized again.
  EXPECT_EQ(initialized, 1);
}

// With the length given as 0, the ten entries of the survivor list stand in for it. The last step
// is then 9, so step 12 is reported as 9, and once for both syncs.
TEST_F(LavaQuest, AMissingLengthIsDerivedFromTheListOfSurvivors) {
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING, 12);
  answer.mutable_data()->mutable_info()->set_total_levels(0);
  for (int step = 0; step < 10; ++step) answer.mutable_data()->mutable_run()->add_survivors_per_step(100 - step);
  SignIn("7");
  Sync();
  ASSERT_EQ(reported.size(), 1u);
  EXPECT_EQ(reported[0].Find("current_step")->ToJson(), "9");
  EXPECT_TRUE(log.Has("Container 'a': Info.TotalLevels is 0; inferring quest length 10"));
}

TEST_F(LavaQuest, NeedsATrustedClockToStart) {
  Stop();
  sdk::MorvikTevlaServices::Remove<sdk::ITrustedTimeService>();
  client.StartFeatureInstances();
  try {
    // Caught by hand instead of with a throw macro, because the message is checked as well.
    LavaQuestModule::Initialize();
    ADD_FAILURE() << "without a trusted clock, the module must refuse to start";
  } catch (const base::InvalidOperation& error) {
    EXPECT_TRUE(std::string(error.what()).starts_with("Lava Quest requires ITrustedTimeService")) << error.what();
  }
  sdk::MorvikTevlaServices::Add<sdk::ITrustedTimeService>(clock);
  // The refused start must leave nothing behind that would prevent a second one.
  LavaQuestModule::Initialize();
  client.Connect();
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING);
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
}

// One thread keeps asking for a result while the other starts and ends the module 3000 times. No
// player signs in meanwhile, so every answer has to be empty.
TEST_F(LavaQuest, ResultForIsThreadSafeDuringStartAndShutdown) {
  Stop();
  client.StartFeatureInstances();
  std::atomic<bool> isOver = false;
  std::thread asking([&] {
    while (!isOver) EXPECT_FALSE(LavaQuestModule::ResultFor("7"));
  });
  for (int start = 0; start < 3000; ++start) {
    LavaQuestModule::Initialize();
    time.WaitFor(LavaQuestModule::Shutdown());
  }
  // Must be set before the join, since the thread loops until it sees it; the join in turn must
  // come before the flag goes out of scope.
  isOver = true;
  asking.join();
}

TEST_F(LavaQuest, DamagedAnswersAreRefusedOrRead) {
  AnswerLost(1, -60);
  answer.mutable_data()->mutable_info()->mutable_current_cycle_timing()->set_end_delta_seconds(-9000);
  // Leaves a good record in the cache, so a damaged answer can be replaced by it and each sync
  // below still succeeds.
  SignIn("7");
  int refused = 0;
  for (unsigned seed = 0; seed < 3000; ++seed) {
    client.standIn->Next(sync, Fault::Damage(seed));
    const auto result = Sync();
    ASSERT_TRUE(result.IsSuccess());
    refused += result.Value().FromCache ? 1 : 0;
  }
  // The bounds are wide on purpose. They make sure that both ways occur often: some damage is
  // noticed and refused, some still yields a readable answer.
  EXPECT_GT(refused, 100);
  EXPECT_LT(refused, 2900);
  LavaQuestDataCache kept;
  const std::string saved = client.storage->Flushed(StorageType::Of<LavaQuestDataCache>());
  // Whatever a damaged answer brought into the cache, the saved file must be readable and give the
  // same text when written again.
  EXPECT_TRUE(base::FromJson(saved, kept) && base::ToJson(kept) == saved);
}

TEST_F(LavaQuest, HasNoContainersDuringABindAndAfterTheShutdown) {
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING);
  SignIn("7");
  const auto service = LavaQuestModule::Api();
  const auto writing = service->BindContainerIds({"c"});  // unwritten data that the next bind waits for
  const auto binding = service->BindContainerIds({"b"});
  // Checked before any time has passed: the old containers disappear as soon as the bind starts,
  // not when it ends.
  EXPECT_TRUE(service->Containers().empty());
  time.Finish(binding);
  EXPECT_TRUE(service->Containers().contains("b"));
  service->Containers().at("b")->SetCurrentData({});  // still being written at the shutdown
  const auto ending = service->ShutdownAsync();
  // The shutdown also removes the containers at once, while the write is still under way.
  EXPECT_TRUE(service->Containers().empty());
  Stop();
  time.Finish(service->BindContainerIds({"a"}));
  EXPECT_TRUE(service->Containers().empty());
  EXPECT_TRUE(log.Has("BindContainerIds ignored: the Lava Quest service has shut down."));
}

TEST_F(LavaQuest, IsReadyWithoutARecordFromTheStorage) {
  // The storage gives no record at all instead of an empty one. The module has to start with fresh
  // data and not treat this as a failure.
  client.storage->reading = MemoryStorage::Reading::GivesNone;
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING);
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  EXPECT_EQ(Container()->CurrentData()->Run->RunId, 1);
}

TEST_F(LavaQuest, ACancelledBindKeepsTheOldContainers) {
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING);
  SignIn("7");
  for (const bool isBefore : {true, false}) {
    Container()->SetCurrentData({});  // a bind waits until this is written
    const base::CancellationSource caller;
    if (isBefore) caller.Cancel();
    const auto binding = LavaQuestModule::Api()->BindContainerIds({"b"}, caller.Token());
    // Cancelled beforehand, the bind leaves the containers alone. Otherwise it has already taken
    // them away and must put them back when it is cancelled below.
    EXPECT_EQ(LavaQuestModule::Api()->Containers().empty(), !isBefore);
    caller.Cancel();
    time.Pass(1);
    EXPECT_TRUE(binding.WasCancelled());
    EXPECT_TRUE(LavaQuestModule::Api()->Containers().contains("a")) << isBefore;
  }
}

TEST_F(LavaQuest, ACancelledBindDoesNotRestoreContainersDuringAnotherBind) {
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING);
  SignIn("7");
  // Writing takes three seconds and the test lets one pass, so both binds are still waiting when
  // the first one is cancelled.
  client.storage->writingMs = 3000;
  Container()->SetCurrentData({});  // a bind waits until this is written
  const base::CancellationSource caller;
  const auto givenUp = LavaQuestModule::Api()->BindContainerIds({"a"}, caller.Token());
  const auto binding = LavaQuestModule::Api()->BindContainerIds({"b"});
  caller.Cancel();
  time.Pass(1);
  EXPECT_TRUE(givenUp.WasCancelled() && !binding.HasEnded());
  // The cancelled bind would normally put the old containers back. Here the second bind has taken
  // over, so the set must stay empty until that one ends.
  EXPECT_TRUE(LavaQuestModule::Api()->Containers().empty());
  time.Finish(binding);
  EXPECT_TRUE(LavaQuestModule::Api()->Containers().contains("b"));
}

TEST_F(LavaQuest, ASyncEndedByABindIsNotLoggedAsAnAccountChange) {
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING);
  SignIn("7");
  base::SharedTask<> binding;
  // Binds again from within the sync, while its round is still running. The task is kept outside
  // the callback so that the test can finish it.
  Container()->OnDataUpdated.Add("", [&](auto) { binding = LavaQuestModule::Api()->BindContainerIds({"b"}); });
  const auto round = time.Finish(LavaQuestModule::Api()->SyncAllAsync());
  EXPECT_EQ(round.Value().Status, LavaQuestSyncAllStatus::BindingsDropped);
  EXPECT_TRUE(log.Has("the bound container set was replaced by a concurrent BindContainerIds"));
  // A replaced set and dropped bindings give the same status, so the log is what tells the two
  // apart.
  EXPECT_FALSE(log.Has("bindings were dropped"));
  time.Finish(binding);
}

TEST_F(LavaQuest, AWonRunIsReportedEvenIfASubscriberBindsAgain) {
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING);
  SignIn("7");
  base::SharedTask<> binding;
  int won = 0;
  // This subscriber replaces the containers while the won run is being handled. The old container
  // must still raise OnRunWon, once, and the new one must start from the won run.
  Container()->OnDataUpdated.Add("", [&](auto) { binding = LavaQuestModule::Api()->BindContainerIds({"a"}); });
  Container()->OnRunWon.Add("", [&](auto&) { ++won; });
  Answer(1, api::LAVA_QUEST_RUN_STATE_WON);
  Sync();
  time.Finish(binding);
  EXPECT_EQ(won, 1);
  EXPECT_EQ(Container()->CurrentData()->Run->State, LavaQuestRunState::Won);
}

TEST_F(LavaQuest, TheReasonIsLoggedBeforeContainersChangedIsRaised) {
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING);
  SignIn("7");
  bool isExplained = false;
  // The log is searched inside the callback, because a search afterwards could not show that the
  // message came first.
  LavaQuestModule::Api()->OnContainersChanged.Add(
      "", [&] { isExplained = log.Has("and the Lava Quest cache was deleted: dropped all bindings and handlers."); });
  client.storage->Invalidate();
  EXPECT_TRUE(LavaQuestModule::Api()->Containers().empty());
  EXPECT_TRUE(isExplained);
}

// The slow request is sent by a container that is replaced before the answer arrives. In the first
// pass the player stays, the late answer brings run 3 and the new container has run 4; in the
// second the player changes, with runs 5 and 6. The late answer must end as an error and touch
// neither data, cache nor reports.
TEST_F(LavaQuest, ALateAnswerChangesNoOtherContainerOrPlayer) {
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING, 1);
  SignIn("7");
  for (const bool isOtherPlayer : {false, true}) {
    const auto old = Container();
    const int run = isOtherPlayer ? 5 : 3;
    Answer(run, api::LAVA_QUEST_RUN_STATE_RUNNING, 1);
    client.standIn->Next(sync, Fault::Slow(40));
    const auto late = old->SyncAsync();
    time.Pass(1);
    Answer(run + 1, api::LAVA_QUEST_RUN_STATE_RUNNING, 1);
    if (isOtherPlayer) client.storage->Invalidate();
    // For the same player, going to "b" and back replaces container "a" by a new one with the same
    // id, so the id alone does not tell the two apart.
    liveOps.Run("lava_quest", isOtherPlayer ? "a" : "b");
    SignIn(isOtherPlayer ? "8" : "7");
    liveOps.Run("lava_quest", "a");
    SignIn(isOtherPlayer ? "8" : "7");
    // Counted after both sign-ins, whose own steps are legitimate, and before the late answer.
    const std::size_t seen = reported.size();
    EXPECT_EQ(time.Finish(late).GetError().GetCode(), LavaQuestError::RequestFailed);
    EXPECT_EQ(Container()->CurrentData()->Run->RunId, run + 1);
    EXPECT_EQ(Cache()->DataByContainerId.at("a").Run->RunId, run + 1);
    EXPECT_EQ(reported.size(), seen);
  }
}

TEST_F(LavaQuest, ARunIsWonOnceEvenIfAnEarlierSyncIsAnsweredLast) {
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING);
  SignIn("7");
  int won = 0;
  Container()->OnRunWon.Add("", [&won](const LavaQuestRun&) { ++won; });
  for (const auto status : {api::LAVA_QUEST_SYNC_OK, api::LAVA_QUEST_SYNC_STALE_RUN_ID}) {
    Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING);
    answer.set_status(status);
    client.standIn->Next(sync, Fault::Slow(3));
    // Sent while the run is active but answered after the sync that wins it. Its outdated answer
    // must not set the run back, or the sync after it would report the win a second time.
    const auto early = Container()->SyncAsync();
    time.Pass(1);
    Answer(1, api::LAVA_QUEST_RUN_STATE_WON);
    Sync();
    EXPECT_EQ(time.Finish(early).Value().Data->Run->State, LavaQuestRunState::Won);
    Sync();
    EXPECT_EQ(won, 1);
  }
}

// The tracker ends the module in the middle of a report. The step must nevertheless be saved as
// reported, so that the restart from the written file does not report it again.
TEST_F(LavaQuest, AStepIsReportedOnceEvenIfATrackerShutsTheModuleDown) {
  struct Listener : ILavaQuestEventTracker {
    void OnLiveOpsStepReachedLavaQuest(const ILavaQuestLiveOpsStepReachedLavaQuestEvent&) override {
      ending = LavaQuestModule::Shutdown();
    }
    base::SharedTask<> ending;
  };
  const auto listener = std::make_shared<Listener>();
  sdk::MorvikTevlaServices::Get<ILavaQuestTrackerRegistry>()->Register(listener);
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING, 2);
  SignIn("7");
  time.WaitFor(listener->ending);
  const auto type = StorageType::Of<LavaQuestDataCache>();
  Restart(type, client.storage->Flushed(type));
  SignIn("7");
  EXPECT_EQ(reported.size(), 1u);
}

TEST_F(LavaQuest, TheNextPlayerNeverGetsTheLastPlayersRun) {
  Answer(3, api::LAVA_QUEST_RUN_STATE_RUNNING, 2);
  SignIn("7");
  answer.Clear();
  // An empty data part makes this a valid answer without a run; an answer lacking it would be
  // refused.
  answer.mutable_data();
  client.storage->readingMs = 3000;  // the load waits for the next player's data
  SignIn("8", 1);
  // Invalidated while the load is still under way, so what it reads must not end up with the new
  // player.
  client.storage->Invalidate();
  time.Pass(10);
  for (const StandInServer::Asked& call : client.standIn->WasAsked(sync)) {
    // A run id in a request of player 8 could only stem from player 7, as the server gives player
    // 8 no run.
    EXPECT_FALSE(call.userId == "8" && call.request.find("run_id") != std::string::npos) << call.request;
  }
  EXPECT_EQ(LavaQuestModule::ResultFor("8")->Status, PostAuthInitStatus::Ready);
  EXPECT_FALSE(Container()->CurrentData()->Run);
}

TEST_F(LavaQuest, TheNextPlayerIsReadyEvenIfOldDataAreStillBeingWritten) {
  Answer(1, api::LAVA_QUEST_RUN_STATE_RUNNING);
  // With slow writes, the data of player 7 are still on their way to the storage when player 8
  // signs in and the storage is invalidated. This must not block or undo the second player's
  // start.
  client.storage->writingMs = 3000;
  SignIn("7", 1);
  SignIn("8", 1);
  client.storage->Invalidate();
  time.Pass(30);
  EXPECT_EQ(LavaQuestModule::ResultFor("8")->Status, PostAuthInitStatus::Ready);
  EXPECT_TRUE(LavaQuestModule::Api()->Containers().contains("a"));
}

// A step beyond the length is cut to the last one: step 7 of 5 gives 4. A won run counts as being
// at its last step even at 2, but without a known length that is not claimed. No run gives step -1
// and no rewards.
TEST(LavaQuestStepReachedPayloadBuilder, ContainsStepAndRewardsOfAnyRun) {
  using enum LavaQuestRunState;
  const struct {
    LavaQuestRunState state;
    int step;
    std::optional<int> levels;
    const char* told;
  } cases[] = {{Active, 4, 5, "4true"}, {Active, 2, 5, "2false"}, {Won, 2, 5, "2true"},
               {Active, 7, 5, "4true"}, {Won, 7, {}, "7false"},   {Unspecified, 0, 5, "-1false"}};
  for (const auto& one : cases) {
    LavaQuestRun run;
    run.State = one.state;
    run.CurrentStep = one.step;
    run.EarnedReward = {{"gems", 5}, {"coins", 10}};
    // The unspecified state marks the case where the builder gets no run at all.
    const bool isThere = one.state != Unspecified;
    const auto event = LavaQuestStepReachedPayloadBuilder::CreateEvent(nullptr, isThere ? &run : nullptr, "", "quest",
                                                                       "track", one.levels);
    const auto tell = [&](const char* key) { return event->ToLiveOpsStepReachedParameters().Find(key)->ToJson(); };
    EXPECT_EQ(tell("current_step") + tell("is_last_step"), one.told);
    // The rewards come out sorted by item name, although the gems were put in first.
    EXPECT_EQ(tell("rewards"), isThere ? R"([{"item":"coins","nb_units":10},{"item":"gems","nb_units":5}])" : "[]");
  }
}
}  // namespace
