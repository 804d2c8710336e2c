#include <ranges>

#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/offers/common/OfferConditionRegistry.h"
#include "server/offers/endless/EndlessOffer.h"
#include "server/offers/endless/EndlessOfferCursorReporter.h"
#include "server/offers/endless/EndlessOffersCache.h"
#include "server/offers/endless/EndlessOffersDebugService.h"
#include "server/offers/endless/EndlessOffersModule.h"
#include "server/offers/endless/GrpcEndlessOffersClient.h"
#include "server/wire/endless_offer.pb.h"
#include "server/wire/feature_instance.pb.h"
#include "tests/sdk/support/TestIdentity.h"
#include "tests/server/liveops/ClaimAmongFaults.h"
#include "tests/server/liveops/LiveOpsTest.h"
#include "tests/server/support/StandInLiveOps.h"
#include "tests/server/support/StandInOffers.h"

using namespace server;
namespace api = nakama::api;

namespace {
constexpr auto sync = "nakama.api.EndlessOffer/EndlessOfferSync";
constexpr auto stairs = "stairs-1";

// The feature must be running before a test signs in, because the sign-in fetches the offers. Sent
// collects the analytics events as name and JSON, so tests can compare them as text.
struct EndlessOffers : LiveOpsTest<EndlessOffersModule> {
  EndlessOffers() {
    liveOps.Run("endless_offer", "stairs");
    Hear([this](const std::string& name, const sdk::Properties& event) { sent.push_back(name + event.ToJson()); });
  }
  void Restart(const std::string& written) { LiveOpsTest::Restart(StorageType::Of<EndlessOffersCache>(), written); }
  std::string Written() { return client.storage->Flushed(StorageType::Of<EndlessOffersCache>()); }
  // Keeps only what has reached the disk: the file is read first, and then the module starts again
  // with it. Changes that were still in memory are lost, as when the system ends the program.
  void Kill() { Restart(Written()); }
  std::shared_ptr<IEndlessOffersService> Service() { return sdk::MorvikTevlaServices::Get<IEndlessOffersService>(); }
  std::shared_ptr<IEndlessOffer> Offer() { return Service()->Offers().at(0); }
  // Claims the offer, and returns the slot id or the error.
  std::string Claim() {
    // The slot returned is the one that was claimed, while the offer itself has already moved on
    // to the next.
    const auto result = time.Finish(Service()->ClaimAsync(stairs));
    return result.IsSuccess() ? result.Value().SlotId : base::NameOf(result.GetError().GetCode());
  }

  // Makes the server list the offer with a fixed end. The server sends times as seconds since the
  // event, so an end in the future is negative: 600 s ahead gives -600, and 100 s later the same
  // end gives -500. The difference is computed anew for each request.
  void EndStairsAt(base::Date end) {
    client.standIn->On<api::FeatureInstanceListReq, api::FeatureInstanceListResp>(
        "nakama.api.FeatureInstanceService/FeatureInstanceList", [end](const auto&, auto&) {
          api::FeatureInstanceListResp answer;
          api::FeatureInstance& instance = *answer.add_instances();
          instance.set_feature_id("endless_offer");
          instance.set_instance_id(stairs);
          instance.set_state(api::FeatureInstance::RUNNING);
          api::TimingData& timing = *instance.mutable_timing_data();
          timing.set_start_delta_seconds(60);
          timing.set_end_delta_seconds(static_cast<int>(base::Date::UtcNow().SecondsSince(end)));
          return answer;
        });
  }

  StandInLiveOps liveOps{client.standIn};
  StandInOffers offers{client.standIn};
  std::vector<std::string> sent;
  int changes = 0;
};

// After the third slot the loop returns to the second, and each return starts a new cycle. Six
// claims lead through second 0, third 0, second 1, third 1 and second 2 to third 2. The offers
// themselves do not change, so OnOffersChanged is raised once, for the sign-in.
TEST_F(EndlessOffers, ClaimsGoThroughTheSlotsInALoopAndAreReported) {
  Service()->OnOffersChanged.Add("", [this] { ++changes; });
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  ASSERT_EQ(Service()->Offers().size(), 1u);
  EXPECT_EQ(sent, std::vector<std::string>{
                      R"(qb_endless_offers_ready{"source":"Server","offers_count":1,"is_snapshot_confirmed":true})"});
  Service()->MarkDisplayed(stairs);
  EXPECT_TRUE(Offer()->HasBeenDisplayedOrSkipped());
  std::string claimed;
  for (int i = 0; i < 6; ++i) claimed += Claim() + " ";
  time.Pass(1);
  EXPECT_EQ(claimed, "first second third second third second ");
  EXPECT_EQ(Offer()->CurrentCycle(), 2);
  // The mark belongs to the slot that was shown, so moving to the next slot clears it.
  EXPECT_FALSE(Offer()->HasBeenDisplayedOrSkipped());
  EXPECT_EQ(offers.PositionOf("7", stairs), "third 2");
  EXPECT_EQ(changes, 1);

  const auto first = Service()->ClaimAsync(stairs);  // two taps at the same time
  // The first claim is still running, so the second is refused instead of taking the next slot.
  // The one successful claim goes from third 2 to second 3.
  const auto second = Service()->ClaimAsync(stairs);
  EXPECT_TRUE(time.Finish(first).IsSuccess());
  EXPECT_EQ(time.Finish(second).GetError().GetCode(), OffersError::NotReady);
  EXPECT_EQ(Offer()->CurrentCycle(), 3);
}

TEST_F(EndlessOffers, ASignOutFirstUploadsClaims) {
  SignIn("7");
  EXPECT_FALSE(UnsyncedChangesBeforeLogout::HasUnsyncedChanges());
  // The first refusal meets the report of the claim and the second the upload before the first
  // sign-out. The next attempt gets through, which shows that a failed upload keeps the claim for
  // later.
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable), 2);
  EXPECT_EQ(Claim(), "first");
  time.Pass(1);
  EXPECT_FALSE(TellBeforeLogout());
  EXPECT_EQ(offers.PositionOf("7", stairs), "");
  EXPECT_TRUE(TellBeforeLogout());
  EXPECT_EQ(offers.PositionOf("7", stairs), "second 0");
}

TEST_F(EndlessOffers, ASignOutKeepsTheSlotsClaimedOnAnotherDevice) {
  SignIn("7");
  EXPECT_EQ(Claim(), "first");
  time.Pass(1);
  // The other device is ahead at third 1, while this one has second 0 stored and cannot ask the
  // server. The upload before the sign-out must not take the server back to the older position.
  offers.MoveTo("7", stairs, "third", 1);
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable), 2);
  Kill();
  SignIn("7");
  client.standIn->CalmDown();
  EXPECT_TRUE(UnsyncedChangesBeforeLogout::HasUnsyncedChanges());
  EXPECT_TRUE(TellBeforeLogout());
  EXPECT_EQ(offers.PositionOf("7", stairs), "third 1");
}

