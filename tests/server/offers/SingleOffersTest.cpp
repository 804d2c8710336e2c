#include <latch>
#include <thread>

#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/offers/common/OfferConditionRegistry.h"
#include "server/offers/single/GrpcSingleOffersClient.h"
#include "server/offers/single/SingleOfferClaimReportsCache.h"
#include "server/offers/single/SingleOffersDebugService.h"
#include "server/offers/single/SingleOffersModule.h"
#include "server/offers/single/SingleOffersService.h"
#include "server/offers/single/SingleOffersTrackerRegistry.h"
#include "server/wire/feature_instance.pb.h"
#include "server/wire/single_offer.pb.h"
#include "tests/server/liveops/ClaimAmongFaults.h"
#include "tests/server/liveops/LiveOpsTest.h"
#include "tests/server/support/StandInLiveOps.h"
#include "tests/server/support/StandInOffers.h"

using namespace server;
namespace api = nakama::api;

namespace {
// These request names select which calls a fault, a handler or a request count applies to, so they
// have to match the names under which the client sends its requests.
constexpr auto recordClaim = "nakama.api.SingleOffer/SingleOfferRecordClaim";
constexpr auto markShown = "nakama.api.SingleOffer/SingleOfferMarkShown";
constexpr auto getStates = "nakama.api.SingleOffer/SingleOfferGetStates";
constexpr auto getConfigs = "nakama.api.SingleOffer/SingleOfferGetConfigs";
// The id of the first run of "welcome", which the fixture starts. The number is appended to the
// name given to Run, so "second" yields "second-1" and "third" yields "third-1".
constexpr auto gift = "welcome-1";
constexpr int hour = 60 * 60;

struct SingleOffers : LiveOpsTest<SingleOffersModule> {
  SingleOffers() {
    // The run exists before a test signs anyone in, so the first synchronization already finds an
    // offer.
    liveOps.Run("single_offer", "welcome");
    // The name and the JSON are joined without a separator, which lets a test compare the start of
    // an event as one string.
    Hear([this](const std::string& name, const sdk::Properties& event) { sent.push_back(name + event.ToJson()); });
  }
  // Kills the game: only written data is left, and no player is signed in.
  void Kill() {
    const auto type = StorageType::Of<SingleOfferClaimReportsCache>();
    // Taken before the restart, so whatever the old game still writes while it goes down is not
    // carried over.
    const std::string written = client.storage->Flushed(type);
    // A claim report sent while the old game ends must not reach the server, or the test could not
    // tell whether the restarted game recovered the claim from its stored data. The faults left
    // over are dropped once the restart is done.
    client.standIn->Next(recordClaim, Fault::Refuse(StatusCode::Unavailable), 100);
    Restart(type, written);
    client.standIn->CalmDown();
  }
  std::shared_ptr<ISingleOffersService> Service() { return sdk::MorvikTevlaServices::Get<ISingleOffersService>(); }
  // Asks the service each time, because a synchronization may replace the object of an offer. It
  // throws when the list is empty, so tests in which the offer may be gone assert the size first.
  std::shared_ptr<ISingleOffer> Offer() { return Service()->Offers().at(0); }
  // Success means that the device has accepted the claim. The report to the server may still be
  // under way or have failed, which is why tests let a second pass before they look at the
  // server's count.
  OffersError Claim() { return time.Finish(Service()->ClaimAsync(gift)).GetError().GetCode(); }

