/*
 * Plays sign-ins, syncs, restarts and claims of a streak tournament against a test server and
 * compares the data, subscriber events, analytics and saved cache that result. The usual path is
 * Answer, which fills the server's next message, then SignIn, which binds the container, then
 * Sync, which fetches the message and returns a short text. The message stays in place until it is
 * changed, so it must be set before the call that should receive it. Changes made by the game
 * itself go through SetCurrentData instead.
 */
#include "sdk/core/MorvikTevlaServices.h"
#include "server/liveops/streaktournament/StreakTournamentContainerHandler.h"
#include "server/liveops/streaktournament/StreakTournamentImpressionApi.h"
#include "server/liveops/streaktournament/StreakTournamentLogger.h"
#include "server/liveops/streaktournament/StreakTournamentModule.h"
#include "server/liveops/streaktournament/StreakTournamentService.h"
#include "server/liveops/streaktournament/StreakTournamentTrackerRegistry.h"
#include "server/wire/streak_tournament.pb.h"
#include "tests/sdk/support/TestIdentity.h"
#include "tests/server/liveops/LiveOpsTest.h"
#include "tests/server/support/StandInLiveOps.h"

using namespace server;
namespace api = nakama::api;

namespace {
// The handler, the injected faults and the recorded requests are all looked up by this name, so
// they have to use the same text.
constexpr auto sync = "nakama.api.StreakTournament/StreakTournamentSync";

struct StreakTournament : LiveOpsTest<StreakTournamentModule> {
  StreakTournament() {
    liveOps.Run("streak_tournament", "a");
    client.standIn->On<api::StreakTournamentSyncReq, api::StreakTournamentSyncResp>(
        sync, [this](const auto& request, auto&) {
          // A request with cycle_id 0 asks for the next race. With nextCycle at 2 the handler
          // builds Answer(2, 0) and sets nextCycle back to 0, so the race begins once and later
          // requests get the message as it then stands.
          const bool isForNext = request.cycle_id() == 0 && nextCycle != 0;
          if (isForNext) Answer(std::exchange(nextCycle, 0), 0);
          return answer;
        });
    // Registered in the constructor, because SetUp starts the module right after it.
    sdk::MorvikTevlaServices::Add<sdk::ITrustedTimeService>(clock);
    sdk::MorvikTevlaServices::Add<sdk::IConnectivityService>(network);
    Hear([this](const std::string& name, const sdk::Properties& event) {
      // The prefix has 21 characters, so "qb_streak_tournament_step_reached" is kept as
      // "step_reached". The two have to change together.
      if (name.starts_with("qb_streak_tournament_")) reported.emplace_back(name.substr(21), event);
    });
  }
  // Sets the server's answer. Milestones 1, 2 and 3 need 50, 100 and 150 points.
  void Answer(int cycle, int progress, bool isFinished = false) {
    // Also removes a status or failure flag from an earlier step. A test that needs one must set
    // it after this call.
    answer.Clear();
    api::StreakTournamentData& data = *answer.mutable_data();
    if (isFinished) data.set_status(api::STREAK_TOURNAMENT_RACE_FINISHED);
    data.mutable_current_cycle_info()->set_cycle_id(cycle);
    // The deltas count back from now: 3600 means that the cycle began an hour ago, and -600 that
    // it ends in ten minutes.
    data.mutable_current_cycle_info()->mutable_timing()->set_start_delta_seconds(3600);
    data.mutable_current_cycle_info()->mutable_timing()->set_end_delta_seconds(-600);
    api::StreakTournamentRaceData& race = *data.mutable_race();
    race.set_cycle_id(cycle);
    race.set_progress(progress);
    // Lies beyond the three multipliers on purpose. The analytics event then reports the last one,
    // 3.
    race.set_current_multiplier_step(7);
    for (const int factor : {1, 2, 3}) race.add_streak_multipliers(factor);
    for (int num = 1; num <= 3; ++num) {
      race.add_milestones()->set_milestone_num(num);
      race.mutable_milestones()->rbegin()->set_required_progress(50 * num);
    }
    // This is the id the tests sign in with, so position 4 is the local player's place in the
    // analytics.
    race.add_leaderboard()->set_user_id("7");
    race.mutable_leaderboard(0)->set_position_in_ranking(4);
    // The length is given because the zero byte would otherwise end the text after one byte. The
    // value is no valid UTF-8 either, so it shows whether raw bytes survive saving.
    race.mutable_leaderboard(0)->mutable_game_data()->set_value("\xff\0\1", 3);
  }
  std::shared_ptr<IStreakTournamentContainer> Container() {
    // Looked up again on each call, since a restart creates a new service. Fails while "a" is not
    // bound.
    return StreakTournamentModule::Api()->Containers().at("a");
  }
  // Syncs, and returns the player's points and the analytics events: "120 step_reached step_reached".
  std::string Sync() {
    // Drops older events, so the text lists only what this sync reports. A test that checks events
    // raised earlier must read them before it calls Sync.
    reported.clear();
    const auto result = time.Finish(StreakTournamentModule::Api()->SyncAllAsync());
    std::string seen = result.IsFailure() ? result.GetError().Message() : "";
    if (const auto data = Container()->CurrentData()) seen += std::to_string(data->Race->Progress);
    // The event's current_step follows its name, so milestone 2 appears as "step_reached2".
    for (const auto& [name, event] : reported) seen += " " + name + event.Find("current_step")->ToJson();
    return seen;
  }

