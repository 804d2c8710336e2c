// Quest and tournament over a real connection, with the threads of the game.
#include <gtest/gtest.h>

#include <set>
#include <thread>

#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/facade/StartState.h"
#include "server/core/calls/GrpcChannelFactory.h"
#include "server/core/clients/QdParams.h"
#include "server/core/tracking/NakamaAnalyticsTracker.h"
#include "server/liveops/FeatureInstanceModule.h"
#include "server/liveops/lavaquest/LavaQuestModule.h"
#include "server/liveops/streaktournament/StreakTournamentModule.h"
#include "tests/sdk/support/TestIdentity.h"
#include "tests/server/support/StandInLiveOps.h"
#include "tests/server/support/StandInNetwork.h"
#include "tests/server/support/StandInQuests.h"
#include "tests/server/support/TestClient.h"

using namespace server;

namespace {
constexpr double patience = 60;
constexpr const char* calls[] = {"nakama.api.LavaQuest/LavaQuestSync",
                                 "nakama.api.StreakTournament/StreakTournamentSync"};

struct Attribution : sdk::AttributionProvider {  // otherwise each request for features waits for its answer
  void Initialize(const sdk::Consent&) override {}
  void RequestDeviceId(std::function<void(std::string)> answer) override { answer("device"); }
  void TrackEvent(const std::string&, const sdk::Properties&) override {}
};

// The main thread, which is not the test's thread.
class GameThread {
 public:
  // Waits until the new thread has taken the role of the main thread. Members declared after this
  // object can therefore rely on a main thread while they are being built.
  GameThread() { adopted_.Task().WaitHere(patience); }
  ~GameThread() {
    // The loop ends at its next check. The context is cleared after the join, because Run sets it
    // and could otherwise still be using it.
    isOver_ = true;
    thread_.join();
    QdParamsFactory::SetMainThreadContext(nullptr);
  }