TEST_F(EndlessOffers, ASignOutDoesNotWaitForASilentServer) {
  SignIn("7");
  client.standIn->Next(sync, Fault::Slow(60));
  EXPECT_EQ(Claim(), "first");
  const auto source = std::dynamic_pointer_cast<IUnsyncedChangesSource>(Service());
  const base::CancellationSource limit;
  // The upload waits for the report that the slow server holds up. It has no result to offer
  // before that, so the caller's token must be able to end it.
  const auto uploading = source->UploadBeforeLogoutAsync(limit.Token());
  time.Pass(1);
  EXPECT_FALSE(uploading.HasEnded());
  limit.Cancel();
  time.Pass(0);
  EXPECT_TRUE(uploading.HasEnded());
}

TEST_F(EndlessOffers, CountAClaimOnceDespiteKillsAndLostAnswers) {
  SignIn("7");
  client.storage->isFull = true;
  // A claim counts only once it is stored. The full disk makes it fail, and the offer stays at the
  // first slot.
  EXPECT_EQ(Claim(), "RequestFailed");
  client.storage->isFull = false;
  EXPECT_EQ(Claim(), "first");
  time.Pass(1);
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable));
  EXPECT_EQ(Claim(), "second");
  EXPECT_EQ(offers.PositionOf("7", stairs), "second 0");

  Kill();
  ASSERT_EQ(Service()->Offers().size(), 1u);  // from the stored data, without the server
  EXPECT_EQ(sent.back(), R"(qb_endless_offers_ready{"source":"Cache","offers_count":1,"is_snapshot_confirmed":false})");
  EXPECT_FALSE(Offer()->IsConfirmedByServer());
  // The device claims from its stored data before the server has confirmed anything, and is then
  // at second 1, while the server still has second 0. The sign-in must send the newer position
  // instead of taking over the older.
  EXPECT_EQ(Claim(), "third");
  const auto same = Offer();
  SignIn("7");
  EXPECT_TRUE(Offer()->IsConfirmedByServer());
  // Subscribers may hold the restored object, so the server's confirmation updates it instead of
  // replacing it.
  EXPECT_EQ(Offer(), same);
  EXPECT_EQ(offers.PositionOf("7", stairs), "second 1");

  // Another device of the same player has claimed more slots.
  offers.MoveTo("7", stairs, "third", 4);
  EXPECT_TRUE(time.Finish(Service()->SyncAllAsync()).IsSuccess());
  EXPECT_EQ(Claim(), "third");
  EXPECT_EQ(Offer()->CurrentCycle(), 5);
  client.standIn->Next(sync, Fault::Slow(60));
  EXPECT_EQ(Claim(), "second");
  const double before = base::Uptime();
  double heard = 0;
  // A subscriber asks for the shutdown while it is already under way. It must get the end of the
  // same shutdown, not an earlier one, so both times are about 2 s.
  Service()->OnOffersChanged.Add("", [&heard, service = Service().get()] {
    service->ShutdownAsync().WhenEnded([&heard] { heard = base::Uptime(); });
  });
  Stop();
  EXPECT_NEAR(base::Uptime() - before, 2, 0.5);  // the shutdown does not wait longer for the server
  EXPECT_NEAR(heard - before, 2, 0.5);
  EXPECT_TRUE(log.Has("1 claimed position(s) were still being reported after 2s of shutdown"));
  Start();
}

TEST_F(EndlessOffers, CanBeClaimedOnceEvenIfThePlayerSignsOutBeforeTheAnswer) {
  SignIn("7");
  client.standIn->Next(sync, Fault::Slow(10));
  // Both claims are made while the server is still holding the first report. After the sign-out
  // and the deletion of the local data, the third slot must be next, so neither claim was lost.
  for (const char* slot : {"first", "second"}) EXPECT_EQ(Claim(), slot);
  time.Finish(client.player->SignOut());
  client.storage->Invalidate();  // the device deletes the player's data
  SignIn("7");
  EXPECT_EQ(Claim(), "third");
}

TEST_F(EndlessOffers, CanBeClaimedOnceEvenIfTheDiskWasFullAtTheSignIn) {
  client.storage->isFull = true;
  SignIn("7");
  client.storage->isFull = false;
  // With the server refusing, the second slot after the restart can come only from the file. The
  // claim must therefore store the whole offer, since nothing could be written at the sign-in.
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable), 9);
  EXPECT_EQ(Claim(), "first");
  Kill();
  EXPECT_EQ(Claim(), "second");
}

TEST_F(EndlessOffers, AClaimThatCannotBeStoredKeepsTheSlot) {
  SignIn("7");
  client.storage->writingMs = 1000;
  const auto claiming = Service()->ClaimAsync(stairs);
  time.Pass(1.5);
  // The disk becomes full after the claim has begun. The position cannot be written, so the claim
  // fails and the same slot can be claimed again.
  client.storage->isFull = true;
  EXPECT_EQ(time.Finish(claiming).GetError().GetCode(), OffersError::RequestFailed);
  EXPECT_TRUE(log.Has("Could not record the position of cached offer 'stairs-1': ")) << log.text;
  client.storage->isFull = false;
  EXPECT_EQ(Claim(), "first");
}

TEST_F(EndlessOffers, ContinueAtTheirSlotEvenIfTheStorageWasBusyAtTheStart) {
  SignIn("7");
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable));
  EXPECT_EQ(Claim(), "first");
  // Neither side can supply the claim at first: its report was refused, and the stored position
  // cannot be read. The offer therefore appears at its first slot. Once reading works, the claim
  // finds the stored position, refuses the first slot and moves on to the second.
  client.storage->reading = MemoryStorage::Reading::IsBusy;
  Kill();
  SignIn("7");
  const auto reported = log.text.find(
      "Restoring the Endless Offers cache failed; the first synchronization will publish the offers instead.");
  // The first and the last occurrence are at the same place, so the message was logged exactly
  // once.
  EXPECT_NE(reported, log.text.npos);
  EXPECT_EQ(reported, log.text.rfind("Restoring the Endless Offers cache failed"))
      << "a repeated failure must be logged once";
  client.storage->reading = MemoryStorage::Reading::Works;
  EXPECT_EQ(Claim(), "NotReady");  // was claimed before
  EXPECT_EQ(Claim(), "second");
}

TEST_F(EndlessOffers, ContinueAtTheirSlotAfterAnInvalidAnswer) {
  SignIn("7");
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable));
  EXPECT_EQ(Claim(), "first");
  // Two slots with the same id make the configuration invalid. The offer must keep its position
  // until a valid answer comes.
  offers.editEndless = [](const std::string&, auto& config) { config.mutable_slots(1)->set_slot_id("first"); };
  time.Finish(Service()->SyncAllAsync());
  offers.editEndless = nullptr;
  EXPECT_TRUE(time.Finish(Service()->SyncAllAsync()).IsSuccess());
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable));
  EXPECT_EQ(Claim(), "second");

  // The claim of the second slot was not reported, and then the offer disappears. Its position
  // must survive the restart apart from the offer, so that the server gets third 0 when the offer
  // returns.
  liveOps.End("endless_offer");  // one answer without the offer
  EXPECT_TRUE(time.Finish(Service()->SyncAllAsync()).IsSuccess());
  EXPECT_TRUE(Service()->Offers().empty());
  Kill();
  EXPECT_TRUE(Service()->Offers().empty());
  liveOps.Run("endless_offer", "stairs");
  SignIn("7");
  EXPECT_EQ(offers.PositionOf("7", stairs), "third 0");
  EXPECT_EQ(Claim(), "third");
}