  const std::shared_ptr<TestDeviceTime> clock = std::make_shared<TestDeviceTime>();
  StandInLiveOps liveOps{client.standIn};
  const std::shared_ptr<TestNetwork> network = std::make_shared<TestNetwork>();
  api::StreakTournamentSyncResp answer;
  int nextCycle = 0;  // the cycle that begins when the game requests it; 0: none
  std::vector<std::pair<std::string, sdk::Properties>> reported;
};

TEST_F(StreakTournament, ASignOutFirstUploadsThePointsOfTheGame) {
  Answer(1, 40);
  SignIn("7");
  EXPECT_FALSE(UnsyncedChangesBeforeLogout::HasUnsyncedChanges());
  StreakTournamentData further = *Container()->CurrentData();
  further.Race->Progress = 90;
  Container()->SetCurrentData(further);
  // Nine calls are slowed to 60 seconds, far beyond the 5000 ms that the upload before a sign-out
  // may take. The points therefore stay unsynced until the faults are removed.
  client.standIn->Next(sync, Fault::Slow(60), 9);
  EXPECT_FALSE(TellBeforeLogout());
  client.standIn->CalmDown();
  EXPECT_TRUE(TellBeforeLogout());
  const std::string asked = client.standIn->WasAsked(sync).back().request;
  EXPECT_NE(asked.find("progress: 90"), std::string::npos) << asked;
}

TEST_F(StreakTournament, ProgressStaysWithinACycleAndEachMilestoneAndEndIsReportedOnce) {
  Answer(1, 40);
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  Answer(1, 120);
  // From 40 to 120 points the player passes 50 and 100 but not 150, so milestones 1 and 2 are
  // reported.
  EXPECT_EQ(Sync(), "120 step_reached1 step_reached2");
  const auto tell = [&](const char* key) { return reported[1].second.Find(key)->ToJson(); };
  // Reads as multiplier 3, position 4, 600 seconds left, and not the last step.
  EXPECT_EQ(tell("multiplier") + tell("leaderboard_position") + tell("duration_remaining") + tell("is_last_step"),
            "34600false");
  EXPECT_EQ(tell("live_ops_end_datetime"), base::JsonOf(base::Date::UtcNow().AddSeconds(600).ToText()));
  EXPECT_EQ(tell("tracks"),
            base::JsonOf(std::string(R"([{"track_id":"milestone","participation_count":0,"current_step":2,)"
                                     R"("completed_rewards":0,"track_length":3}])")));
  // Within one cycle a lower value from the server does not win: the game keeps 120 and sends it
  // with the request.
  Answer(1, 30);
  EXPECT_EQ(Sync(), "120");
  EXPECT_NE(client.standIn->WasAsked(sync).back().request.find("progress: 120"), std::string::npos);
  Answer(1, 150, true);
  EXPECT_EQ(Sync(), "150 step_reached3 ended1");

  Stop();
  Start();
  reported.clear();
  int finished = 0;
  // With the sync refused, everything checked until CalmDown comes from the cache saved before the
  // restart.
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable), 9);
  // The handler is added as soon as the containers change, early enough to hear the end that
  // binding raises from the stored race.
  StreakTournamentModule::Api()->OnContainersChanged.Add(
      "", [&] { Container()->OnRaceFinished.Add("", [&](const auto&) { ++finished; }); });
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::NotSynced);
  EXPECT_EQ(finished, 1);  // the event is raised again
  // The saved cache also remembers what was reported. Subscribers hear the end again after a
  // restart, analytics do not.
  EXPECT_TRUE(reported.empty());
  const PlayerData player = Container()->CurrentData()->Race->Leaderboard.at(0);
  EXPECT_EQ(player.GameData->Value, std::string("\xff\0\1", 3));
  EXPECT_FALSE(player.Presence);  // the server has not sent it
  client.standIn->CalmDown();
  EXPECT_EQ(Sync(), "150");
}

TEST_F(StreakTournament, MilestonesAndEndsAreReportedOnceTheFeatureInstanceIsKnown) {
  Answer(1, 40);
  SignIn("7");
  constexpr auto list = "nakama.api.FeatureInstanceService/FeatureInstanceList";
  // In the first round the instance becomes known within the same run of the game, in the second
  // only after another restart. The held events must survive both.
  for (const bool isNextRun : {false, true}) {
    Stop();
    Start();
    reported.clear();
    // The second round needs a new cycle, because the events of cycle 1 were already reported in
    // the first.
    Answer(isNextRun ? 2 : 1, 120, true);
    // Without the list the game does not know the id of the instance. It still syncs the stored
    // container up to 120 points but holds the analytics back.
    client.standIn->Next(list, Fault::Refuse(StatusCode::Unavailable), 2);
    EXPECT_EQ(SignIn("7"), PostAuthInitStatus::NotSynced);
    EXPECT_EQ(Container()->CurrentData()->Race->Progress, 120);
    EXPECT_TRUE(reported.empty());
    if (isNextRun) {
      Stop();
      Start();
    }
    // This sign-in gets the list, so the held events go out with the id "a-1", milestones first
    // and the end last.
    SignIn("7");
    std::string told;
    for (const auto& [name, event] : reported) {
      told += name + event.Find("current_step")->ToJson() + event.Find("feature_instance_id")->ToJson() + " ";
    }
    EXPECT_EQ(told, "step_reached1\"a-1\" step_reached2\"a-1\" ended1\"a-1\" ");
  }
}