 private:
  // Adopts the role, publishes the context and only then reports that it is ready, since the
  // constructor continues at once after that. Posted functions run about every millisecond. The
  // role is given up on the same thread that took it.
  void Run() {
    base::MainThread::Adopt();
    QdParamsFactory::SetMainThreadContext(base::MainThread::Current());
    adopted_.TrySucceed();
    while (!isOver_) {
      base::MainThread::RunPosted();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    base::MainThread::Abandon();
  }
  const base::SharedCompletion<> adopted_;
  std::atomic<bool> isOver_ = false;
  // Must stay the last member: the thread starts during construction and uses adopted_ and isOver_
  // at once.
  std::thread thread_{[this] { Run(); }};
};

struct Quests : testing::Test {
  Quests() {
    // Everything up to the sender is set up before Start, so the modules find the services, the
    // running features and the receiver of their events from the beginning.
    sdk::StartState::Get().vendors.attribution = std::make_unique<Attribution>();
    liveOps.Run("lava_quest", "quest");
    liveOps.Run("streak_tournament", "tournament");
    sdk::MorvikTevlaServices::Add<sdk::ITrustedTimeService>(std::make_shared<TestTime>());
    sdk::MorvikTevlaServices::Add<sdk::IConnectivityService>(std::make_shared<TestNetwork>());
    NakamaAnalyticsTracker::ResetForDomain();
    NakamaAnalyticsTracker::SetSender(
        [this](const std::string& name, const sdk::Properties& event, const std::string&) {
          // Shortens an event to one letter and its step: step 4 of the quest becomes "q4", and
          // the second milestone of the tournament becomes "t2". There is no lock, because
          // Reported takes the set on the game's thread as well.
          reported.insert((name == "qb_lava_quest_step_reached" ? "q" : "t") + event.Find("current_step")->ToJson());
        },
        [](const std::string&) {});
    Start();
  }
  ~Quests() override {
    // The modules stop while all members still exist. The sender holds a pointer to this object,
    // so it is removed before the object goes.
    Stop();
    NakamaAnalyticsTracker::ResetForDomain();
    Reported();  // waits until nothing is running
  }
  void Start() {
    client.StartFeatureInstances();
    LavaQuestModule::Initialize();
    StreakTournamentModule::Initialize();
    client.Connect(network.Url());
  }
  // The order matters: both modules build on the feature instances, and all of them use the
  // server, so the server ends last.
  void Stop() {
    EXPECT_TRUE(LavaQuestModule::Shutdown().WaitHere(patience));
    EXPECT_TRUE(StreakTournamentModule::Shutdown().WaitHere(patience));
    EXPECT_TRUE(FeatureInstanceModule::Shutdown().WaitHere(patience));
    EXPECT_TRUE(client.server->ShutdownAsync().WaitHere(patience));
  }
  template <class Module>
  static std::string Prepared(const std::string& userId) {  // joins the sign-in's work
    // Settled is there so that a failed initialization does not break the wait. The outcome is
    // read from the stored result instead, which may be "NotSynced".
    EXPECT_TRUE(base::Settled(Module::InitializeAfterAuthenticationAsync(userId, {})).WaitHere(patience));
    return base::NameOf(Module::ResultFor(userId)->Status);
  }
  // Both results: "Ready Ready".
  std::string SignIn(const std::string& userId) {
    EXPECT_TRUE(client.player->SignIn(userId).WaitHere(patience));
    const std::string quest = Prepared<LavaQuestModule>(userId);
    return quest + " " + Prepared<StreakTournamentModule>(userId);
  }
  static void Sync() {
    EXPECT_TRUE(LavaQuestModule::Api()->SyncAllAsync().WaitHere(patience));
    EXPECT_TRUE(StreakTournamentModule::Api()->SyncAllAsync().WaitHere(patience));
  }
  // Returns step, points and best player; "nothing" without data.
  static std::string State() {
    const auto quests = LavaQuestModule::Api()->Containers();
    const auto tournaments = StreakTournamentModule::Api()->Containers();
    // Both features must have data. If just one were missing after a sign-out, this would hide it,
    // so a test that expects "nothing" shows only that at least one is gone.
    if (quests.empty() || tournaments.empty()) return "nothing";
    const auto quest = quests.at("quest")->CurrentData();
    const auto tournament = tournaments.at("tournament")->CurrentData();
    if (!quest || !tournament) return "nothing";
    return std::to_string(quest->Run->CurrentStep) + " " + std::to_string(tournament->Race->Progress) + " " +
           tournament->Race->Leaderboard.at(0).Id;
  }
  // Returns the quest steps and tournament milestones that were reported to the analytics since the last call.
  std::multiset<std::string> Reported() {
    const base::SharedCompletion<std::multiset<std::string>> steps;
    // The set is taken on the game's thread, where it is filled. std::exchange leaves an empty set
    // behind, so each event is returned by one call only. The lambda copies the completion, and
    // both copies share one result.
    base::MainThread::Post([this, steps] { steps.TrySucceed(std::exchange(reported, {})); });
    EXPECT_TRUE(steps.Task().WaitHere(patience));
    return steps.Task().Result();
  }
  std::multiset<std::string> reported;  // for the game's thread
  GameThread game;
  TestClient client{std::make_shared<GrpcChannelFactory>()};
  StandInLiveOps liveOps{client.standIn};
  StandInQuests quests{client.standIn};
  const StandInNetwork network{client.standIn};
};

TEST_F(Quests, AreSyncedReportedOnceKeptOfflineAndSeparateForEachPlayer) {
  // Each win is worth 20 points in the tournament, so 4 wins give 80. The quest's step equals the
  // wins but stops at 4, as the fifth win below shows.
  quests.won = 4;
  EXPECT_EQ(SignIn("7"), "Ready Ready");
  EXPECT_EQ(State(), "4 80 7");
  quests.won = 5;
  // Each of the two calls is cut once. The first Sync therefore leaves the state as it was, and
  // the second brings 5 wins, or 100 points. The third brings nothing new and must not report the
  // milestones again.
  for (const char* call : calls) client.standIn->Next(call, Fault::Cut());
  Sync();
  EXPECT_EQ(State(), "4 80 7");
  Sync();
  Sync();
  EXPECT_EQ(State(), "4 100 7");
  EXPECT_EQ(Reported(), (std::multiset<std::string>{"q4", "t1", "t2"}));

  Stop();
  Start();
  // After the restart the server refuses every request that the sign-in makes, with 9 refusals to
  // cover repetitions. The state can then come only from the device.
  for (const char* call : {calls[0], calls[1], "nakama.api.FeatureInstanceService/FeatureInstanceList"}) {
    client.standIn->Next(call, Fault::Refuse(StatusCode::Unavailable), 9);
  }
  EXPECT_EQ(SignIn("7"), "NotSynced NotSynced");
  EXPECT_EQ(State(), "4 100 7");
  client.standIn->CalmDown();
  Sync();
  // The same data arrives again after the restart. Nothing may be reported, so the milestones
  // already reported must have been remembered on the device.
  EXPECT_TRUE(Reported().empty());

  ASSERT_TRUE(client.player->SignOut().WaitHere(patience));
  EXPECT_EQ(State(), "nothing");
  // With 3 wins the new player has 60 points and is behind Mia, whereas 80 points put player 7 in
  // the lead. The last word thus shows that the leaderboard is the new player's own.
  quests.won = 3;
  EXPECT_EQ(SignIn("8"), "Ready Ready");
  EXPECT_EQ(State(), "3 60 Mia");
}

// Also for the thread sanitizer: the game reads while answers arrive and the device saves them.
TEST_F(Quests, AreThreadSafeAndTheLastStateIsSaved) {
  ASSERT_EQ(SignIn("7"), "Ready Ready");
  std::vector<base::AnySharedTask> syncing;
  // The wins grow while earlier requests are still being answered, so answers with different
  // numbers overlap. Every tenth round also binds the quest again.
  for (quests.won = 0; quests.won < 40; ++quests.won) {
    syncing.push_back(LavaQuestModule::Api()->SyncAllAsync());
    syncing.push_back(StreakTournamentModule::Api()->SyncAllAsync());
    if (quests.won % 10 == 0) syncing.push_back(LavaQuestModule::Api()->BindContainerIds({"quest"}));
    // State never returns an empty text. The call is here to read the data while other threads
    // replace it.
    EXPECT_NE(State(), "");
  }
  ASSERT_TRUE(base::Settled(base::AllOf(syncing)).WaitHere(patience));
  // The overlapping answers may have been made before the last win. One more synchronization
  // brings the final number: 40 wins at 20 points each are 800, and the quest stays at step 4.
  Sync();
  EXPECT_EQ(State(), "4 800 7");
  Stop();  // saves the remaining changes
  const std::string saved = client.storage->Flushed(StorageType::Of<StreakTournamentDataCache>());
  EXPECT_NE(saved.find(R"("Progress":800)"), std::string::npos) << saved;
  // The destructor stops the modules again and expects that to succeed, so they must be running.
  Start();
}
}  // namespace