TEST_F(EndlessOffers, StayMarkedAsDisplayedWhenTheServerOmitsThemOnce) {
  SignIn("7");
  EXPECT_EQ(Claim(), "first");
  Service()->MarkDisplayed(stairs);
  // Lets the offer disappear from one answer and return in the next. The local copy is gone in
  // between, so the mark must be remembered elsewhere.
  const auto comeAgain = [this] {
    liveOps.End("endless_offer");
    time.Finish(Service()->SyncAllAsync());
    EXPECT_TRUE(Service()->Offers().empty());
    liveOps.Run("endless_offer", "stairs");
    time.Finish(Service()->SyncAllAsync());
    return Offer()->HasBeenDisplayedOrSkipped();
  };
  EXPECT_TRUE(comeAgain());
  offers.editEndless = [](const std::string&, auto& config) { config.mutable_slots(2)->set_slot_id("other"); };
  EXPECT_FALSE(comeAgain()) << "a changed offer must count as new";
}

TEST_F(EndlessOffers, ContinueAtTheirSlotIfOmittedByTheServerDuringAClaim) {
  SignIn("7");
  client.storage->writingMs = 2000;
  // The claim takes 2 s to be written, and the offer disappears meanwhile. The claim still
  // succeeds, and the offer must not return at the slot that was claimed.
  const auto claiming = Service()->ClaimAsync(stairs);
  liveOps.End("endless_offer");
  EXPECT_TRUE(time.Finish(Service()->SyncAllAsync()).IsSuccess());
  EXPECT_TRUE(Service()->Offers().empty());
  EXPECT_TRUE(time.Finish(claiming).IsSuccess());
  liveOps.Run("endless_offer", "stairs");
  time.Pass(10);
  EXPECT_TRUE(time.Finish(Service()->SyncAllAsync()).IsSuccess());
  EXPECT_EQ(Claim(), "second");
}

TEST_F(EndlessOffers, ContinueAtTheirSlotIfASubscriberStopsTheModule) {
  SignIn("7");
  EXPECT_EQ(Claim(), "first");
  base::SharedTask<> ending;
  Service()->OnOffersChanged.Add("", [&] {
    // The shutdown empties the offers and raises this event again. The condition keeps it from
    // being started a second time.
    if (!ending) ending = EndlessOffersModule::Shutdown();
  });
  // Changed rewards alter the structure of the offer, so OnOffersChanged is raised in the middle
  // of the synchronization and the subscriber stops the module there.
  offers.editEndless = [](const std::string&, auto& config) {
    (*config.mutable_slots(2)->mutable_rewards())["gems"] = 9;
  };
  EXPECT_EQ(time.Finish(Service()->SyncAllAsync()).Value().Status, OffersSyncAllStatus::BindingsDropped);
  time.WaitFor(ending);
  Kill();
  EXPECT_EQ(Claim(), "second");
}

TEST_F(EndlessOffers, AClaimIsSentEvenIfASubscriberStopsTheModule) {
  SignIn("7");
  base::SharedTask<> ending;
  // The event is raised during the claim, before its position has been sent. The shutdown must
  // still let that report go out.
  Offer()->OnUpdated.Add("", [&](IOffer&) { ending = EndlessOffersModule::Shutdown(); });
  time.Finish(Service()->ClaimAsync(stairs));
  time.WaitFor(ending);
  EXPECT_EQ(offers.PositionOf("7", stairs), "second 0");
}

TEST_F(EndlessOffers, SubscribersStillFindTheServiceDuringTheShutdown) {
  SignIn("7");
  std::size_t left = 9;
  bool hasConditions = false;
  Service()->OnOffersChanged.Add("", [&] {
    // Both values start with the opposite of what is expected, so the checks hold only if the
    // subscriber was called. This happens before Shutdown returns, and the services are
    // unregistered after it, as the checks outside show.
    left = EndlessOffersModule::Api()->Offers().size();
    hasConditions = sdk::MorvikTevlaServices::IsRegistered<IOfferConditionRegistry>();
  });
  const auto ending = EndlessOffersModule::Shutdown();
  EXPECT_EQ(left, 0u);
  EXPECT_TRUE(hasConditions);
  EXPECT_FALSE(sdk::MorvikTevlaServices::IsRegistered<IOfferConditionRegistry>());
  EXPECT_EQ(EndlessOffersModule::TryGetApi(), nullptr);  // the service is no longer registered, so a new one can start
  time.WaitFor(ending);
}

TEST_F(EndlessOffers, AreRemovedIfASubscriberSignsThePlayerOut) {
  SignIn("7");
  // A new title updates the existing object, which raises OnUpdated during the synchronization.
  // The sign-out started there must win, and the answer must not bring the offers back.
  Offer()->OnUpdated.Add("", [this](IOffer&) { sdk::Forget(client.player->SignOut()); });
  offers.editEndless = [](const std::string&, auto& config) { (*config.mutable_presentation())["title"] = "New"; };
  EXPECT_EQ(time.Finish(Service()->SyncAllAsync()).Value().Status, OffersSyncAllStatus::BindingsDropped);
  EXPECT_TRUE(Service()->Offers().empty());
}

TEST_F(EndlessOffers, AreReportedAsReadyEvenIfASubscriberStopsTheService) {
  base::SharedTask<> ending;
  // The service is stopped from inside its own announcement. The event for the analytics must
  // still be sent, since the offers were in fact ready.
  Service()->OnInitialized.Add("", [&] { ending = Service()->ShutdownAsync(); });
  SignIn("7");
  EXPECT_EQ(sent, std::vector<std::string>{
                      R"(qb_endless_offers_ready{"source":"Server","offers_count":1,"is_snapshot_confirmed":true})"});
  time.WaitFor(ending);
}

// Each subscriber is called separately: the one that throws is logged with its text, the next is
// still called, and the sign-in ends as ready.
TEST_F(EndlessOffers, AThrowingSubscriberDoesNotStopOthers) {
  Service()->OnOffersChanged.Add("", [] { throw std::runtime_error("no room"); });
  Service()->OnOffersChanged.Add("", [this] { ++changes; });
  Service()->OnInitialized.Add("", [] { throw std::runtime_error("no screen"); });
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(sent.size(), 1u);
  EXPECT_TRUE(log.Has("OffersLogger.Service: Endless Offers OnOffersChanged subscriber threw. no room")) << log.text;
  EXPECT_TRUE(log.Has("OffersLogger.Service: Endless Offers OnInitialized subscriber threw. no screen")) << log.text;
}