TEST_F(StreakTournament, EventsOfARaceAreReportedBeforeTheNextRaceReplacesIt) {
  Answer(1, 40);
  SignIn("7");
  Stop();
  Start();
  client.standIn->Next("nakama.api.FeatureInstanceService/FeatureInstanceList", Fault::Refuse(StatusCode::Unavailable),
                       2);
  Answer(1, 120, true);
  SignIn("7");
  // The next race would overwrite the one whose events are still held. They are sent first, with
  // "unknown" as the instance id, rather than lost.
  Answer(2, 0);
  EXPECT_EQ(Sync(), "0 step_reached1 step_reached2 ended1");
  EXPECT_EQ(reported[0].second.Find("feature_instance_id")->ToJson(), "\"unknown\"");
}

TEST_F(StreakTournament, NoMoreEventsFollowIfASubscriberChangesThePlayer) {
  Answer(1, 40);
  SignIn("7");
  std::string told;
  Container()->OnPersonalMilestoneClaimable.Add("", [&](const auto&) {
    told += "milestone ";
    // Acts like a change of the player in the middle of the events. The progress and completion
    // events that would follow, and the analytics, belong to the old player and must not be
    // raised.
    client.storage->Invalidate();
  });
  Container()->OnProgressChanged.Add("", [&](const auto&) { told += "progress "; });
  Container()->OnSyncCompleted.Add("", [&](const auto&) { told += "completed "; });
  Answer(1, 120);
  time.Finish(StreakTournamentModule::Api()->SyncAllAsync());
  EXPECT_EQ(told, "milestone ");
  EXPECT_TRUE(reported.empty());
}

TEST_F(StreakTournament, TheEndOfAStoredRaceIsNotReportedToTheNextPlayer) {
  Restart(StorageType::Of<StreakTournamentDataCache>(), R"({"DataByContainerId":{
      "a":{"Status":"Finished","Race":{"CycleId":1}},"b":{"Status":"Finished","Race":{"CycleId":1}}}})");
  int told = 0;
  const auto end = [&](const auto&) {
    ++told;
    // The first finished race already invalidates the storage. The end of the other container must
    // then stay silent, so the count is 1 and not 2.
    client.storage->Invalidate();
  };
  const auto service = StreakTournamentModule::Api();
  service->OnContainersChanged.Add("", [&] {
    for (const auto& [id, container] : service->Containers()) container->OnRaceFinished.Add("", end);
  });
  time.Finish(service->BindContainerIds({"a", "b"}));
  EXPECT_EQ(told, 1);
  EXPECT_TRUE(reported.empty());
}

TEST_F(StreakTournament, TheNextRaceBeginsAutomatically) {
  Answer(1, 60, true);
  SignIn("7");
  Answer(1, 60, true);
  // The race is still cycle 1, but the server names 2 as the current cycle. That makes the game
  // request the next race in the same sync, and its progress is 0.
  answer.mutable_data()->mutable_current_cycle_info()->set_cycle_id(2);
  nextCycle = 2;
  EXPECT_EQ(Sync(), "0");
  // Protobuf leaves out fields that hold zero, so a request that shows the container alone has
  // cycle_id 0.
  EXPECT_EQ(client.standIn->WasAsked(sync).back().request, "container_id: \"a\"");
  EXPECT_EQ(Container()->CurrentData()->Race->CycleId, 2);

  Answer(2, 70);
  Sync();
  answer.set_status(api::STREAK_TOURNAMENT_SYNC_STALE_CYCLE);
  // With STALE_CYCLE the server's race replaces the local one even if its progress is lower: 70
  // becomes 10. The timing of the cycle is dropped as well.
  answer.mutable_data()->mutable_race()->set_progress(10);
  EXPECT_EQ(Sync(), "10");
  EXPECT_FALSE(Container()->CurrentData()->CurrentCycleInfo->Timing);

  // A late answer about a finished cycle does not change the next race.
  client.standIn->Next(sync, Fault::Slow(5));
  const auto syncing = StreakTournamentModule::Api()->SyncAllAsync();
  // While the sync is open, the game moves on to cycle 3 with 45 points. The answer must leave
  // these points alone.
  StreakTournamentData next = *Container()->CurrentData();
  next.Race->CycleId = 3;
  next.Race->Progress = 45;
  Container()->SetCurrentData(next);
  Answer(3, 0);
  answer.set_status(api::STREAK_TOURNAMENT_SYNC_STALE_CYCLE);
  time.Finish(syncing);
  EXPECT_EQ(Container()->CurrentData()->Race->Progress, 45);

  Answer(1, 90, true);
  answer.set_status(api::STREAK_TOURNAMENT_SYNC_BLOCKED_UNCLAIMED);
  // The blocked answer brings back cycle 1 in place of cycle 3. Its 90 points pass only the first
  // milestone at 50, and the race has ended.
  EXPECT_EQ(Sync(), "90 step_reached1 ended1");
}

TEST_F(StreakTournament, AnOutdatedAnswerDoesNotRestoreTheLastRace) {
  Answer(1, 60, true);
  SignIn("7");
  int rewarded = 0;
  Container()->OnLeaderboardRewardClaimed.Add("", [&](const auto&) { ++rewarded; });
  answer.mutable_data()->mutable_current_cycle_info()->set_cycle_id(2);
  client.standIn->Next(sync, Fault::Slow(5));
  const auto late = StreakTournamentModule::Api()->SyncAllAsync();
  // Lets the slow request go out before the next cycle becomes available, so that only the second
  // sync can obtain cycle 2.
  time.Pass(1);
  nextCycle = 2;
  EXPECT_EQ(Sync(), "0");
  time.Finish(late);
  EXPECT_EQ(Container()->CurrentData()->Race->CycleId, 2);
  // The reward event belongs to the change from race 1 to race 2. The late answer must neither
  // restore race 1 nor raise the event a second time.
  EXPECT_EQ(rewarded, 1);
}