  StandInLiveOps liveOps{client.standIn};
  StandInOffers offers{client.standIn};
  std::vector<std::string> sent;
  int changes = 0;
};

TEST_F(SingleOffers, AreFetchedAtTheSignInAndExpireInTime) {
  offers.edit = [](const std::string&, auto& config) { config.set_relative_duration_seconds(hour); };
  EXPECT_TRUE(Service()->Offers().empty());
  // Subscribed before the sign-in, so the arrival of the offer is the single change counted below.
  // The later synchronization brings the same offer and must not raise the event again.
  Service()->OnOffersChanged.Add("", [this] { ++changes; });
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  ASSERT_EQ(Service()->Offers().size(), 1u);
  EXPECT_EQ(Offer()->Product().ConfiguredRewards, (std::map<std::string, int>{{"coins", 100}}));
  EXPECT_EQ(Offer()->SecondsLeft(), std::nullopt);  // the player has not seen the offer

  // The first display report is refused. The countdown must then stay unset until the
  // synchronization below has delivered the report again.
  client.standIn->Next(markShown, Fault::Refuse(StatusCode::Unavailable));
  Service()->MarkDisplayed(gift);
  time.Pass(1);
  EXPECT_EQ(Offer()->SecondsLeft(), std::nullopt);
  const auto same = Offer();
  EXPECT_TRUE(time.Finish(Service()->SyncAllAsync()).IsSuccess());
  time.Pass(1);
  EXPECT_EQ(Offer(), same);
  EXPECT_EQ(changes, 1);
  // The tolerance covers the few seconds that pass between the start of the countdown and this
  // line.
  EXPECT_NEAR(Offer()->SecondsLeft().value_or(0), hour, 2);
  ASSERT_EQ(sent.size(), 1u);
  // Only the beginning is compared, and the expiry time is cut before its seconds, since those
  // depend on how long the earlier steps took.
  EXPECT_TRUE(sent[0].starts_with(
      R"(qb_single_offer_run_started{"offer_type":"single_offer","offer_id":"welcome-1",)"
      R"("feature_instance_id":"welcome-1","timer_mode":"relative","expires_at":"2026-03-01 11:00:)"))
      << sent[0];

  int updates = 0;
  Offer()->OnUpdated.Add("", [&](IOffer&) { ++updates; });
  // The countdown lasts 3600 seconds. After 3540 the offer is still active and silent, and another
  // 61 make 3601, so it expires with exactly one update.
  time.Pass(hour - 60);
  EXPECT_EQ(Offer()->State(), OfferState::Active);
  EXPECT_EQ(updates, 0);
  time.Pass(61);
  EXPECT_EQ(Offer()->State(), OfferState::Expired);
  EXPECT_EQ(updates, 1);
  EXPECT_EQ(Claim(), OffersError::NotReady);
}

TEST_F(SingleOffers, ASignOutFirstUploadsClaims) {
  SignIn("7");
  // Two refusals for two attempts: the report that follows the claim uses up the first and the
  // first call before the logout uses up the second. That call returns false, and the next one
  // gets the claim through.
  client.standIn->Next(recordClaim, Fault::Refuse(StatusCode::Unavailable), 2);
  EXPECT_EQ(Claim(), OffersError::Success);
  time.Pass(1);
  EXPECT_FALSE(TellBeforeLogout());
  EXPECT_EQ(offers.ClaimsOf("7", gift), 0);
  EXPECT_TRUE(TellBeforeLogout());
  EXPECT_EQ(offers.ClaimsOf("7", gift), 1);
}

TEST_F(SingleOffers, ARefusedClaimDelaysNoOthersAndIsGivenUpAfterAWeek) {
  // Without a cooldown, a player can claim twice within seconds.
  offers.edit = [](const std::string&, auto& config) { config.clear_cooldown_after_claim_seconds(); };
  const auto reportsAtSync = [this] {
    const std::size_t before = client.standIn->WasAsked(recordClaim).size();
    time.Finish(Service()->SyncAllAsync());
    return client.standIn->WasAsked(recordClaim).size() - before;
  };
  // Each refusal gets a player of its own, so the claims and reports of one case do not affect the
  // next.
  const std::pair<std::string, Fault> cases[] = {{"7", Fault::Refuse(StatusCode::Unknown)},
                                                 {"8", Fault::Refuse(StatusCode::Internal, "database timeout")},
                                                 {"9", Fault::Refuse(StatusCode::InvalidArgument)}};
  for (const auto& [player, refusal] : cases) {
    SCOPED_TRACE(player);
    SignIn(player);
    client.standIn->Next(recordClaim, refusal, 2);
    for (int claim = 0; claim < 2; ++claim) {  // the first one is refused both times
      EXPECT_EQ(Claim(), OffersError::Success);
      time.Pass(1);
    }
    EXPECT_EQ(offers.ClaimsOf(player, gift), 1);
    // Eight days put the refused claim past the week after which it may be given up. A lost
    // connection still keeps it, so the next synchronization sends it again; the refusal after
    // that ends it, and the third synchronization sends nothing.
    time.Pass(8 * 24 * hour);
    client.standIn->Next(recordClaim, Fault::Refuse(StatusCode::Unavailable));
    EXPECT_EQ(reportsAtSync(), 1u);
    client.standIn->Next(recordClaim, refusal);
    EXPECT_EQ(reportsAtSync(), 1u) << "a lost connection is no refusal";
    EXPECT_EQ(reportsAtSync(), 0u);
    // A claim that was given up must not hold back the logout either.
    EXPECT_TRUE(TellBeforeLogout());
  }
}

TEST_F(SingleOffers, TheirTimeBeginsOnlyForThePlayerWhoHasSeenThem) {
  offers.edit = [](const std::string&, auto& config) { config.set_relative_duration_seconds(hour); };
  SignIn("8");
  SignIn("7");
  // From here the session belongs to player 8 while the service still holds the offers of player
  // 7. A display in this gap must not be reported under the new session, or the countdown of
  // player 8 would begin for an offer that player has not seen.
  client.player->recoversAs = "8";  // the game does not know the new player yet
  time.Finish(client.player->EnsureFreshSessionAsync());
  Service()->MarkDisplayed(gift);
  time.Pass(1);
  SignIn("8");
  EXPECT_EQ(Offer()->SecondsLeft(), std::nullopt);
}

TEST_F(SingleOffers, ADisplayBeforeTheirStartDoesNotBeginTheirTime) {
  client.standIn->On<api::FeatureInstanceListReq, api::FeatureInstanceListResp>(
      "nakama.api.FeatureInstanceService/FeatureInstanceList", [](const auto&, auto&) {
        api::FeatureInstanceListResp answer;
        api::FeatureInstance& instance = *answer.add_instances();
        instance.set_feature_id("single_offer");
        instance.set_instance_id(gift);
        instance.set_state(api::FeatureInstance::NOT_STARTED);
        // The deltas are negative for moments still ahead: the run starts in one hour and ends in
        // 100. The end is far enough away not to shorten the 24 hours that the countdown gets.
        instance.mutable_timing_data()->set_start_delta_seconds(-hour);
        instance.mutable_timing_data()->set_end_delta_seconds(-100 * hour);
        return answer;
      });
  SignIn("7");
  // The first round displays the offer before its start and finds no time left, since no countdown
  // has begun. An hour later the run is active, and the same call begins the full 24 hours.
  for (const auto& [state, left] : {std::pair(OfferState::NotStarted, 0), {OfferState::Active, 24 * hour}}) {
    EXPECT_EQ(Offer()->State(), state);
    Service()->MarkDisplayed(gift);
    time.Pass(1);
    EXPECT_NEAR(Offer()->SecondsLeft().value_or(0), left, 2);
    time.Pass(hour);
  }
}

TEST_F(SingleOffers, ASubscriberMayStopTheModule) {
  offers.edit = [](const std::string&, auto& config) { config.set_relative_duration_seconds(hour); };
  SignIn("7");
  Service()->MarkDisplayed(gift);
  time.Pass(1);
  // A weak pointer, so that the test itself does not keep the offer alive and can see when the
  // module lets go of it.
  const std::weak_ptr<ISingleOffer> offer = Offer();
  base::SharedTask<> ending;
  bool isThereForTheNext = false;
  // Shutting down inside the event must not destroy the offer while its subscribers are still
  // being called. The second subscriber checks that, and only after the event may the offer be
  // gone.
  Offer()->OnUpdated.Add("", [&](IOffer&) { ending = SingleOffersModule::Shutdown(); });
  Offer()->OnUpdated.Add("", [&](IOffer&) { isThereForTheNext = !offer.expired(); });
  // The countdown runs out here, which raises the update that stops the module.
  time.Pass(hour);
  EXPECT_TRUE(isThereForTheNext);
  EXPECT_TRUE(offer.expired());
  time.WaitFor(ending);
}

TEST_F(SingleOffers, AreRemovedIfASubscriberSignsThePlayerOut) {
  SignIn("7");
  Offer()->OnUpdated.Add("", [this](IOffer&) { sdk::Forget(client.player->SignOut()); });
  client.standIn->On<api::SingleOfferGetStatesReq, api::SingleOfferGetStatesResp>(getStates, [](const auto&, auto&) {
    api::SingleOfferGetStatesResp answer;
    api::SingleOfferRunState& state = (*answer.mutable_states())[gift];
    state.set_server_time_unix(base::Date::UtcNow().UnixSeconds());
    // The device knows of no claim, so a count of 1 changes the offer and raises the update in the
    // middle of the synchronization. The player is then signed out before the result is complete,
    // and the offers must not come back.
    state.set_claim_count(1);
    return answer;
  });
  EXPECT_EQ(time.Finish(Service()->SyncAllAsync()).Value().Status, OffersSyncAllStatus::BindingsDropped);
  EXPECT_TRUE(Service()->Offers().empty());
}

TEST_F(SingleOffers, ASignOutInASubscriberLeavesNoStoredData) {
  const auto type = StorageType::Of<SingleOfferClaimReportsCache>();
  // Subscribes to the current offer object. It has to be called again after the next sign-in,
  // because the sign-out removed that object.
  const auto leaveWithTheNextChange = [this] {
    Offer()->OnUpdated.Add("", [this](IOffer&) { sdk::Forget(client.player->SignOut()); });
  };
  SignIn("7");
  leaveWithTheNextChange();
  Service()->MarkDisplayed(gift);
  time.Pass(5);
  EXPECT_EQ(client.player->UserId(), "");
  // Changes are written to storage as well, so a write that comes after the sign-out would bring
  // back the data of a player who has left.
  EXPECT_EQ(client.storage->Flushed(type), "");

  SignIn("7");
  leaveWithTheNextChange();
  EXPECT_EQ(Claim(), OffersError::Success) << "the sign-out must wait until the claim has been sent";
  time.Pass(5);
  EXPECT_EQ(client.storage->Flushed(type), "");
  SignIn("7");
  EXPECT_EQ(offers.ClaimsOf("7", gift), 1);
}

TEST_F(SingleOffers, CanStartAfterAStartThatHasFailed) {
  using Services = sdk::MorvikTevlaServices;
  time.WaitFor(SingleOffersModule::Shutdown());
  const auto storage = Services::Get<IStorageService>();
  Services::Remove<IStorageService>();
  // The second attempt has to fail in the same way as the first, which shows that a failed start
  // leaves nothing registered that would get in the way of the next.
  for (int i = 0; i < 2; ++i) EXPECT_THROW(SingleOffersModule::Initialize(), base::InvalidOperation);
  Services::Add<IStorageService>(storage);
  // A registry that the module did not create. The start fails because of it, and the cleanup must
  // leave it in place, as it may remove only what this start has added.
  const auto others = std::make_shared<SingleOffersTrackerRegistry>();
  Services::Add<ISingleOffersTrackerRegistry>(others);
  EXPECT_THROW(SingleOffersModule::Initialize(), base::ArgumentError);
  EXPECT_EQ(Services::TryGet<ISingleOffersTrackerRegistry>(), others);
  time.Pass(1);
  // Logged once, by the module that was running.
  EXPECT_EQ(log.text.find("module shut down"), log.text.rfind("module shut down"));
  Services::Remove<ISingleOffersTrackerRegistry>();
  // The same rule for the debug service: a foreign one makes the start fail and stays registered.
  const auto tool = std::make_shared<SingleOffersDebugService>(std::make_shared<GrpcSingleOffersDebugClient>());
  Services::Add<ISingleOffersDebugService>(tool);
  EXPECT_THROW(SingleOffersModule::InitializeWithDebug(), base::ArgumentError);
  EXPECT_EQ(Services::TryGet<ISingleOffersDebugService>(), tool);
  Services::Remove<ISingleOffersDebugService>();
  SingleOffersModule::InitializeWithDebug();
  EXPECT_TRUE(Services::TryGet<ISingleOffersService>() && Services::TryGet<ISingleOffersDebugService>());
  EXPECT_EQ(log.text.find("failed to start threw"), log.text.npos);
  time.WaitFor(SingleOffersModule::Shutdown());
  EXPECT_FALSE(Services::TryGet<ISingleOffersDebugService>());
}

TEST_F(SingleOffers, MayBeStartedOnAnotherThread) {
  Stop();
  client.StartFeatureInstances();
  // The thread is joined before the client connects, so the start is over by then and only the
  // thread it ran on is unusual. Signing in, claiming and signing out must work as after a normal
  // start.
  std::thread([] { SingleOffersModule::Initialize(); }).join();
  client.Connect();
  EXPECT_TRUE(log.Has("SingleOffersModule.Initialize(client) ran off the Ostra main thread")) << log.text;
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  EXPECT_TRUE(time.Finish(Service()->ClaimAsync(gift)).IsSuccess());
  time.Finish(client.player->SignOut());
  time.Pass(1);
  EXPECT_TRUE(Service()->Offers().empty());
}

TEST_F(SingleOffers, StartOnceWhenTwoThreadsInitializeThem) {
  // A race may not show in a single round, so it is repeated. Each round shuts the module down
  // first, or there would be nothing left to start.
  for (int start = 0; start < 50; ++start) {
    time.WaitFor(SingleOffersModule::Shutdown());
    std::latch both(2);
    const auto begin = [&both] {
      // Holds both threads until the other one has arrived, so that the two calls overlap as
      // closely as possible.
      both.arrive_and_wait();
      EXPECT_NO_THROW(SingleOffersModule::Initialize());
    };
    std::thread other(begin);
    begin();
    other.join();
    ASSERT_TRUE(SingleOffersModule::TryGetApi());
  }
}

TEST_F(SingleOffers, CanBeShutDownWhileAnotherThreadInitializesThem) {
  using Services = sdk::MorvikTevlaServices;
  // With a player signed in there are offers to remove, so the shutdown raises the change event to
  // which the test subscribes.
  SignIn("7");
  bool isAllThere = false;
  Service()->OnOffersChanged.Add("", [&] {  // would wait forever if the module were locked
    std::thread([] { SingleOffersModule::Initialize(); }).join();
    // The flag starts as false, so the test also fails if the subscriber is not called. While the
    // event runs everything must still be registered, and after the shutdown nothing may be,
    // despite the start attempted in between.
    isAllThere = Services::TryGet<ISingleOffersService>() && Services::TryGet<ISingleOffersTrackerRegistry>() &&
                 client.server->TryGetClient<ISingleOffersClient>();
  });
  time.WaitFor(SingleOffersModule::Shutdown());
  EXPECT_TRUE(isAllThere);
  EXPECT_FALSE(Services::TryGet<ISingleOffersService>() || Services::TryGet<ISingleOffersTrackerRegistry>() ||
               client.server->TryGetClient<ISingleOffersClient>());
}

TEST_F(SingleOffers, ApiNamesTheReasonWhenTheModuleIsDisabled) {
  time.WaitFor(SingleOffersModule::Shutdown());
  sdk::SettingsAsset::Preload(SingleOffersSettingsAsset{.enabled = false});
  // The same wording is expected in the log and in the exception, so whoever calls Api learns the
  // cause without searching the log.
  constexpr auto reason = "the module is disabled in Project Settings (Morvik > Nakama > Single Offers)";
  SingleOffersModule::Initialize();
  EXPECT_TRUE(log.Has(std::string("Single Offers does not start: ") + reason + ".")) << log.text;
  try {
    SingleOffersModule::Api();
    ADD_FAILURE() << "the module is disabled, so Api must throw";
  } catch (const base::InvalidOperation& error) {
    EXPECT_NE(std::string(error.what()).find(reason), std::string::npos) << error.what();
  }
  // The setting is read again at the next start, so an earlier refusal must not stick.
  sdk::SettingsAsset::Preload(SingleOffersSettingsAsset{.enabled = true});
  SingleOffersModule::Initialize();
  EXPECT_TRUE(SingleOffersModule::TryGetApi());
}

// A client of the game's own.
struct OwnClient : GrpcSingleOffersClient {
  base::FreeTask<SingleOfferRunState> MarkShownAsync(std::string id, base::CancellationToken token) override {
    // The exchange returns the old flag and sets it, so only the first call throws. This is no
    // coroutine, so the exception leaves the call itself before there is a task that could carry
    // it.
    if (!std::exchange(hasThrown, true)) throw std::runtime_error("no way to the server");
    return GrpcSingleOffersClient::MarkShownAsync(std::move(id), token);
  }
  bool hasThrown = false;
};

TEST_F(SingleOffers, CanStartAfterAServiceRegisteredByTheGame) {
  using Services = sdk::MorvikTevlaServices;
  // Collected while the module is still running, since the service built below is given its needs
  // directly and not by the module.
  const OffersNeeds needs{.instances = Services::Get<IFeatureInstanceService>(),
                          .storage = Services::Get<IStorageService>(),
                          .conditions = nullptr};
  time.WaitFor(SingleOffersModule::Shutdown());
  const auto own = std::make_shared<SingleOffersService>(std::make_shared<GrpcSingleOffersClient>(), needs, nullptr);
  Services::Add<ISingleOffersService>(own);
  // A foreign registry on its own makes the start fail in an earlier test. Together with a service
  // of the game's own it is accepted.
  Services::Add<ISingleOffersTrackerRegistry>(std::make_shared<SingleOffersTrackerRegistry>());
  SingleOffersModule::Initialize();
  EXPECT_EQ(Service(), own);
  time.WaitFor(SingleOffersModule::Shutdown());
  // The shutdown also drops the game's service, so the second start has to create a new one.
  SingleOffersModule::Initialize();
  EXPECT_NE(Service(), own);
}

TEST_F(SingleOffers, ADisplayIsReportedAgainAfterTheClientHasThrown) {
  time.WaitFor(SingleOffersModule::Shutdown());
  const auto own = std::make_shared<OwnClient>();
  // The client is connected by the test here and then handed to Initialize in place of the
  // module's own.
  own->Initialize(client.server);
  SingleOffersModule::Initialize(own);
  SignIn("7");
  Service()->MarkDisplayed(gift);
  time.Pass(1);
  EXPECT_TRUE(log.Has("display report failed, retried at the next synchronization. no way to the server")) << log.text;
  time.Finish(Service()->SyncAllAsync());
  time.Pass(1);
  EXPECT_TRUE(Offer()->SecondsLeft());
}

TEST_F(SingleOffers, ADisplayOfAWithdrawnOfferIsNotReportedAgain) {
  int reports = 0;
  client.standIn->On<api::SingleOfferMarkShownReq, api::SingleOfferMarkShownResp>(markShown, [&](const auto&, auto&) {
    ++reports;
    api::SingleOfferMarkShownResp answer;
    // An answer that arrives but says the run is unknown, unlike a refused request. Repeating the
    // report would be pointless, so neither a second display nor a synchronization may send it
    // again.
    answer.set_epic_failure(true);
    return answer;
  });
  SignIn("7");
  for (int display = 0; display < 2; ++display) {
    Service()->MarkDisplayed(gift);
    time.Pass(1);
  }
  EXPECT_EQ(reports, 1);
  EXPECT_TRUE(
      log.Has("Info: OffersLogger.Service: Single offer 'welcome-1': the server no longer knows run "
              "'welcome-1', so its display is not reported."))
      << log.text;
  time.Finish(Service()->SyncAllAsync());
  time.Pass(1);
  EXPECT_EQ(reports, 1);
}

TEST_F(SingleOffers, ACountdownThatBeganDuringASyncIsKept) {
  offers.edit = [](const std::string&, auto& config) { config.set_relative_duration_seconds(hour); };
  SignIn("7");
  // After the restart the offer comes from the stored data, so it can be displayed while the
  // sign-in is still waiting for the server.
  Kill();
  // The answer is under way for five seconds and the display falls into its first few, so the
  // states may not include it yet. Applying them must not erase the countdown that has just begun.
  client.standIn->Next(getStates, Fault::Slow(5));
  const auto signingIn = client.player->SignIn("7");
  time.Pass(1);
  Service()->MarkDisplayed(gift);
  time.Pass(30);
  // About 30 of the 3600 seconds are gone, which the tolerance of 40 allows for.
  EXPECT_NEAR(Offer()->SecondsLeft().value_or(0), hour, 40);
}

TEST_F(SingleOffers, TheStartOfARunIsReportedOnce) {
  SignIn("7");
  const auto earlier = Offer();
  // A changed title makes the synchronization replace the offer object, while the display report
  // of the old one is still on its way.
  offers.edit = [](const std::string&, auto& config) { (*config.mutable_presentation())["title"] = "New"; };
  client.standIn->Next(getStates, Fault::Slow(5));
  const auto syncing = Service()->SyncAllAsync();
  time.Pass(1);
  client.standIn->Next(markShown, Fault::Slow(20));
  Service()->MarkDisplayed(gift);
  time.Finish(syncing);
  EXPECT_NE(Offer(), earlier);  // a new object for the same offer
  // The new object must know that the run was already displayed, or the start event would be sent
  // a second time.
  Service()->MarkDisplayed(gift);
  int updates = 0;
  earlier->OnUpdated.Add("", [&](IOffer&) { ++updates; });
  // Two days exceed the countdown of 24 hours. The replaced object must no longer react to that.
  time.Pass(2 * 24 * hour);
  EXPECT_EQ(sent.size(), 1u);
  EXPECT_EQ(updates, 0);  // the offer was removed

  liveOps.Run("single_offer", "second");
  time.Finish(Service()->SyncAllAsync());
  // The report takes 20 seconds, so it is still under way when the player signs out. Its answer
  // must not produce a start event for the next player.
  client.standIn->Next(markShown, Fault::Slow(20));
  Service()->MarkDisplayed("second-1");
  time.Finish(client.player->SignOut());
  SignIn("8");
  EXPECT_EQ(sent.size(), 1u);  // the display belongs to the previous player
}

TEST_F(SingleOffers, AnUnreportedClaimStillCountsIfTheServerOmitsTheOffer) {
  offers.edit = [](const std::string&, auto& config) {
    config.set_claim_limit(1);
    // With the cooldown gone, the NotReady further down can only come from the limit of one claim.
    config.clear_cooldown_after_claim_seconds();
  };
  SignIn("7");
  client.standIn->Next(recordClaim, Fault::Refuse(StatusCode::Unavailable), 9);
  EXPECT_EQ(Claim(), OffersError::Success);
  liveOps.End("single_offer");  // one answer without the offer
  time.Finish(Service()->SyncAllAsync());
  EXPECT_TRUE(Service()->Offers().empty());
  liveOps.Run("single_offer", "welcome");
  time.Finish(Service()->SyncAllAsync());
  // The server has no record of the claim, and the offer has been away and come back. The
  // unreported claim alone must still use up the limit.
  EXPECT_EQ(Claim(), OffersError::NotReady);
  client.standIn->CalmDown();
  client.standIn->Next(recordClaim, Fault::Slow(60));
  const double before = base::Uptime();
  time.Finish(Service()->SyncAllAsync());
  EXPECT_LT(base::Uptime() - before, 10);  // the sync does not wait longer for the report
}

TEST_F(SingleOffers, AClaimStillCountsIfASubscriberStopsTheModule) {
  offers.edit = [](const std::string&, auto& config) {
    config.set_claim_limit(3);
    config.clear_cooldown_after_claim_seconds();
  };
  SignIn("7");
  client.standIn->Next(recordClaim, Fault::Refuse(StatusCode::Unavailable), 9);
  EXPECT_EQ(Claim(), OffersError::Success);
  base::SharedTask<> ending;
  Offer()->OnUpdated.Add("", [&](IOffer&) { ending = SingleOffersModule::Shutdown(); });
  // The caller hears of a failure because the module stopped on the way, yet the claim was already
  // written. After the restart both claims count, so 3 - 2 leaves 1.
  EXPECT_EQ(Claim(), OffersError::RequestFailed);
  time.WaitFor(ending);
  Kill();
  ASSERT_EQ(Service()->Offers().size(), 1u);
  EXPECT_EQ(Offer()->ClaimsLeft(), 1);
}

TEST_F(SingleOffers, LimitsHoldIfTheStorageWasBusyAtTheSignIn) {
  SignIn("7");
  client.standIn->Next(recordClaim, Fault::Refuse(StatusCode::Unavailable), 9);
  EXPECT_EQ(Claim(), OffersError::Success);
  // The stored claim cannot be read during the restart and the sign-in. Once reading works, it
  // must be taken into account before another claim is allowed.
  client.storage->reading = MemoryStorage::Reading::IsBusy;
  Kill();
  SignIn("7");
  client.storage->reading = MemoryStorage::Reading::Works;
  EXPECT_EQ(Claim(), OffersError::NotReady);  // the offer has a cooldown of one minute
  time.Pass(1);
  EXPECT_EQ(Offer()->ClaimsLeft(), 2);
  time.Pass(61);
  EXPECT_EQ(Claim(), OffersError::Success);
  time.Pass(1);
  // One claim from before the restart, reported late, and one made after the cooldown.
  EXPECT_EQ(offers.ClaimsOf("7", gift), 2);
}

TEST_F(SingleOffers, LimitsHoldIfTheDiskWasFullAtTheSignIn) {
  // Nothing can be written at the sign-in, so the offer is missing from the stored data. The later
  // claim has to store the offer along with itself, or the restart would find neither.
  client.storage->isFull = true;
  SignIn("7");
  client.storage->isFull = false;
  client.standIn->Next(getStates, Fault::Slow(5));  // the answer does not include the claim
  const auto syncing = Service()->SyncAllAsync();
  time.Pass(1);
  EXPECT_EQ(Claim(), OffersError::Success);
  time.Finish(syncing);
  time.Pass(1);
  Kill();
  ASSERT_EQ(Service()->Offers().size(), 1u);
  EXPECT_EQ(Offer()->ClaimsLeft(), 2);
  EXPECT_EQ(Claim(), OffersError::NotReady);
}

TEST_F(SingleOffers, LimitsHoldAfterTheServerHasWithdrawnThem) {
  SignIn("7");
  client.standIn->On<api::SingleOfferRecordClaimReq, api::SingleOfferRecordClaimResp>(
      recordClaim, [](const auto&, auto&) {
        api::SingleOfferRecordClaimResp answer;
        answer.set_epic_failure(true);
        return answer;
      });
  int claimed = 0;
  // Each round lasts 61 seconds and so outlasts the cooldown. Rounds 0, 1 and 2 each get one
  // claim, and rounds 3 and 4 get none because the limit of 3 is reached, although the server has
  // recorded nothing.
  for (int minutes = 0; minutes < 5; ++minutes) {
    claimed += Claim() == OffersError::Success;
    EXPECT_EQ(Claim(), OffersError::NotReady);
    time.Pass(61);
  }
  EXPECT_EQ(claimed, 3);
  Kill();
  EXPECT_NE(Claim(), OffersError::Success);
}

TEST_F(SingleOffers, CountEachClaimOnceDespiteLostAnswers) {
  SignIn("7");
  // The answer is lost, so the device cannot know whether the claim was recorded and has to report
  // it again. The server must still count one.
  client.standIn->Next(recordClaim, Fault::Cut());
  EXPECT_EQ(Claim(), OffersError::Success);
  EXPECT_EQ(Claim(), OffersError::NotReady);  // the offer has a cooldown of one minute
  time.Pass(61);
  EXPECT_EQ(offers.ClaimsOf("7", gift), 1);
  EXPECT_EQ(Offer()->ClaimsLeft(), 2);

  // The second claim stays on the device: the server knows of 1, while the player has 3 - 2 = 1
  // left. That difference has to survive the restart until the sign-in delivers the report.
  client.standIn->Next(recordClaim, Fault::Refuse(StatusCode::Unavailable));
  EXPECT_EQ(Claim(), OffersError::Success);
  time.Pass(1);
  EXPECT_EQ(offers.ClaimsOf("7", gift), 1);  // the first claim was reported twice
  EXPECT_EQ(Offer()->ClaimsLeft(), 1);
  Kill();
  ASSERT_EQ(Service()->Offers().size(), 1u);  // from the stored data, without the server
  EXPECT_EQ(Offer()->ClaimsLeft(), 1);
  SignIn("7");
  EXPECT_EQ(offers.ClaimsOf("7", gift), 2);
  EXPECT_EQ(Offer()->ClaimsLeft(), 1);
  time.Pass(61);
  EXPECT_EQ(Claim(), OffersError::Success);
  time.Pass(61);
  // The cooldown is over, so this refusal comes from the limit of 3.
  EXPECT_EQ(Claim(), OffersError::NotReady);
  EXPECT_EQ(offers.ClaimsOf("7", gift), 3);
}

TEST_F(SingleOffers, CountEachClaimOnceDespiteRandomFaults) {
  offers.edit = [](const std::string&, auto& config) {
    // Neither a limit nor a cooldown may turn a claim down, so only the faults decide which claims
    // succeed.
    config.clear_claim_limit();
    config.clear_cooldown_after_claim_seconds();
  };
  const int claimed = ClaimAmongFaults(*this, gift, recordClaim);
  EXPECT_EQ(offers.ClaimsOf("7", gift), claimed);
  // Guards against a run in which nearly all claims fail and the equal counts prove little.
  EXPECT_GT(claimed, 50);
}

TEST_F(SingleOffers, CanBeClaimedOnlyIfTheirConditionsAreMet) {
  struct Player : IOfferConditionProvider {
    std::optional<double> TryGetValue(const std::string& field) const override {
      // An empty result means that this provider does not know the field, which differs from a
      // value that is too low.
      return field == "level" ? std::optional(level) : std::nullopt;
    }
    double level = 12;
  };
  offers.edit = [](const std::string&, api::SingleOfferServerConfig& config) {
    config.clear_cooldown_after_claim_seconds();
    config.mutable_conditions()->set_join(api::SingleOfferConditionGroup::AND);
    // Both rules have to hold: level at least 20 and mood at least 3. No provider in this test
    // ever supplies the mood.
    for (const auto& [field, value] : {std::pair("level", "20"), {"mood", "3"}}) {
      auto& rule = *config.mutable_conditions()->add_rules();
      rule.set_field(field);
      rule.set_operator_(api::SingleOfferConditionRule::GREATER_THAN_OR_EQUAL);
      rule.set_value(value);
    }
  };
  SignIn("7");
  EXPECT_EQ(Claim(), OffersError::Success);  // an unknown field counts as met
  EXPECT_TRUE(log.Has("No provider is registered for the condition field 'mood'"));
  struct Broken : IOfferConditionProvider {
    std::optional<double> TryGetValue(const std::string&) const override { throw std::runtime_error("no save"); }
  };
  const auto player = std::make_shared<Player>();
  const auto registry = sdk::MorvikTevlaServices::Get<IOfferConditionRegistry>();
  // Registered ahead of the working provider, so its exception must not keep the level from being
  // found.
  registry->Register(std::make_shared<Broken>());
  registry->Register(player);
  EXPECT_EQ(Claim(), OffersError::NotReady);
  // The level is asked for at the time of the claim: 12 fails against 20, and 20 passes without a
  // new synchronization.
  player->level = 20;
  EXPECT_EQ(Claim(), OffersError::Success);
}

TEST_F(SingleOffers, AClaimThatCannotBeWrittenDoesNotCount) {
  SignIn("7");
  client.storage->isFull = true;
  // The claim is written before it is granted, since an unwritten one would be forgotten after a
  // restart and could be repeated. The failure must use up neither the limit nor the cooldown, so
  // the next attempt succeeds at once.
  EXPECT_EQ(Claim(), OffersError::RequestFailed);
  client.storage->isFull = false;
  EXPECT_EQ(Offer()->ClaimsLeft(), 3);
  EXPECT_EQ(Claim(), OffersError::Success);
  time.Pass(1);
  EXPECT_EQ(offers.ClaimsOf("7", gift), 1);
}

TEST_F(SingleOffers, PaidOffersAreShownButCannotBeClaimedWithoutAProvider) {
  SignIn("7");
  for (const auto cost : {api::SINGLE_OFFER_COST_PAID, api::SINGLE_OFFER_COST_REWARDED_VIDEO}) {
    // The cost is captured by value, because the stored function outlives the loop variable.
    offers.edit = [cost](const std::string&, api::SingleOfferServerConfig& config) {
      config.set_cost_type(cost);
      config.mutable_product_ids()->set_android("gems");
    };
    EXPECT_TRUE(time.Finish(Service()->SyncAllAsync()).IsSuccess());
    EXPECT_NE(Offer()->Product().Price.Type, OfferPriceType::Free);
    EXPECT_EQ(Claim(), OffersError::NotSupported);
  }
  time.Pass(1);
  EXPECT_EQ(offers.ClaimsOf("7", gift), 0);
}

TEST_F(SingleOffers, BelongToOnePlayer) {
  SignIn("7");
  client.standIn->Next(recordClaim, Fault::Refuse(StatusCode::Unavailable));
  EXPECT_EQ(Claim(), OffersError::Success);

  // The data of another player is loaded while the request is under way.
  client.standIn->Next(getConfigs, Fault::Slow(10));
  const auto syncing = Service()->SyncAllAsync();
  time.Pass(1);
  client.storage->Invalidate();
  // Lets work that is ready run without moving the clock, so the slow answer is still outstanding
  // when the list is checked.
  time.Pass(0);
  EXPECT_TRUE(Service()->Offers().empty());
  EXPECT_EQ(time.Finish(syncing).Value().Status, OffersSyncAllStatus::AllSucceeded);  // the server was asked again
  EXPECT_EQ(Service()->Offers().size(), 1u);
  SignIn("8");
  // Player 7 has used one claim, and nothing of it may show up here.
  EXPECT_EQ(Offer()->ClaimsLeft(), 3);
  EXPECT_EQ(offers.ClaimsOf("8", gift), 0);
  time.Finish(client.player->SignOut());
  time.Pass(0);
  EXPECT_TRUE(Service()->Offers().empty());
  // Signed out, no offer has this id, so the argument is wrong. The synchronization reports
  // NotReady instead, as there is no player to ask for.
  EXPECT_EQ(Claim(), OffersError::InvalidArgument);
  EXPECT_EQ(time.Finish(Service()->SyncAllAsync()).GetError().GetCode(), OffersError::NotReady);
  SignIn("8");
  EXPECT_EQ(Service()->Offers().size(), 1u);
}

TEST_F(SingleOffers, ADamagedStoredOfferDoesNotLoseTheOthers) {
  SignIn("7");
  const auto type = StorageType::Of<SingleOfferClaimReportsCache>();
  SingleOfferClaimReportsCache cache;
  ASSERT_TRUE(type.FromJson(client.storage->Flushed(type), cache));
  // Stores the offer, a duplicate, an empty entry and a copy that gets its own id below. The
  // duplicate and the empty entry are dropped, so 4 entries give 2 offers. The braces copy the old
  // entries before the list is replaced.
  cache.Offers = {cache.Offers.at(0), cache.Offers[0], {}, cache.Offers[0]};
  cache.Offers[3].InstanceId = "last";
  Restart(type, type.ToJson(cache));
  ASSERT_EQ(Service()->Offers().size(), 2u);
  EXPECT_EQ(Offer()->OfferId(), gift);
}

TEST_F(SingleOffers, StayUnchangedIfTheServerSendsAnInvalidOffer) {
  SignIn("7");
  const auto before = Offer();
  client.standIn->Next(markShown, Fault::Refuse(StatusCode::Unavailable));
  Service()->MarkDisplayed(gift);
  time.Pass(1);
  offers.edit = [](const std::string&, api::SingleOfferServerConfig& config) { config.set_claim_limit(0); };
  // Refuses the display report that the synchronization sends again, so the display is still
  // unreported when the valid configuration returns.
  client.standIn->Next(markShown, Fault::Refuse(StatusCode::Unavailable));
  EXPECT_EQ(time.Finish(Service()->SyncAllAsync()).Value().Failures.size(), 1u);
  time.Pass(1);
  // The very same object must remain: the invalid configuration is listed as a failure and does
  // not replace or remove what the player already has.
  EXPECT_EQ(Service()->Offers(), ISingleOffersService::OfferList{before});
  offers.edit = nullptr;
  time.Finish(Service()->SyncAllAsync());
  time.Pass(1);
  EXPECT_TRUE(Offer()->SecondsLeft());  // the player has seen the offer
}

TEST_F(SingleOffers, UseTheServersClockEvenIfTheirConfigurationIsInvalid) {
  SignIn("7");
  Service()->MarkDisplayed(gift);
  time.Pass(1);
  // Moves the clock relative to its current setting, so the steps of +12 and -12 hours cancel out.
  const auto moveClock = [](int seconds) { base::Date::Pretend(base::Date::UtcNow().AddSeconds(seconds)); };
  moveClock(12 * hour);
  Kill();
  moveClock(-12 * hour);
  offers.edit = [](const std::string&, api::SingleOfferServerConfig& config) { config.set_claim_limit(0); };
  SignIn("7");
  EXPECT_NEAR(Offer()->SecondsLeft().value_or(0), 12 * hour, 60);
  Kill();
  ASSERT_EQ(Service()->Offers().size(), 1u) << "the device still has the offer";
  SignIn("7");
  offers.edit = nullptr;
  time.Finish(Service()->SyncAllAsync());
  EXPECT_NEAR(Offer()->SecondsLeft().value_or(0), 24 * hour, 120);
}

TEST_F(SingleOffers, TheReasonForAnOmittedOfferIsReported) {
  liveOps.Run("single_offer", "second");
  SignIn("7");
  liveOps.End("single_offer");
  // An offer the server no longer lists is simply gone. It is not a failure, unlike the invalid
  // one below.
  EXPECT_EQ(time.Finish(Service()->SyncAllAsync()).Value().Offers.size(), 0u);
  EXPECT_TRUE(Service()->Offers().empty());
  liveOps.Run("single_offer", "third");
  offers.edit = [](const std::string&, api::SingleOfferServerConfig& config) { config.set_claim_limit(0); };
  // The result names the reason at every synchronization, under the id of the run, but the log
  // mentions it only the first time.
  for (int i = 0; i < 2; ++i) {
    const auto result = time.Finish(Service()->SyncAllAsync()).Value();
    EXPECT_EQ(result.Status, OffersSyncAllStatus::PartialFailure);
    EXPECT_EQ(
        result.Failures,
        (std::map<std::string, std::string>{{"third-1", "A claim limit must be positive, or null for no limit."}}));
  }
  EXPECT_EQ(log.text.find("skipping it"), log.text.rfind("skipping it"));  // logged once
}
}  // namespace