TEST_F(EndlessOffers, AFailedSyncOfOneOfferIsReportedAsPartialFailure) {
  SignIn("7");
  EXPECT_EQ(Claim(), "first");
  time.Pass(1);
  client.standIn->Next(sync, Fault::Refuse(StatusCode::NotFound, "no such run"));
  const auto refused = time.Finish(Service()->SyncAllAsync());
  // The synchronization as a whole succeeds although the only offer failed. The failure is listed
  // under the id of the offer, and the offer stays claimable at its second slot.
  ASSERT_TRUE(refused.IsSuccess());
  EXPECT_NE(refused.Value().Failures.at(stairs).find("no such run"), std::string::npos);
  EXPECT_TRUE(log.Has("The position of endless offer 'stairs-1' cannot be read"));
  client.standIn->On<api::EndlessOfferSyncReq, api::EndlessOfferSyncResp>(sync, [](const auto&, auto&) {
    api::EndlessOfferSyncResp answer;
    answer.set_epic_failure(true);
    return answer;
  });
  const auto result = time.Finish(Service()->SyncAllAsync());
  ASSERT_TRUE(result.IsSuccess());
  EXPECT_EQ(result.Value().Status, OffersSyncAllStatus::PartialFailure);
  EXPECT_EQ(result.Value().Failures.at(stairs), "Server returned an epic failure for the Endless Offers request.");
  EXPECT_EQ(Claim(), "second");
}

TEST_F(EndlessOffers, TestersCanMoveAndResetThem) {
  SignIn("7");
  const auto debug = client.server->GetClient<IEndlessOffersDebugClient>();
  const EndlessOfferCursor moved = time.Finish(debug->SetCurrentSlotAsync(stairs, {"third", 4}));
  EXPECT_EQ(moved.CurrentSlotId + " " + std::to_string(moved.Cycle), "third 4");
  // The debug client changes the position at the server only. The synchronization brings it to the
  // device, and the claim then goes from third 4 to second 5.
  time.Finish(Service()->SyncAllAsync());
  EXPECT_EQ(Claim(), "third");
  EXPECT_EQ(Offer()->CurrentCycle(), 5);
  time.Pass(1);
  time.Finish(debug->ResetAsync(stairs));
  EXPECT_EQ(offers.PositionOf("7", stairs), "");
  EXPECT_THROW(time.Finish(debug->ResetAsync(stairs)), base::InvalidOperation)
      << "a position that was reset cannot be reset again";
  time.Finish(Service()->SyncAllAsync());
  time.Pass(1);
  EXPECT_EQ(offers.PositionOf("7", stairs), "second 5")
      << "the position of the device is newer, so it must replace the server's";
}

TEST_F(EndlessOffers, KeepTheirOrderWhenSomeFailToSync) {
  // The ids are in descending order, so offers sorted by id could not be mistaken for the order of
  // the server's list.
  std::vector<std::string> listed = {"d", "c", "b", "a"};
  client.standIn->On<api::FeatureInstanceListReq, api::FeatureInstanceListResp>(
      "nakama.api.FeatureInstanceService/FeatureInstanceList", [&](const auto&, auto&) {
        api::FeatureInstanceListResp answer;
        for (const std::string& id : listed) {
          api::FeatureInstance& instance = *answer.add_instances();
          instance.set_feature_id("endless_offer");
          instance.set_instance_id(id);
          instance.set_state(api::FeatureInstance::RUNNING);
        }
        return answer;
      });
  SignIn("7");
  const auto before = Service()->Offers();
  ASSERT_EQ(before.size(), 4u);
  Service()->OnOffersChanged.Add("", [this] { ++changes; });
  offers.editEndless = [](const std::string& id, auto& config) {
    // The configurations of "d" and "b" become invalid. Their earlier objects must stay in place
    // between the others, so the list is equal and no change is announced.
    if (id == "d" || id == "b") config.clear_slots();
  };
  EXPECT_EQ(time.Finish(Service()->SyncAllAsync()).Value().Status, OffersSyncAllStatus::PartialFailure);
  EXPECT_EQ(Service()->Offers(), before);
  EXPECT_EQ(changes, 0);
  // Without "d" in the server's list, just that offer goes. "b" still fails to synchronize but
  // stays, because the server lists it.
  listed.erase(listed.begin());
  time.Finish(Service()->SyncAllAsync());
  EXPECT_TRUE(std::ranges::equal(Service()->Offers(), before | std::views::drop(1)));
}

TEST_F(EndlessOffers, IgnoreSignInsAfterTheShutdown) {
  // The shutdown happens while the first sign-in is waiting for the slow server. Neither the late
  // answer nor the next sign-in may reach the stopped module.
  client.standIn->Next("nakama.api.EndlessOffer/EndlessOfferGetConfigs", Fault::Slow(40));
  SignIn("7", 1);
  time.WaitFor(EndlessOffersModule::Shutdown());
  SignIn("8", 1);
  EXPECT_FALSE(log.Has("after the sign-in")) << log.text;
}

TEST_F(EndlessOffers, WorkWithAClientOfTheGameAndWithoutAServerObject) {
  using Services = sdk::MorvikTevlaServices;
  time.WaitFor(EndlessOffersModule::Shutdown());
  const auto own = std::make_shared<GrpcEndlessOffersClient>();
  // The game's client gets the server directly. The registered server is then removed, so the
  // module can work only through the client it was given. It is registered again at the end for
  // the fixture.
  own->Initialize(client.server);
  Services::Remove<INakamaServer>();
  EndlessOffersModule::Initialize(own);
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  EXPECT_EQ(Claim(), "first");
  time.Pass(1);
  EXPECT_EQ(offers.PositionOf("7", stairs), "second 0");
  Services::Add<INakamaServer>(client.server);
}

TEST_F(EndlessOffers, AnInvalidOfferOfTheGamesClientIsReportedAsFailed) {
  struct Careless : GrpcEndlessOffersClient {
    base::FreeTask<OfferBatch<EndlessOfferServerConfig>> GetConfigsAsync(std::vector<std::string>,
                                                                         base::CancellationToken) override {
      // Returns the offer with an empty configuration, which has no slots. The module must check
      // what a client delivers and list the offer as failed instead of throwing.
      co_return {{{stairs, {}}}, {}};
    }
  };
  time.WaitFor(EndlessOffersModule::Shutdown());
  const auto own = std::make_shared<Careless>();
  own->Initialize(client.server);
  EndlessOffersModule::Initialize(own);
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
  const auto result = time.Finish(Service()->SyncAllAsync());
  ASSERT_TRUE(result.IsSuccess());
  EXPECT_TRUE(result.Value().Failures.at(stairs).starts_with("At least one offer slot is required."));
}

TEST_F(EndlessOffers, StartWithoutAWarningIfThereIsNoSignInService) {
  using Services = sdk::MorvikTevlaServices;
  time.WaitFor(EndlessOffersModule::Shutdown());
  // The player's service is missing while the module starts, so nothing can announce sign-ins. It
  // is registered again at the end, because the fixture needs it.
  Services::Remove<INakamaApiService>();
  const base::LogCapture start;
  EndlessOffersModule::Initialize();
  EXPECT_FALSE(start.Has("Auto Initialize On Auth")) << "this module has no such setting";
  EXPECT_TRUE(Service()->Offers().empty());
  Services::Add<INakamaApiService>(client.player);
}