TEST_F(StreakTournament, ProgressOfTheGameRaisesEventsAndIsSentToTheServer) {
  Answer(1, 40);
  // Starts at a low step, so that going to 2 is an advance and going to 0 is a break.
  answer.mutable_data()->mutable_race()->set_current_multiplier_step(1);
  SignIn("7");
  std::string heard;
  const auto container = Container();
  container->OnProgressChanged.Add("", [&](const auto& data) { heard += std::to_string(data->Race->Progress) + " "; });
  container->OnPersonalMilestoneClaimable.Add(
      "", [&](const auto& one) { heard += "claimable" + std::to_string(one.MilestoneNum) + " "; });
  container->OnPersonalMilestoneClaimed.Add("", [&](const auto& one) {
    heard += "claimed" + std::to_string(one.MilestoneNum) + " ";
    // Thrown for both claimed milestones. The later subscribers for the multiplier and the broken
    // streak must still be called, and the log names the event.
    throw std::runtime_error("its own fault");
  });
  container->OnStreakMultiplierAdvanced.Add("", [&](int step) { heard += "x" + std::to_string(step) + " "; });
  container->OnStreakBroken.Add("", [&] { heard += "broken "; });
  StreakTournamentData data = *container->CurrentData();
  data.Race->Progress = 60;
  container->SetCurrentData(data);
  // SetCurrentData reports the milestone by itself, before any sync. This has to be checked first,
  // because Sync clears the list.
  ASSERT_EQ(reported.size(), 1u);
  EXPECT_EQ(Sync(), "60");  // the milestone is not reported again
  // The milestone event comes before the progress event. The sync with the same 60 points adds
  // neither.
  EXPECT_EQ(std::exchange(heard, ""), "claimable1 60 ");
  data.Race->Progress = 110;
  data.Race->CurrentMultiplierStep = 2;
  data.Race->LastClaimedMilestoneNum = 2;
  container->SetCurrentData(data);
  data.Race->CurrentMultiplierStep = 0;
  container->SetCurrentData(data);
  // At 110 points milestone 2 is reached and claimed in one change, so it is never claimable. The
  // jump of the last claimed number from 0 to 2 raises one event for each milestone.
  EXPECT_EQ(heard, "110 claimed1 claimed2 x2 broken ");
  EXPECT_TRUE(log.Has("OnPersonalMilestoneClaimed subscriber threw; continuing."));
  Sync();
  EXPECT_NE(client.standIn->WasAsked(sync).back().request.find("last_claimed_milestone_num: 2"), std::string::npos);

  // The server answers with an earlier race, which OnSyncCompleted passes on.
  int told = 0;
  container->OnSyncCompleted.Add("", [&](const auto& result) { told = result.Data->Race->CycleId; });
  Answer(5, 0);
  answer.set_status(api::STREAK_TOURNAMENT_SYNC_BLOCKED_UNCLAIMED);
  Sync();
  // The result carries the race that the server sent, cycle 5, while the container keeps its own
  // race with cycle 1.
  EXPECT_EQ(told, 5);
  EXPECT_EQ(container->CurrentData()->Race->CycleId, 1);
}

TEST_F(StreakTournament, AStreakThatBreaksDuringASyncStaysBroken) {
  Answer(1, 40);
  SignIn("7");
  int advanced = 0;
  Container()->OnStreakMultiplierAdvanced.Add("", [&](int) { ++advanced; });
  client.standIn->Next(sync, Fault::Slow(5));
  const auto syncing = StreakTournamentModule::Api()->SyncAllAsync();
  StreakTournamentData data = *Container()->CurrentData();
  // The streak breaks while the request is open, and the answer still says step 7. Taking that
  // over would revive the streak and raise a false advance.
  data.Race->CurrentMultiplierStep = 0;
  Container()->SetCurrentData(data);
  time.Finish(syncing);
  EXPECT_EQ(Container()->CurrentData()->Race->CurrentMultiplierStep, 0);
  EXPECT_EQ(advanced, 0);
}

TEST_F(StreakTournament, ClaimsOfSubscribersDuringASyncAreInItsResult) {
  Answer(1, 160);
  SignIn("7");
  const auto container = std::dynamic_pointer_cast<StreakTournamentContainerHandler>(Container());
  const auto claim = [&](int num) {
    StreakTournamentData data = *container->CurrentData();
    data.Race->LastClaimedMilestoneNum = num;
    container->SetCurrentData(data);
  };
  int completed = 0;
  // OnDataUpdated comes before OnSyncCompleted, so the claim made here is already in the result
  // that the second subscriber receives. The claim made there is in the returned result, which is
  // read after both.
  container->OnDataUpdated.Add("", [&](const auto&) { claim(1); });
  container->OnSyncCompleted.Add("", [&](const StreakTournamentSyncResult& result) {
    completed = result.Data->Race->LastClaimedMilestoneNum;
    claim(2);
  });
  const auto result = time.Finish(container->SyncAsync({}));
  EXPECT_EQ(completed, 1);
  EXPECT_EQ(result.Value().Data->Race->LastClaimedMilestoneNum, 2);
}

