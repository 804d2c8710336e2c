// The player's offers over a real connection: signed in, cut off, killed, offline, and with another player afterwards.
#include <gtest/gtest.h>

#include <thread>

#include "base/Log.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/calls/GrpcChannelFactory.h"
#include "server/liveops/FeatureInstanceModule.h"
#include "server/offers/endless/EndlessOffersCache.h"
#include "server/offers/endless/EndlessOffersModule.h"
#include "server/offers/single/SingleOfferClaimReportsCache.h"
#include "server/offers/single/SingleOfferProtoMapper.h"
#include "server/offers/single/SingleOffersDebugService.h"
#include "server/offers/single/SingleOffersModule.h"
#include "tests/server/support/StandInLiveOps.h"
#include "tests/server/support/StandInNetwork.h"
#include "tests/server/support/StandInOffers.h"
#include "tests/server/support/TestClient.h"

using namespace server;
using Services = sdk::MorvikTevlaServices;

namespace {
constexpr auto recordClaim = "nakama.api.SingleOffer/SingleOfferRecordClaim";
constexpr auto gift = "welcome-1", stairs = "stairs-1";

struct Offers : testing::Test {
  Offers() {
    base::MainThread::Adopt();
    liveOps.Run("single_offer", "welcome");
    liveOps.Run("endless_offer", "stairs");
    Start();
  }
  ~Offers() override {
    // Stop() needs the main thread to run posted work while it waits, so the thread is given up
    // only afterwards.
    Stop();
    base::MainThread::Abandon();
  }