TEST_F(EndlessOffers, StartOnceAMissingServiceIsRegistered) {
  using Services = sdk::MorvikTevlaServices;
  Stop();
  const auto storage = Services::Get<IStorageService>();
  Services::Remove<IStorageService>();
  // The failed start must leave nothing behind, or the Start below could not succeed once the
  // storage is registered.
  EXPECT_THROW(EndlessOffersModule::Initialize(), base::InvalidOperation);
  Services::Add<IStorageService>(storage);
  Start();
  EXPECT_EQ(SignIn("7"), PostAuthInitStatus::Ready);
}

TEST_F(EndlessOffers, ApiNamesTheReasonWhenTheModuleIsDisabled) {
  time.WaitFor(EndlessOffersModule::Shutdown());
  sdk::SettingsAsset::Preload(OffersSettingsAsset{.enabled = false});
  EndlessOffersModule::Initialize();
  // The setting is already back to enabled when Api is called, and the module has been shut down.
  // The message must therefore name the reason from the time of the start, not the current
  // setting.
  sdk::SettingsAsset::Preload(OffersSettingsAsset{.enabled = true});
  time.WaitFor(EndlessOffersModule::Shutdown());
  try {
    EndlessOffersModule::Api();
    ADD_FAILURE() << "the module is disabled, so Api must throw";
  } catch (const base::InvalidOperation& error) {
    EXPECT_NE(std::string(error.what()).find("disabled in Project Settings (Morvik > Nakama > Offers)"),
              std::string::npos)
        << error.what();
  }
  EndlessOffersModule::Initialize();
  EXPECT_TRUE(EndlessOffersModule::TryGetApi());
}

TEST_F(EndlessOffers, AreWrittenBeforeTheShutdownEnds) {
  SignIn("7");
  client.storage->writingMs = 5000;
  Service()->MarkDisplayed(stairs);
  // Both calls come while a write of 5 s is pending. The second must not end early just because a
  // shutdown is already running: after 4 s neither has ended.
  const auto first = EndlessOffersModule::Shutdown(), second = EndlessOffersModule::Shutdown();
  time.Pass(4);
  EXPECT_FALSE(first.HasEnded() || second.HasEnded());
  time.Pass(20);
  EXPECT_TRUE(first.HasSucceeded() && second.HasSucceeded());
}

TEST_F(EndlessOffers, CountEachClaimOnceDespiteRandomFaults) {
  const int claimed = ClaimAmongFaults(*this, stairs, sync);
  // The first slot is claimed once, then the other two alternate.
  EXPECT_GT(claimed, 50);
  // With 3 claims the offer is at second 1, with 4 at third 1, and with 6 at third 2. Odd numbers
  // thus lead to the second slot, and the cycle is (claims - 1) / 2, rounded down. A claim that
  // was lost or counted twice would break this.
  EXPECT_EQ(Offer()->CurrentCycle(), (claimed - 1) / 2);
  EXPECT_EQ(Offer()->Product().SlotId, claimed % 2 ? "second" : "third");
  EXPECT_EQ(offers.PositionOf("7", stairs), Offer()->Product().SlotId + " " + std::to_string(Offer()->CurrentCycle()));
}

TEST_F(EndlessOffers, BelongToOnePlayer) {
  SignIn("7");
  EXPECT_EQ(Claim(), "first");
  const std::string written = Written();
  client.standIn->Next("nakama.api.EndlessOffer/EndlessOfferGetConfigs", Fault::Slow(10));
  const auto syncing = Service()->SyncAllAsync();
  time.Pass(1);
  // The data is invalidated while the server is being asked. The answer belongs to the earlier
  // state, so the running call asks again, and a second caller joins in.
  client.storage->Invalidate();
  time.Pass(0);
  EXPECT_TRUE(Service()->Offers().empty());
  const auto sharing = Service()->SyncAllAsync();
  EXPECT_EQ(time.Finish(syncing).Value().Status, OffersSyncAllStatus::AllSucceeded);  // the server was asked again
  EXPECT_TRUE(time.Finish(sharing).IsSuccess());
  EXPECT_EQ(Service()->Offers().size(), 1u);

  // The file with the first player's claim is there when player 8 signs in. That player must begin
  // at the first slot and not inherit the position.
  Restart(written);  // the stored data belongs to the last player
  SignIn("8");
  EXPECT_EQ(Claim(), "first");
  time.Pass(1);
  EXPECT_EQ(offers.PositionOf("8", stairs), "second 0");
  time.Finish(client.player->SignOut());
  time.Pass(0);
  EXPECT_TRUE(Service()->Offers().empty());
}

TEST_F(EndlessOffers, AClaimIsNotReportedForTheNextPlayer) {
  SignIn("7");
  client.storage->writingMs = 2000;
  const auto claiming = Service()->ClaimAsync(stairs);
  time.Pass(3);                     // the player has paid, and the claim is not written yet
  client.player->recoversAs = "8";  // the game does not know the new player yet
  // The session now belongs to player 8, while the claim is still being written for player 7. A
  // report sent now would move the offer of the wrong player.
  time.Finish(client.player->EnsureFreshSessionAsync());
  time.Finish(claiming);
  time.Pass(5);
  EXPECT_EQ(offers.PositionOf("8", stairs), "");
}

