#include "sdk/core/MorvikTevlaServices.h"
#include "server/liveops/battlepass/BattlePassModule.h"
#include "server/liveops/battlepass/BattlePassPendingUnlockCache.h"
#include "server/wire/battle_pass.pb.h"
#include "server/wire/feature_instance.pb.h"
#include "tests/server/liveops/LiveOpsTest.h"
#include "tests/server/support/TestIdentity.h"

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
    sdk::MorvikTevlaServices::Add<sdk::IConnectivityService>(std::make_shared<TestNetwork>());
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
  std::vector<Listed> listed{{"old", "s1", api::FeatureInstance::FINISHED},
                             {"now", "s2", api::FeatureInstance::RUNNING}};
  int tokens = 25, claimed = 0;
  bool isPremium = false;
  std::vector<sdk::Properties> reported;
};

TEST_F(BattlePass, TheRunningSeasonIsActiveAndClaimsAreNeverTakenBack) {
  std::string finished;
  Service()->OnFinishedBattlePassDetected.Add("", [&](const BattlePassData&) { finished += "!"; });
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  EXPECT_EQ(Service()->ActiveContainerId(), "now");
  claimed = 1;
  ASSERT_TRUE(time.Finish(Service()->SyncAsync()).IsSuccess());
  claimed = 0;
  ASSERT_TRUE(time.Finish(Service()->SyncAsync({{"tokens", 25}})).IsSuccess());
  EXPECT_TRUE(Active()->Tracks.at("free").Milestones.at(0).IsClaimed);
  const std::string asked = client.standIn->WasAsked(sync).back().request;
  EXPECT_NE(asked.find("track_id: \"free\" milestone_num: 1"), std::string::npos) << asked;
  EXPECT_NE(asked.find("instance_id: \"s2\""), std::string::npos) << asked;
  EXPECT_EQ(finished, "");

  listed = {{"old", "s1", api::FeatureInstance::FINISHED}};
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  EXPECT_EQ(Service()->ActiveContainerId() + finished, "old!");
}

TEST_F(BattlePass, EachNewStepIsReportedOnce) {
  SignIn("7");
  ASSERT_EQ(reported.size(), 1u);  // the third milestone is cheaper than the second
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

TEST_F(BattlePass, AnUnlockIsSentUntilItIsConfirmedButNeverIntoAnotherSeason) {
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

  Pending()->Unlocks = {{"now", "battlepass_premium", "s2"}};
  listed = {{"now", "s3", api::FeatureInstance::RUNNING}};
  client.standIn->Next(sync, Fault::Refuse(StatusCode::InvalidArgument), 2);
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::NotSynced);
  EXPECT_EQ(Service()->Containers().at("now")->CurrentData(), nullptr);  // nothing of the old season
  EXPECT_EQ(discarded, "s1s2");
}

TEST_F(BattlePass, ALateAnswerOfTheLastSeasonDoesNotReachTheNextOne) {
  SignIn("7");
  claimed = 3;
  client.standIn->Next(sync, Fault::Slow(40));
  const auto late = Service()->SyncAsync();
  time.Pass(1);
  claimed = 0;
  listed = {{"now", "s3", api::FeatureInstance::RUNNING}};
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  EXPECT_TRUE(time.Finish(late).Value().Data->Tracks.at("free").Milestones.at(0).IsClaimed);  // who asked is told
  ASSERT_TRUE(time.Finish(Service()->SyncAsync()).IsSuccess());
  EXPECT_FALSE(Active()->Tracks.at("free").Milestones.at(0).IsClaimed);
}

TEST_F(BattlePass, TheGameClaimsAndTheNextSyncTellsTheServer) {
  SignIn("7");
  BattlePassData data = *Active();
  data.Tracks.at("free").Milestones.at(1).IsClaimed = true;
  Service()->Containers().at("now")->SetCurrentData(data);
  ASSERT_TRUE(time.Finish(Service()->SyncAsync()).IsSuccess());
  const std::string asked = client.standIn->WasAsked(sync).back().request;
  EXPECT_NE(asked.find("track_id: \"free\" milestone_num: 2"), std::string::npos) << asked;
  EXPECT_TRUE(Active()->Tracks.at("free").Milestones.at(1).IsClaimed);
}

TEST_F(BattlePass, ASeasonThatComesBackWithoutItsInstanceIsKnown) {
  SignIn("7");
  listed.clear();
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::NoActiveInstance);
  EXPECT_TRUE(Service()->Containers().empty());
  listed = {{"now", " ", api::FeatureInstance::RUNNING}};
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  EXPECT_EQ(Service()->Containers().at("now")->BackendInstanceId(), "s2");
}

TEST_F(BattlePass, GoesOnWithWhatTheDeviceHas) {
  SignIn("7");
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable));
  const auto result = time.Finish(Service()->SyncAsync());
  EXPECT_TRUE(result.IsSuccess() && result.Value().FromCache);
  client.storage->Invalidate();
  EXPECT_TRUE(Service()->Containers().empty());
  EXPECT_EQ(Service()->ActiveContainerId(), "");
  EXPECT_THROW(time.Finish(Service()->SyncAsync()), base::InvalidOperation);
}

TEST_F(BattlePass, ComesBackWithoutAConnection) {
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
  EXPECT_EQ(Pending()->Unlocks.size(), 2u) << "their seasons may have begun when nothing could be written";
}
}  // namespace