  // Runs frames until the condition is true.
  bool Until(const std::function<bool()>& isSo) {
    // The number of passes, each with a sleep of at least 1 ms, so a condition that never comes
    // true fails after 20 seconds or more.
    constexpr int patience = 20'000;
    for (int ms = 0; ms < patience; ++ms) {
      base::MainThread::RunPosted();
      if (isSo()) return true;
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
  }
  // Checks only that the task has ended. A task that ended with an exception passes here and
  // throws when its Result() is read.
  void Finish(const base::AnySharedTask& task) {
    ASSERT_TRUE(Until([&] { return task.HasEnded(); }));
  }
  void Start() {
    client.StartFeatureInstances();
    EndlessOffersModule::Initialize();
    SingleOffersModule::InitializeWithDebug();
    client.Connect(network.Url());
  }
  // Takes the modules down in the reverse order of Start(), each one finished before the next
  // begins, and the server last.
  void Stop() {
    Finish(SingleOffersModule::Shutdown());
    Finish(EndlessOffersModule::Shutdown());
    Finish(FeatureInstanceModule::Shutdown());
    Finish(client.server->ShutdownAsync());
  }
  // Data that were not written before the kill are lost, and the new start has no network.
  void KillAndStartOffline() {
    const std::vector<StorageType> types = {StorageType::Of<SingleOfferClaimReportsCache>(),
                                            StorageType::Of<EndlessOffersCache>()};
    std::vector<std::string> written;
    // Copied before Stop(), because an orderly shutdown may still write data that a killed process
    // would have lost. Afterwards the storage is emptied and gets back just these copies.
    for (const StorageType type : types) written.push_back(client.storage->Flushed(type));
    client.player->Forget();
    Stop();
    client.storage->Invalidate();
    for (std::size_t i = 0; i < types.size(); ++i) client.storage->Put(types[i], written[i]);
    Start();
  }
  void SignIn(const std::string& userId) {
    Finish(client.player->SignIn(userId));
    // The end of the sign-in is not enough: both modules must also have a ready result for this
    // very player. Until then ResultFor may give null, hence the checks before IsReady().
    EXPECT_TRUE(Until([&] {
      const auto single = SingleOffersModule::ResultFor(userId), endless = EndlessOffersModule::ResultFor(userId);
      return single && single->IsReady() && endless && endless->IsReady();
    }));
  }
  // Tells whether the client accepted the claim. Whether the server has counted it is a separate
  // question, for which the tests wait with Until().
  bool Claim(IOffersService& service, const std::string& id) {
    const auto claiming = service.ClaimAsync(id);
    Finish(claiming);
    return claiming.Result().IsSuccess();
  }
  // Looked up at each use, since a restart shuts the modules down and starts them again; a pointer
  // kept from before would belong to the old run.
  static std::shared_ptr<ISingleOffersService> Single() { return Services::Get<ISingleOffersService>(); }
  static std::shared_ptr<IEndlessOffersService> Endless() { return Services::Get<IEndlessOffersService>(); }

  const base::LogCapture log;
  TestClient client{std::make_shared<GrpcChannelFactory>()};
  StandInNetwork network{client.standIn};
  StandInLiveOps liveOps{client.standIn};
  StandInOffers offers{client.standIn};
};

TEST_F(Offers, CountEachClaimOnceDespiteFaultsAndForOnePlayer) {
  SignIn("7");
  ASSERT_TRUE(Single()->Offers().size() == 1 && Endless()->Offers().size() == 1);
  // Breaks the first report of the claim. The claim must still succeed for the player, and the
  // server must reach a count of exactly one.
  client.standIn->Next(recordClaim, Fault::Cut());
  EXPECT_TRUE(Claim(*Single(), gift));
  EXPECT_TRUE(Claim(*Endless(), stairs));
  EXPECT_TRUE(Until([&] { return offers.ClaimsOf("7", gift) == 1 && offers.PositionOf("7", stairs) == "second 0"; }));

  KillAndStartOffline();
  // Nobody is signed in after the restart, so these offers come from the data written before it.
  ASSERT_TRUE(Until([] { return !Single()->Offers().empty() && !Endless()->Offers().empty(); }));
  // A new player has three claims, as player 8 shows below; one is used, so two are left.
  EXPECT_EQ(Single()->Offers()[0]->ClaimsLeft(), 2);
  EXPECT_EQ(Endless()->Offers()[0]->Product().SlotId, "second");
  // Claimed before the sign-in, so the server still stands at "second 0" and moves to "third 0"
  // only once the player is back.
  EXPECT_TRUE(Claim(*Endless(), stairs));
  SignIn("7");
  EXPECT_TRUE(Until([&] { return offers.PositionOf("7", stairs) == "third 0"; }));
  // Still one after the restart and the new sign-in: the report of the gift was not counted again.
  EXPECT_EQ(offers.ClaimsOf("7", gift), 1);
  EXPECT_EQ(Single()->Offers()[0]->ClaimsLeft(), 2);

  Finish(client.player->SignOut());
  EXPECT_TRUE(Until([] { return Single()->Offers().empty() && Endless()->Offers().empty(); }));
  // Another player on the same phone starts afresh, with three claims and the first slot, and
  // inherits nothing from player 7.
  SignIn("8");
  EXPECT_EQ(Single()->Offers()[0]->ClaimsLeft(), 3);
  EXPECT_EQ(Endless()->Offers()[0]->Product().SlotId, "first");
  EXPECT_EQ(offers.ClaimsOf("8", gift), 0);
}

TEST_F(Offers, TestersCanChangeTheRunOfASingleOffer) {
  SignIn("7");
  const auto debug = Services::Get<INakamaServer>()->GetClient<ISingleOffersDebugClient>();
  // A whole number of seconds, so the comparison after the round trip does not depend on a finer
  // precision.
  const base::Date shown = base::Date::FromUnixSeconds(1'700'000'000);
  const auto setting = debug->SetStateAsync(gift, {.FirstShownAt = shown, .ClaimCount = 2});
  Finish(setting);
  EXPECT_EQ(setting.Result().ClaimCount, 2);
  EXPECT_EQ(setting.Result().FirstShownAt, shown);
  Finish(debug->ResetAsync(gift));
  EXPECT_EQ(offers.ClaimsOf("7", gift), 0);
  // Finish() accepts the failed task, and the exception appears only at Result().
  const auto unknown = debug->ResetAsync("nothing");
  Finish(unknown);
  EXPECT_THROW(unknown.Result(), SingleOfferUnknownRunException);
}
}  // namespace