TEST_F(EndlessOffers, ADamagedStoredOfferDoesNotLoseTheOthers) {
  SignIn("7");
  time.Pass(1);
  EndlessOffersCache cache;
  ASSERT_TRUE(StorageType::Of<EndlessOffersCache>().FromJson(Written(), cache));
  const EndlessOffersCachedOfferRecord good = cache.Offers.at(0);
  struct Case {
    const char* what;
    bool isRestored;
    std::function<void(EndlessOffersCachedOfferRecord&)> change;
  };
  // Records that can be repaired are restored, such as one with an unknown slot or state, since
  // the offer itself is still valid. Records that are over or whose configuration is invalid are
  // dropped.
  const Case cases[] = {
      {"a slot that is gone", true, [](auto& record) { record.CurrentSlotId = "fourth", record.Cycle = -3; }},
      {"no instance", false, [](auto& record) { record.InstanceId.clear(); }},
      {"a state that this build does not know", true, [](auto& record) { record.State = OfferState::Unspecified; }},
      {"over", false, [](auto& record) { record.State = OfferState::Expired; }},
      {"over by now", false, [](auto& record) { record.EndUtc = base::Date::UtcNow(); }},
      {"not begun", true, [](auto& record) { record.State = OfferState::NotStarted; }},
      {"still running", true, [](auto& record) { record.EndUtc = base::Date::UtcNow().AddSeconds(60); }},
      {"an end before its beginning", true,
       [](auto& record) {
         record.StartUtc = base::Date::UtcNow().AddSeconds(60);
         record.EndUtc = base::Date::UtcNow().AddSeconds(30);
       }},
      {"no slots", false, [](auto& record) { record.Config.Slots.clear(); }},
      {"a slot twice", false, [](auto& record) { record.Config.Slots[1].SlotId = "first"; }},
      {"a video", false, [](auto& record) { record.Config.Slots[1].CostType = OfferPriceType::RewardedVideo; }},
      {"nowhere to return to", false, [](auto& record) { record.Config.LoopReturnSlotId = "fourth"; }},
      {"an empty trigger", false, [](auto& record) { record.Config.Triggers = {""}; }},
  };
  for (const Case& one : cases) {
    // The damaged record stands between two good ones, so the test also sees whether reading stops
    // at it. Only the instance id differs, and OfferId returns that id.
    cache.Offers = {good, good, good};
    cache.Offers[1].InstanceId = "spoiled";
    one.change(cache.Offers[1]);
    cache.Offers[2].InstanceId = "last";
    Restart(StorageType::Of<EndlessOffersCache>().ToJson(cache));
    EXPECT_EQ(Service()->Offers().size(), one.isRestored ? 3u : 2u) << one.what;
    EXPECT_EQ(Service()->Offers().back()->OfferId(), "last") << one.what;
  }
  EXPECT_TRUE(log.Has("Dropping unreadable cached offer 'stairs-1'; it will come back"))
      << "a cached offer without an instance must be dropped";
  cache.Offers = {good};
  cache.Offers[0].State = OfferState::NotStarted;
  cache.Offers[0].StartUtc = base::Date::UtcNow().AddSeconds(60);
  Restart(StorageType::Of<EndlessOffersCache>().ToJson(cache));
  EXPECT_EQ(Offer()->State(), OfferState::NotStarted);
  const auto offer = Offer();
  // The offer begins in 60 s. The step of 61 s passes that moment once, so exactly one update is
  // expected.
  offer->OnUpdated.Add("", [this](IOffer&) { ++changes; });
  time.Pass(61);
  EXPECT_EQ(Offer()->State(), OfferState::Active);
  EXPECT_EQ(changes, 1);
  cache.Offers[0].EndUtc = base::Date::UtcNow().AddSeconds(60);
  Restart(StorageType::Of<EndlessOffersCache>().ToJson(cache));
  EXPECT_EQ(Offer()->State(), OfferState::Active);  // regardless of the stored state
  cache.Offers.push_back(good);
  cache.Offers[1].InstanceId = "spoiled";
  cache.Offers[1].Config.Slots.clear();
  Restart(StorageType::Of<EndlessOffersCache>().ToJson(cache));
  time.Pass(1);
  EXPECT_EQ(Written().find("spoiled"), std::string::npos);  // the damaged record is gone from the file
  EXPECT_NE(Written().find(R"("OfferId":"stairs-1","InstanceId":"stairs-1")"), std::string::npos);
  EXPECT_NE(Written().find(stairs), std::string::npos);
  cache.SchemaVersion = 2;
  // The stored slot differs from the one at the sign-in, so reading the file would show up in the
  // claim as "third".
  cache.Offers[0].CurrentSlotId = "third";
  Restart(StorageType::Of<EndlessOffersCache>().ToJson(cache));
  EXPECT_TRUE(Service()->Offers().empty());
  SignIn("7");
  EXPECT_EQ(Claim(), "first");  // data of another build is not read
  client.storage->isCancelling = true;
  Restart(StorageType::Of<EndlessOffersCache>().ToJson(cache));
  time.Pass(1);
  EXPECT_TRUE(log.Has("Cancelled while trying to read the cached offers.")) << log.text;
}

TEST_F(EndlessOffers, EndInTimeAfterAResetOfTheLocalData) {
  EndStairsAt(base::Date::UtcNow().AddSeconds(3600));
  SignIn("7");
  // The offer ends after 3600 s. The reset comes at 3000 s, the offer is still active at 3060 s,
  // and it is over at 3660 s. The reset must not lose or restart the timer.
  time.Pass(3000);
  StorageClearedSignal::Cleared().Raise(StorageClearReason::LocalDataReset);
  time.Pass(60);
  EXPECT_EQ(Offer()->State(), OfferState::Active);
  time.Pass(600);
  EXPECT_EQ(Offer()->State(), OfferState::Expired);
}

TEST_F(EndlessOffers, EndInTimeIfTheRequestHadToBeRepeated) {
  EndStairsAt(base::Date::UtcNow().AddSeconds(600));
  client.standIn->Next("nakama.api.EndlessOffer/EndlessOfferGetConfigs", Fault::Slow(1000));
  // The slow request is repeated, and the sign-in takes 590 s of the 600 s. The remaining time
  // must count from when the list arrived, not from the later answer, so the offer ends 11 s
  // later.
  SignIn("7", 590);
  EXPECT_EQ(Offer()->State(), OfferState::Active);
  time.Pass(11);
  EXPECT_EQ(Offer()->State(), OfferState::Expired);
}

TEST_F(EndlessOffers, EndInTimeIfTheDevicesClockWasCorrectedLater) {
  using Services = sdk::MorvikTevlaServices;
  const auto clock = std::make_shared<TestDeviceTime>();
  // The device is two hours ahead when the offer arrives, and is corrected after 100 s. A further
  // 490 s make 590 s, when the offer is active, and 11 s later it is over. The end must thus
  // follow the elapsed time and not the wrong date.
  clock->ahead = 7200;
  Services::Add<sdk::ITrustedTimeService>(clock);
  Restart("");
  EndStairsAt(base::Date::UtcNow().AddSeconds(600));
  SignIn("7", 100);
  clock->SetRight();
  time.Pass(490);
  EXPECT_EQ(Offer()->State(), OfferState::Active);
  time.Pass(11);
  EXPECT_EQ(Offer()->State(), OfferState::Expired);

  // Now the clock is two hours behind and is corrected between the request and the answer. The
  // jump must not count as time that has passed, or the offer would seem to be over.
  clock->ahead = -7200;
  EndStairsAt(base::Date::UtcNow().AddSeconds(600));
  client.standIn->Next("nakama.api.EndlessOffer/EndlessOfferGetConfigs", Fault::Slow(10));
  const auto syncing = Service()->SyncAllAsync();
  time.Pass(5);
  clock->SetRight();  // while the server is being asked
  EXPECT_TRUE(time.Finish(syncing).IsSuccess());
  EXPECT_EQ(Offer()->State(), OfferState::Active);
  Services::Remove<sdk::ITrustedTimeService>();
}