TEST_F(StreakTournament, AStaleRaceRaisesEventsForRealChangesOnly) {
  Answer(1, 120);
  answer.mutable_data()->mutable_race()->set_last_claimed_milestone_num(1);
  SignIn("7");
  std::string heard;
  const auto container = Container();
  container->OnProgressChanged.Add("", [&](const auto& data) { heard += std::to_string(data->Race->Progress) + " "; });
  container->OnPersonalMilestoneClaimed.Add("", [&](const auto&) { heard += "claimed "; });
  container->OnStreakMultiplierAdvanced.Add("", [&](int) { heard += "advanced "; });
  container->OnStreakBroken.Add("", [&] { heard += "broken "; });
  answer.set_status(api::STREAK_TOURNAMENT_SYNC_STALE_CYCLE);
  answer.mutable_data()->mutable_race()->set_progress(110);
  Sync();
  // Progress is allowed to fall from 120 to 110 here and is the only change. The claimed milestone
  // and the multiplier are the same as before, so they raise nothing.
  EXPECT_EQ(std::exchange(heard, ""), "110 ");
  // An answer without data empties the race. Progress drops to 0, and the loss of the multiplier
  // step counts as a broken streak.
  answer.clear_data();
  Sync();
  EXPECT_EQ(heard, "0 broken ");
}

TEST_F(StreakTournament, AllMilestonesAreReportedEvenIfASubscriberBindsAgain) {
  Answer(1, 40);
  SignIn("7");
  const auto container = Container();
  base::SharedTask<> binding;
  std::string heard;
  container->OnPersonalMilestoneClaimable.Add("", [&](const auto& one) {
    heard += std::to_string(one.MilestoneNum);
    // Binds once, during the first milestone. Container "a" is being replaced while its second
    // milestone is still to be raised; the local pointer keeps it alive.
    if (!binding) binding = StreakTournamentModule::Api()->BindContainerIds({"b"});
    time.Pass(1);  // a slow subscriber
  });
  StreakTournamentData data = *container->CurrentData();
  data.Race->Progress = 120;
  container->SetCurrentData(data);
  time.Finish(binding);
  EXPECT_EQ(heard, "12");
}

TEST_F(StreakTournament, FilesOfEarlierBuildsAreRead) {
  // Covers both stored forms of an override, an object with "Values" and a plain array, which must
  // read alike. A null stays an absent value and does not become an empty list.
  const char* file = R"({"DataByContainerId":{"a":{"Race":{"CycleId":3,"Leaderboard":[
      {"Id":"7","Guild":{"Id":"g","NameOverride":{"Values":["x"]},"FrameOverride":["y"]}},
      {"Id":"8","Guild":{"Id":"g","NameOverride":null}}]}}}})";
  StreakTournamentDataCache cache;
  ASSERT_TRUE(base::FromJson(file, cache));
  const auto& players = cache.DataByContainerId.at("a").Race->Leaderboard;
  EXPECT_EQ(players.at(0).Guild->NameOverride->Values, std::vector<std::string>{"x"});
  EXPECT_EQ(players.at(0).Guild->FrameOverride->Values, std::vector<std::string>{"y"});
  EXPECT_FALSE(players.at(1).Guild->NameOverride);
}

TEST_F(StreakTournament, OlderFilesAreMigratedAndNewerOnesLeftAlone) {
  const StorageType type = StorageType::Of<StreakTournamentDataCache>();
  const std::string newer = "Streak tournament cache schema version 2 is newer than supported 1; skipping migration.";
  // Begins inside an object: the last brace closes the one that the schema version in front of it
  // opens.
  const std::string data = R"("DataByContainerId":{"a":{"Race":{"CycleId":3}}}})";
  Restart(type, R"({"SchemaVersion":0,)" + data);
  time.Finish(StreakTournamentModule::Api()->BindContainerIds({"a"}));
  time.Pass(1);
  // The version is written as 1 although no race has changed, so the migration alone is enough to
  // cause a write.
  EXPECT_NE(client.storage->Flushed(type).find(R"("SchemaVersion":1)"), std::string::npos);
  Restart(type, R"({"SchemaVersion":0,)" + data);
  const auto service = std::dynamic_pointer_cast<IEmptyOnlineSnapshotApplier>(StreakTournamentModule::Api());
  time.Finish(service->ApplyEmptyOnlineSnapshotAsync({}));  // the server has no container for the player any more
  EXPECT_NE(client.storage->Flushed(type).find(R"("SchemaVersion":1,"DataByContainerId":{})"), std::string::npos);
  // The log grows over all restarts, so this check has to come before the file with version 2 is
  // read.
  EXPECT_FALSE(log.Has(newer));
  // A newer file is not migrated, but its race is still read.
  Restart(type, R"({"SchemaVersion":2,)" + data);
  time.Finish(StreakTournamentModule::Api()->BindContainerIds({"a"}));
  EXPECT_TRUE(log.Has(newer));
  EXPECT_EQ(Container()->CurrentData()->Race->CycleId, 3);
}