TEST_F(EndlessOffers, ContinueAtTheirSlotAfterAStartWithAWrongClock) {
  using Services = sdk::MorvikTevlaServices;
  const auto clock = std::make_shared<TestDeviceTime>();
  Services::Add<sdk::ITrustedTimeService>(clock);
  Restart("");
  EndStairsAt(base::Date::UtcNow().AddSeconds(600));
  SignIn("7");
  client.standIn->Next(sync, Fault::Refuse(StatusCode::Unavailable));
  EXPECT_EQ(Claim(), "first");  // the server does not know the first claim yet
  // Two hours ahead lies beyond the end at 600 s, so the offer is not shown. Its stored position
  // must not be deleted for that, since the claim exists only on this device.
  clock->ahead = 7200;
  Kill();
  time.Pass(1);
  EXPECT_TRUE(Service()->Offers().empty());
  clock->ahead = 0;
  Kill();
  SignIn("7");
  EXPECT_EQ(Claim(), "second");
  Services::Remove<sdk::ITrustedTimeService>();
}

TEST_F(EndlessOffers, ContinueAtTheirSlotFromTheFileOfAnEarlierBuild) {
  SignIn("7");
  time.Pass(1);
  EndlessOffersCache cache;
  ASSERT_TRUE(StorageType::Of<EndlessOffersCache>().FromJson(Written(), cache));
  cache.UserId.clear();  // earlier builds did not store the owner
  cache.Offers.at(0).CurrentSlotId = "third";
  Restart(StorageType::Of<EndlessOffersCache>().ToJson(cache));
  // Without an owner in the file, nothing is shown before the sign-in. Afterwards the position is
  // taken over for the player who signed in.
  EXPECT_TRUE(Service()->Offers().empty());
  SignIn("7");
  EXPECT_EQ(Claim(), "third");
}

TEST_F(EndlessOffers, KeepTheirObjectUntilTheirSlotsChange) {
  SignIn("7");
  EXPECT_EQ(Claim(), "first");
  const auto offer = Offer();
  // The title concerns only the presentation, so the object stays the same and shows the new text.
  offers.editEndless = [](const std::string&, auto& config) { (*config.mutable_presentation())["title"] = "New"; };
  EXPECT_TRUE(time.Finish(Service()->SyncAllAsync()).IsSuccess());
  EXPECT_EQ(Offer(), offer);
  EXPECT_EQ(offer->Product().Presentation.at("title"), "New");
  Kill();
  offers.editEndless = [](const std::string&, auto& config) { (*config.mutable_presentation())["title"] = "Newer"; };
  EXPECT_FALSE(Offer()->IsConfirmedByServer());
  SignIn("7");
  EXPECT_TRUE(Offer()->IsConfirmedByServer());
  EXPECT_EQ(Offer()->Product().Presentation.at("title"), "Newer");
  offers.editEndless = [](const std::string&, auto& config) { config.mutable_slots(2)->set_slot_id("other"); };
  EXPECT_TRUE(time.Finish(Service()->SyncAllAsync()).IsSuccess());
  EXPECT_NE(Offer(), offer);
  // The id of the third slot has changed, but the player is at the second, which still exists. The
  // new configuration therefore keeps the position.
  EXPECT_EQ(Offer()->Product().SlotId, "second");
}

TEST(EndlessOffer, MovesOnlyForwardAndNotDuringAClaim) {
  FakeTime time;
  EndlessOfferServerConfig config;
  for (const char* id : {"a", "b", "c"}) config.Slots.push_back({id, OfferPriceType::Free, "", {}, {}, {}});
  config.LoopReturnSlotId = "a";
  // Begins at slot "b" in cycle 1 with a configuration of three slots, so there are positions
  // before and after it.
  EndlessOffer offer({{"b", 1}, {"i", OfferState::Active, {}, {}}, false, config}, true);
  int updates = 0;
  offer.OnUpdated.Add("", [&](IOffer&) { ++updates; });
  const auto move = [&](const char* slot, int cycle) {
    offer.ApplyServerCursor({slot, cycle});
    return offer.Product().SlotId + std::to_string(offer.CurrentCycle());
  };
  // Positions are compared by cycle first and then by slot. The same place, an earlier slot and an
  // earlier cycle all leave the offer where it is. The order in which the operands of + are
  // evaluated is unspecified, but it does not matter here.
  EXPECT_EQ(move("b", 1) + move("a", 1) + move("c", 0), "b1b1b1");
  EXPECT_EQ(updates, 0);
  EXPECT_EQ(move("c", 1), "c1");
  offer.MarkDisplayedOrSkipped();
  offer.MarkDisplayedOrSkipped();
  // One update came from the move to "c" and one from the first mark. The second mark changed
  // nothing.
  EXPECT_EQ(updates, 2);
  ASSERT_TRUE(offer.ClaimPipeline()->TryBegin());
  // During a claim the positions are kept back, and the furthest of them, b in cycle 3, is applied
  // when the claim has ended. The later call with "a" in the same cycle is behind it and does not
  // replace it.
  EXPECT_EQ(move("b", 3) + move("a", 3), "c1c1");
  EXPECT_THROW(move("d", 4), base::ArgumentRangeError);
  EXPECT_THROW(move("a", -1), base::ArgumentRangeError);
  offer.ClaimPipeline()->End();
  offer.OnClaimEnded();
  EXPECT_EQ(offer.Product().SlotId, "b");
  EXPECT_EQ(offer.CurrentCycle(), 3);
  EXPECT_FALSE(offer.HasBeenDisplayedOrSkipped());
}

TEST(EndlessOffer, RequiresTheEndlessTypeAndAKnownState) {
  EndlessOffersCachedOfferRecord record{{"a", 0}, {"i", OfferState::Active, {}, {}}, false, {}};
  record.Config.Slots = {{"a", OfferPriceType::Free, "", {}, {}, {}}};
  const auto refusal = [&](OfferType type) -> std::string {
    record.Config.OfferType = type;
    try {
      EndlessOffer offer(record, true);
      return "";
    } catch (const base::ArgumentRangeError&) {
      return "unknown";
    } catch (const base::ArgumentError& error) {
      return error.what();
    }
  };
  EXPECT_EQ(refusal(OfferType::Endless), "");
  EXPECT_EQ(refusal(OfferType::Unspecified), "unknown");
  EXPECT_TRUE(refusal(OfferType::Single).starts_with("Endless offers must use the Endless offer type."));
  for (const int state : {0, 4}) {
    record.State = static_cast<OfferState>(state);
    EXPECT_EQ(refusal(OfferType::Endless), "unknown") << state;
  }
}