TEST_F(StreakTournament, AServiceCreatedByTheGameNeedsOnlyTheRequiredServices) {
  StreakTournamentNeeds needs;
  bool isInstanceUnknown = false;
  // Refers to the local flag, so the test can later make the lookup fail without building another
  // service.
  needs.featureInstanceOf = [&](const std::string&) {
    return isInstanceUnknown ? throw std::runtime_error("unknown") : "a-1";
  };
  needs.trackers = std::make_shared<StreakTournamentTrackerRegistry>();
  needs.trackers->Register(std::make_shared<StreakTournamentKelEventTracker>());
  std::string missing;
  const auto make = [&](std::shared_ptr<IStorageService> storage) -> std::shared_ptr<StreakTournamentService> {
    try {
      return StreakTournamentService::Create(needs, storage);
    } catch (const base::ArgumentNullError& error) {
      missing += error.parameter + " ";
      return nullptr;
    }
  };
  make(nullptr);
  needs.client = client.server->GetClient<IStreakTournamentClient>();
  make(nullptr);
  needs.isOnlineReady = [] { return true; };
  make(nullptr);
  make(client.storage);
  EXPECT_THROW(time.Finish(SyncAllOrLogAsync<IStreakTournamentService>(nullptr, &StreakTournamentLog(), {})),
               base::ArgumentNullError);
  // Create names the first need that is missing. Each call supplies one more, so the list also
  // shows the order of the checks.
  EXPECT_EQ(missing, "client isOnlineReady storage trustedTimeService ");
  needs.trustedTime = clock;
  const auto service = make(client.storage);
  ASSERT_TRUE(service);

  Answer(1, 40);
  SignIn("7");
  Answer(1, 60);
  time.Finish(service->BindContainerIds({"a"}, {}));
  ASSERT_TRUE(time.Finish(service->SyncAllAsync()).IsSuccess());
  ASSERT_EQ(reported.size(), 1u);
  // The answer has position 4, but nothing set in `needs` tells this service which player is
  // signed in, so 0 is reported.
  EXPECT_EQ(reported[0].second.Find("leaderboard_position")->ToJson(), "0");
  // From now on the lookup for the event throws. Passing 100 points then loses only the analytics
  // event; the sync itself succeeds.
  isInstanceUnknown = true;
  Answer(1, 110);
  EXPECT_TRUE(time.Finish(service->SyncAllAsync()).IsSuccess());
  EXPECT_TRUE(log.Has("qb_streak_tournament_step_reached emission failed; continuing."));

  // A service that replaces the module's is prepared when the game asks for it.
  time.WaitFor(StreakTournamentModule::Shutdown());
  time.Finish(service->BindContainerIds({}, {}));
  const auto prepare = [&] {
    time.Finish(StreakTournamentModule::InitializeAfterAuthenticationAsync("7", {}));
    return StreakTournamentModule::ResultFor("7")->Status;
  };
  // The module has been shut down and no service is registered, so there is nothing to prepare.
  // Once the game registers its own, the same call binds container "a" to it.
  EXPECT_EQ(prepare(), PostAuthInitStatus::NotStarted);
  sdk::MorvikTevlaServices::Add<IStreakTournamentService>(service);
  EXPECT_NE(prepare(), PostAuthInitStatus::NotStarted);
  EXPECT_TRUE(service->Containers().contains("a"));
  // Taken out of the registry and shut down here, because the test created this service itself.
  sdk::MorvikTevlaServices::Remove<IStreakTournamentService>();
  time.Finish(service->ShutdownAsync());
}

TEST_F(StreakTournament, TheModuleInitializesAndResetsTheServiceRegisteredByTheGame) {
  using Services = sdk::MorvikTevlaServices;
  // Kept before it leaves the registry, since the test still has to check that it stays empty and
  // shut it down at the end.
  const auto modules = StreakTournamentModule::Api();
  Services::Remove<IStreakTournamentService>();
  Answer(1, 40);
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::NotStarted);
  EXPECT_TRUE(log.Has("InitializeAfterAuthenticationAsync skipped: IStreakTournamentService is not registered."));
  const auto own = StreakTournamentService::Create({.client = client.server->GetClient<IStreakTournamentClient>(),
                                                    .isOnlineReady = [] { return true; },
                                                    .trustedTime = clock},
                                                   client.storage);
  Services::Add<IStreakTournamentService>(own);
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  EXPECT_TRUE(own->Containers().contains("a"));
  EXPECT_TRUE(modules->Containers().empty());
  // The sign-out must clear the service that is registered now, not the one the module created.
  StorageClearedSignal::Cleared().Raise(StorageClearReason::LogoutStarted);
  EXPECT_TRUE(own->Containers().empty());
  time.Finish(modules->ShutdownAsync());
}

TEST_F(StreakTournament, EndsInTimeEvenIfTheDevicesClockWasWrong) {
  Answer(1, 40);
  SignIn("7");
  // The clock is five hours fast, then five hours slow, when the answer arrives. After it is set
  // right, 600 minus the 100 seconds passed must leave about 500, not a value shifted by 18000.
  for (const int ahead : {18000, -18000}) {
    clock->ahead = ahead;
    Sync();
    time.Pass(100);
    clock->SetRight();
    const auto container = std::static_pointer_cast<StreakTournamentContainerHandler>(Container());
    EXPECT_NEAR(container->ComputeTimeUntilCycleEndOrZero(), 500, 2) << ahead;
  }
}

TEST_F(StreakTournament, OfflineNoCallIsMadeAndNoDataIsLost) {
  Answer(1, 60);
  SignIn("7");
  std::string raised;
  StreakTournamentModule::Api()->OnAllSynced.Add("", [&](bool isAnyOnline) { raised += isAnyOnline ? "+" : "-"; });
  StreakTournamentModule::Api()->OnContainersChanged.Add("", [&] { raised += "!"; });
  const std::size_t asked = client.standIn->WasAsked(sync).size();
  network->Set(sdk::NetworkState::Disconnected);
  const auto result = time.Finish(StreakTournamentModule::Api()->SyncAllAsync());
  // Offline, the container is listed as needing a connection and the sync still returns a value.
  // The number of requests stays the same.
  EXPECT_EQ(result.Value().OnlineRequiredContainerIds.size(), 1u);
  EXPECT_EQ(client.standIn->WasAsked(sync).size(), asked);
  network->Set(sdk::NetworkState::Connected);
  EXPECT_EQ(Sync(), "60");
  // The empty id and the duplicate are dropped, which leaves the set already bound. No change is
  // announced; adding "b" afterwards does announce one.
  time.Finish(StreakTournamentModule::Api()->BindContainerIds({"", "a", "a"}));
  EXPECT_EQ(raised, "-+");
  time.Finish(StreakTournamentModule::Api()->BindContainerIds({"b", "a"}));
  EXPECT_EQ(raised, "-+!");
}

TEST_F(StreakTournament, AChangeDuringACancelledWriteIsStillWritten) {
  Answer(1, 40);
  SignIn("7");
  client.storage->writingMs = 2000;
  client.storage->isCancelling = true;
  const auto reach = [&](int progress) {
    StreakTournamentData data = *Container()->CurrentData();
    data.Race->Progress = progress;
    Container()->SetCurrentData(data);
  };
  // Starts a write that takes two seconds and ends as cancelled. The next change arrives during it
  // and must not be lost with it.
  reach(41);
  reach(42);  // the storage is still writing the first change
  time.Pass(3);
  EXPECT_TRUE(log.Has("Cache flush cancelled; coordinator stops without retrying."));
  client.storage->isCancelling = false;
  // The cancelled write is not repeated by itself, but the change to 42 was still waiting and is
  // written now.
  time.Pass(3);
  EXPECT_NE(client.storage->Flushed(StorageType::Of<StreakTournamentDataCache>()).find("\"Progress\":42"),
            std::string::npos);
}

// Binding must not wait for the last write, or another sign-in on a slow connection would.
TEST_F(StreakTournament, BindingTheSameContainersAgainNeedsNoStorage) {
  // Each access takes 20 seconds and no time passes before the checks, so a binding that used the
  // storage could not have succeeded at once.
  client.storage->readingMs = client.storage->writingMs = 20000;
  EXPECT_TRUE(StreakTournamentModule::Api()->BindContainerIds({}).HasSucceeded());
  client.storage->readingMs = 0;
  Answer(1, 40);
  SignIn("7", 100);
  // Leaves a slow write open, so the next line shows that binding does not wait for it.
  Container()->SetCurrentData(*Container()->CurrentData());
  EXPECT_TRUE(StreakTournamentModule::Api()->BindContainerIds({"a"}).HasSucceeded());
  // The cached data is no longer valid, so the same binding now has to read again and cannot end
  // at once.
  client.storage->Invalidate();
  EXPECT_FALSE(StreakTournamentModule::Api()->BindContainerIds({"a"}).HasEnded());
}

TEST_F(StreakTournament, ACancelledRemovalKeepsAllContainers) {
  const StorageType type = StorageType::Of<StreakTournamentDataCache>();
  Restart(type, R"({"DataByContainerId":{"a":{"Race":{"CycleId":3}}}})");
  client.storage->readingMs = 2000;
  const auto service = std::dynamic_pointer_cast<IEmptyOnlineSnapshotApplier>(StreakTournamentModule::Api());
  const base::CancellationSource caller;
  const auto forgetting = service->ApplyEmptyOnlineSnapshotAsync(caller.Token());
  time.Pass(1);
  // Cancels halfway through the two-second read, before the removal can be applied. The reset
  // signal follows while the read is still open, and the stored cycle 3 must outlast both.
  caller.Cancel();
  StorageClearedSignal::Cleared().Raise(StorageClearReason::LocalDataReset);
  time.Pass(0);
  EXPECT_TRUE(forgetting.WasCancelled());
  time.Pass(10);
  EXPECT_NE(client.storage->Flushed(type).find("\"CycleId\":3"), std::string::npos);
  EXPECT_TRUE(log.Has("Storage reset (logout or local data clear): dropped the Streak Tournament"));
}

TEST_F(StreakTournament, ACancelledSyncIsNotLoggedAsReplacedContainers) {
  Answer(1, 60);
  SignIn("7");
  client.standIn->Next(sync, Fault::Slow(5));
  const base::CancellationSource caller;
  const auto syncing = StreakTournamentModule::Api()->SyncAllAsync(caller.Token());
  // Replaces the containers during the sync, which alone would explain its result. The
  // cancellation takes precedence, so the caller gets Cancelled and the log says nothing of
  // replaced containers.
  time.Finish(StreakTournamentModule::Api()->BindContainerIds({"b"}));
  caller.Cancel();
  EXPECT_EQ(time.Finish(syncing).GetError().GetCode(), StreakTournamentError::Cancelled);
  EXPECT_FALSE(log.Has("SyncAllAsync finished after"));
}

TEST_F(StreakTournament, AnAnswerForAnUnboundContainerIsLoggedOnce) {
  Answer(1, 60);
  SignIn("7");
  client.standIn->Next(sync, Fault::Slow(5));
  const auto syncing = StreakTournamentModule::Api()->SyncAllAsync();
  answer.set_status(api::STREAK_TOURNAMENT_SYNC_STALE_CYCLE);
  time.Finish(StreakTournamentModule::Api()->BindContainerIds({"b"}));
  time.Finish(syncing);
  const std::string line = "Ignoring late server snapshot for inactive container 'a'.";
  // Must hold first: if the line were missing, both searches below would return npos and compare
  // as equal. With it present, equal positions mean exactly one occurrence.
  ASSERT_TRUE(log.Has(line));
  EXPECT_EQ(log.text.find(line), log.text.rfind(line));
}