TEST(EndlessOffer, RaisesOnUpdatedWhenProlongedAndWhenExpired) {
  FakeTime time;
  EndlessOfferServerConfig config;
  config.Slots = {{"a", OfferPriceType::Free, "", {}, {}, {}}};
  config.LoopReturnSlotId = "a";
  // Builds a record that began 9 s ago and ends the given number of seconds from now; a negative
  // number gives an offer that is already over.
  const auto until = [&](double seconds) {
    const base::Date now = base::Date::UtcNow();
    return EndlessOffersCachedOfferRecord{
        {"a", 0}, {"i", OfferState::Active, now.AddSeconds(-9), now.AddSeconds(seconds)}, false, config};
  };
  EndlessOffer offer(until(10), true);
  time.Pass(11);
  EXPECT_EQ(offer.State(), OfferState::Expired);
  int updates = 0;
  offer.OnUpdated.Add("", [&](IOffer&) { ++updates; });
  EXPECT_TRUE(offer.Refresh(until(60)));
  // An offer that is over becomes active again when the server sends a later end, and this is one
  // update.
  EXPECT_EQ(offer.State(), OfferState::Active);
  EXPECT_EQ(updates, 1);

  // The device has slept; the answer arrives before the timer.
  base::Date::Pretend(base::Date::UtcNow().AddSeconds(70));
  // The clock jumps by 70 s, past the end at 60 s, without running the timer. The first answer
  // raises the update, the second finds nothing new, and the timer must not raise it again
  // afterwards.
  for (int answer = 0; answer < 2; ++answer) EXPECT_TRUE(offer.Refresh(until(-5)));
  time.Pass(60);
  EXPECT_EQ(offer.State(), OfferState::Expired);
  EXPECT_EQ(updates, 2);
}

// A client of the game's own.
struct OwnClient : IEndlessOffersClient {
  bool IsReady() const override { return true; }
  base::FreeTask<OfferBatch<EndlessOfferServerConfig>> GetConfigsAsync(std::vector<std::string>,
                                                                       base::CancellationToken) override {
    return {};
  }
  base::FreeTask<EndlessOfferCursor> SyncAsync(std::string, EndlessOfferCursor position,
                                               base::CancellationToken) override {
    // This function is not a coroutine, so the exception leaves the call itself and not the task.
    // The reporter must handle that as well.
    if (position.Cycle == 0) throw std::runtime_error("no way to the server");
    heard.push_back(position.Cycle);
    // The task stays open until a test completes the answer, so a report can be kept pending for
    // as long as needed.
    return answer.Task();
  }
  std::vector<int> heard;
  const base::SharedCompletion<EndlessOfferCursor> answer;
};

TEST(EndlessOfferCursorReporter, ContinuesAfterAClientThatThrows) {
  FakeTime time;
  base::LogCapture log;
  const auto client = std::make_shared<OwnClient>();
  const auto reporter = std::make_shared<EndlessOfferCursorReporter>(client, [] { return std::string("7"); });
  reporter->Report("i", {"a", 0});
  time.Pass(1);
  EXPECT_TRUE(log.Has("instance 'i' failed: no way to the server. The next synchronization reports it again."));
  // The failed report must not block the instance: the next position for the same id still goes to
  // the client.
  reporter->Report("i", {"a", 1});
  time.Pass(1);
  EXPECT_EQ(client->heard, std::vector{1});
  // Completes the pending report, so nothing is left running when the objects are destroyed.
  client->answer.TrySucceed({});
  time.Pass(1);
}

TEST(EndlessOfferCursorReporter, ReportsTheLatestPositionAgainIfAnOlderOneArrivesLast) {
  struct Server : OwnClient {
    base::FreeTask<EndlessOfferCursor> SyncAsync(std::string, EndlessOfferCursor position,
                                                 base::CancellationToken) override {
      // The report of cycle 1 takes 3 s and that of cycle 2 only 0.1 s, so the older position
      // arrives last. The list is filled after the delay and thus shows the order of arrival.
      co_await base::Delay(position.Cycle == 1 ? 3000 : 100);  // the first call waits for a new session
      heard.push_back(position.Cycle);
      co_return position;
    }
  };
  FakeTime time;
  const auto server = std::make_shared<Server>();
  std::string player = "7";
  const auto reporter = std::make_shared<EndlessOfferCursorReporter>(server, [&] { return player; });
  for (const int cycle : {1, 2}) reporter->Report("i", {"a", cycle});
  time.Pass(5);
  // The server ends at cycle 1 after the late arrival, so cycle 2 is sent once more.
  EXPECT_EQ(server->heard, (std::vector{2, 1, 2}));

  for (const int cycle : {1, 2}) reporter->Report("i", {"a", cycle});
  time.Pass(1);
  // The player changes after the newer position has arrived and before the older one does. The
  // repetition is left out this time, so only 2 and 1 are added.
  player = "8";
  time.Pass(5);
  EXPECT_EQ(server->heard, (std::vector{2, 1, 2, 2, 1})) << "the position of one player must not be sent for the next";
}

TEST(EndlessOfferCursorReporter, LogsHowManyPositionsAreUnreportedAtTheShutdown) {
  FakeTime time;
  base::LogCapture log;
  const auto client = std::make_shared<OwnClient>();
  const auto reporter = std::make_shared<EndlessOfferCursorReporter>(client, [] { return std::string("7"); });
  reporter->Report("i", {"a", 1});
  // The client does not answer, so the wait gives up after 2 s and logs the open position. A later
  // report is only logged and no longer reaches the client.
  time.WaitFor(reporter->DrainAsync());  // ends at once
  EXPECT_EQ(client->heard, std::vector{1});
  EXPECT_TRUE(
      log.Has("1 claimed position(s) were still being reported after 2s of shutdown; they will be reported "
              "again on the next synchronization."))
      << log.text;
  reporter->Report("i", {"a", 2});
  EXPECT_TRUE(log.Has("The claimed position for instance 'i' was not reported"));
  EXPECT_EQ(client->heard, std::vector{1});
  client->answer.TrySucceed({});
  time.Pass(1);
}

TEST(EndlessOfferConfigFingerprint, IsEqualForEqualConfigurations) {
  EndlessOfferServerConfig config;
  config.LoopReturnSlotId = "s1";
  config.Triggers = {"t"};
  config.Slots = {{"s1", OfferPriceType::Free, "", {{"coins", 5}}, {}, {{"k", "v"}}}};
  config.Presentation = {{"title", "Hi"}};
  // Each value is written as its length, a colon and its text, so neighbours cannot run together:
  // "s1" becomes 2:s1, "coins" becomes 5:coins, and the amount 5 becomes 1:5. Lists are preceded
  // by their number of entries.
  EXPECT_EQ(EndlessOfferConfigFingerprint::Structural(config), "1:12:s11:11:t1:12:s11:10:1:15:coins1:5");
  EXPECT_EQ(EndlessOfferConfigFingerprint::Presentation(config), "1:15:title2:Hi1:01:12:s11:01:11:k1:v");
  config.Presentation = {{"title", "é😀"}};
  // The length counts UTF-16 units: é is one and the emoji is two, which makes 3. Counting bytes
  // of UTF-8 would give 6 and a different fingerprint.
  EXPECT_EQ(EndlessOfferConfigFingerprint::Presentation(config), "1:15:title3:é😀1:01:12:s11:01:11:k1:v");
  config.Presentation = {{"Ａ", ""}, {"😀", ""}};  // the order in which other systems sort keys
  // The keys are also sorted by UTF-16 units. The emoji begins with a surrogate, D83D, which is
  // less than FF21, the wide letter. Sorting by the bytes of UTF-8 would put the letter first.
  EXPECT_TRUE(EndlessOfferConfigFingerprint::Presentation(config).starts_with("1:22:😀0:1:Ａ0:"));
}
}  // namespace