TEST_F(StreakTournament, ImpressionsUseTheRegisteredServicesByDefault) {
  Answer(1, 60);
  SignIn("7");
  const StreakTournamentImpressionApi api(std::make_shared<StreakTournamentTrackerRegistry>(),
                                          std::make_shared<StreakTournamentFeatureInstanceAssociationCache>());
  EXPECT_EQ(api.resolveService(), StreakTournamentModule::Api());
  EXPECT_EQ(api.resolveLocalUserId(), "7");
  EXPECT_FALSE(api.resolveSyncAnchorUtc("a"));
}

TEST_F(StreakTournament, DamagedAnswersAreRefusedOrRead) {
  Answer(1, 60);
  SignIn("7");
  // The seed selects the damage, so a failing case can be repeated. A damaged answer may be
  // refused for its container, but the sync as a whole must succeed.
  for (unsigned seed = 0; seed < 3000; ++seed) {
    client.standIn->Next(sync, Fault::Damage(seed));
    ASSERT_TRUE(time.Finish(StreakTournamentModule::Api()->SyncAllAsync()).IsSuccess());
  }
  StreakTournamentDataCache kept;
  const std::string saved = client.storage->Flushed(StorageType::Of<StreakTournamentDataCache>());
  // Reading and writing the saved cache must give the same text again. A value that was stored but
  // cannot be read back would show up here.
  EXPECT_TRUE(base::FromJson(saved, kept) && base::ToJson(kept) == saved);
}

TEST(StreakTournamentTrackerRegistry, AThrowingTrackerDoesNotStopOthersUnlessItCancels) {
  struct Tracker : IStreakTournamentEventTracker {
    void OnLiveOpsStepReachedStreakTournament(const IStreakTournamentStepReachedEvent&) override { ++heard; }
    void OnLiveOpsEndedStreakTournament(const IStreakTournamentEndedEvent&) override {
      // The first call throws an ordinary error, which the registry logs before it goes on to the
      // next tracker. The second throws Cancelled, which the registry passes to its caller.
      if (++heard == 1) throw std::runtime_error("full");
      if (heard == 2) throw base::Cancelled();
    }
    int heard = 0;
  };
  const base::LogCapture log;
  StreakTournamentTrackerRegistry registry;
  const std::shared_ptr<Tracker> first = std::make_shared<Tracker>(), second = std::make_shared<Tracker>();
  // Starts the count above 2, so this tracker does not throw and only shows whether it was called.
  second->heard = 5;
  registry.Register(first);
  registry.Register(second);
  registry.NotifyEnded(std::make_shared<StreakTournamentLiveOpsGameplayEvent>());
  EXPECT_EQ(second->heard, 6);
  EXPECT_TRUE(log.Has("failed on OnLiveOpsEndedStreakTournament: full"));
  EXPECT_THROW(registry.NotifyEnded(std::make_shared<StreakTournamentLiveOpsGameplayEvent>()), base::Cancelled);
}

TEST(StreakTournamentLiveOpsGameplayPayloadBuilder, UsesDefaultsWithoutDataOfTheTournament) {
  using Builder = StreakTournamentLiveOpsGameplayPayloadBuilder;
  // Milestone 2 comes without a race, so it is unknown whether it is the last one, and the event
  // says false. The ended event falls back to instance "unknown" and multiplier 1.
  const auto step = Builder::CreateStepReachedEvent({}, {2, 0, {}, {}})->ToLiveOpsStepReachedParameters();
  const auto end = Builder::CreateEndedEvent({})->ToLiveOpsEndedParameters();
  EXPECT_EQ(step.Find("current_step")->ToJson() + step.Find("is_last_step")->ToJson(), "2false");
  EXPECT_EQ(end.Find("feature_instance_id")->ToText() + end.Find("multiplier")->ToJson(), "unknown1");
}

TEST_F(StreakTournament, UnknownEnumValuesAreReplacedAndFailuresLogged) {
  Answer(1, 10);
  // Protobuf carries enum numbers it has no name for, so a newer server can send them. The game
  // replaces each with a default, logs it and still becomes ready.
  answer.mutable_data()->set_status(static_cast<api::StreakTournamentRaceStatus>(5));
  answer.mutable_data()->mutable_race()->mutable_leaderboard(0)->set_subscription_type(
      static_cast<api::SubscriptionType>(9));
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  EXPECT_TRUE(log.Has("Unknown proto race status: 5, defaulting to Running") &&
              log.Has("Unknown proto subscription type: 9, defaulting to NoSub"));
  // A blank container id makes the whole preparation fail instead of being skipped.
  liveOps.Run("streak_tournament", "  ");
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Failed);
  EXPECT_TRUE(log.Has("Container id must be non-null and non-empty."));
  liveOps.Run("streak_tournament", "c");
  // Set on the message that is already there, without Answer, which would clear it. The data in it
  // is complete, but the flag alone makes the sign-in fail.
  answer.set_epic_failure(true);
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Failed);
  EXPECT_TRUE(log.Has("epic failure for Streak Tournament SyncAsync. containerId=c"));
}
}  // namespace
