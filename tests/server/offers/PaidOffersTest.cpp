// The player gets each paid product exactly once, whatever happens between the payment and the claim.
#include <filesystem>
#include <random>

#include "engine/platform/Preferences.h"
#include "sdk/core/CompressedFileSystem.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/OstraLifecycleService.h"
#include "server/offers/common/OfferPaidClaimPin.h"
#include "server/offers/endless/EndlessOffersCache.h"
#include "server/offers/endless/EndlessOffersModule.h"
#include "server/offers/single/SingleOfferClaimReportsCache.h"
#include "server/offers/single/SingleOffersModule.h"
#include "server/storage/StorageModule.h"
#include "server/storage/StorageTypeRegistry.h"
#include "server/wire/endless_offer.pb.h"
#include "server/wire/feature_instance.pb.h"
#include "server/wire/single_offer.pb.h"
#include "tests/sdk/support/TestIdentity.h"
#include "tests/server/liveops/LiveOpsTest.h"
#include "tests/server/support/StandInLiveOps.h"
#include "tests/server/support/StandInOffers.h"

using namespace server;
namespace api = nakama::api;
using enum OfferPaymentOutcome;

namespace {
// The phone's store. It remembers payments that the game has forgotten.
struct Shop : IOffersPaymentProvider {
  enum class Answer { Comes, ComesLate, IsLost, NeverComes };
  base::SharedTask<OfferPayment> PayAsync(std::string claimId, std::string productId) override {
    EXPECT_EQ(productId, "gems");
    payments[claimId] = next;
    if (answer == Answer::ComesLate) co_await base::Delay(10'000);
    if (answer == Answer::NeverComes) co_await base::Delay(-1, end.Token());
    if (answer == Answer::IsLost) throw base::TimeoutError("the shop does not answer");
    co_return payments[claimId];
  }
  base::SharedTask<OfferPayment> FindAsync(std::string claimId, std::string) override {
    if (isClosed) throw base::TimeoutError("the shop is closed");
    if (findsLate) co_await base::Delay(5'000);
    co_return payments[claimId];
  }
  void Deliver(const OfferProduct& product) override {
    if (onDeliver) onDeliver();
    delivered += product.ConfiguredRewards.at("coins");
  }

  std::map<std::string, OfferPayment> payments;  // by claim id
  OfferPayment next{Paid, "t1"};
  Answer answer = Answer::Comes;
  bool isClosed = false, findsLate = false;
  int delivered = 0;
  std::function<void()> onDeliver;
  const base::CancellationSource end;  // cancelled at the end of the test
};

template <class Module, class Service, class Cache, class Pins>
struct PaidOffers : LiveOpsTest<Module> {
  ~PaidOffers() override {
    shop->end.Cancel();
    this->time.Pass(0);
  }
  // Kills the game: only written data is left, and no player is signed in.
  void Kill() {
    const StorageType types[] = {StorageType::Of<Cache>(), StorageType::Of<Pins>()};
    std::string written[2];
    for (int i = 0; i < 2; ++i) written[i] = this->client.storage->Flushed(types[i]);
    this->Stop();
    this->client.player->Forget();
    this->client.storage->Invalidate();
    for (int i = 0; i < 2; ++i) this->client.storage->Put(types[i], written[i]);
    this->Start();
  }
  std::shared_ptr<Service> Offers() { return sdk::MorvikTevlaServices::Get<Service>(); }
  void Open() {
    Offers()->SetPaymentProvider(shop);
    Offers()->DiscardedPaidClaims()->OnPaidClaimDiscarded.Add("", [this](const OfferDiscardedPaidClaim& claim) {
      discarded.push_back(base::NameOf(claim.Reason) + " " + claim.ProductId + " " + claim.SlotId);
    });
  }
  // Starts the game again some time later.
  void ComeBack() {
    Open();
    this->SignIn("7");
  }
  std::string Claim(const std::string& id) {
    const auto result = this->time.Finish(Offers()->ClaimAsync(id));
    return result.IsSuccess() ? "given" : base::NameOf(result.GetError().GetCode());
  }
  bool IsPinned() {
    return this->client.storage->Flushed(StorageType::Of<Pins>()).find("ClaimId") != std::string::npos;
  }

  StandInLiveOps liveOps{this->client.standIn};
  StandInOffers offers{this->client.standIn};
  const std::shared_ptr<Shop> shop = std::make_shared<Shop>();
  std::vector<std::string> discarded;
};

constexpr auto gift = "welcome-1";
struct PaidSingleOffers : PaidOffers<SingleOffersModule, ISingleOffersService, SingleOfferClaimReportsCache,
                                     SingleOfferPaidClaimPinsCache> {
  PaidSingleOffers() {
    liveOps.Run("single_offer", "welcome");
    offers.edit = [this](const std::string&, api::SingleOfferServerConfig& config) {
      config.set_cost_type(cost);
      config.mutable_product_ids()->set_android("gems");
      config.clear_claim_limit();
      config.clear_cooldown_after_claim_seconds();
    };
  }
  api::SingleOfferCost cost = api::SINGLE_OFFER_COST_PAID;
};

TEST_F(PaidSingleOffers, AreGivenOnlyAfterASuccessfulPayment) {
  ComeBack();
  EXPECT_EQ(Claim(gift), "given");
  shop->next = {Declined, {}};
  EXPECT_EQ(Claim(gift), "Cancelled");
  shop->next = {Declined, "t2"};
  EXPECT_EQ(Claim(gift), "Cancelled");
  EXPECT_EQ(discarded, std::vector<std::string>{"DeclinedWithTransactionId gems "});
  time.Pass(1);
  EXPECT_EQ(offers.ClaimsOf("7", gift), 1);
  EXPECT_FALSE(IsPinned());
  client.storage->isFull = true;  // the player is not charged if the payment could be forgotten
  EXPECT_EQ(Claim(gift), "RequestFailed");
  EXPECT_EQ(shop->payments.size(), 3u);
}

TEST_F(PaidSingleOffers, AreDeliveredAtTheNextStartIfTheGameWasKilled) {
  ComeBack();
  shop->answer = Shop::Answer::NeverComes;
  const auto claiming = Offers()->ClaimAsync(gift);
  time.Pass(1);
  EXPECT_EQ(Claim(gift), "NotReady");  // one claim at a time
  time.Finish(Offers()->SyncAllAsync());
  time.Pass(1);
  EXPECT_EQ(shop->delivered, 0);  // the payment is still under way
  Kill();
  shop->isClosed = true;
  ComeBack();
  EXPECT_EQ(shop->delivered, 0);
  EXPECT_TRUE(IsPinned());
  shop->isClosed = false;
  for (int i = 0; i < 2; ++i) time.Finish(Offers()->SyncAllAsync());
  time.Pass(1);
  EXPECT_EQ(shop->delivered, 100);
  EXPECT_EQ(offers.ClaimsOf("7", gift), 1);
  EXPECT_FALSE(IsPinned());
}

TEST_F(PaidSingleOffers, AreDeliveredOnceIfTheGameIsKilledDuringTheDelivery) {
  struct Case {
    const char* killed;
    std::function<void()> onDeliver;
  };
  const Case cases[] = {
      {"before he has them", [] { throw std::runtime_error("killed"); }},
      {"before that is noted", [this] { client.storage->isFull = true; }},
  };
  for (const Case& one : cases) {
    shop->delivered = 0;
    ComeBack();
    shop->answer = Shop::Answer::IsLost;
    EXPECT_EQ(Claim(gift), "RequestFailed") << one.killed;
    shop->onDeliver = one.onDeliver;
    time.Finish(Offers()->SyncAllAsync());
    time.Pass(1);
    EXPECT_TRUE(IsPinned()) << one.killed;
    Kill();
    client.storage->isFull = false;
    shop->onDeliver = nullptr;
    ComeBack();
    EXPECT_EQ(shop->delivered, 100) << one.killed;
    EXPECT_FALSE(IsPinned()) << one.killed;
    EXPECT_TRUE(discarded.empty()) << one.killed;
    Kill();
  }
}

TEST_F(PaidSingleOffers, StayPinnedUntilTheFrameOfTheDeliveryIsStored) {
  ComeBack();
  bool isOwed = false;
  const auto claiming = Offers()->ClaimAsync(gift);
  claiming.WhenEnded([&] {
    isOwed = IsPinned();
    client.storage->isFull = true;
  });
  time.Pass(1);
  ASSERT_TRUE(claiming.HasSucceeded());
  EXPECT_TRUE(claiming.Result().IsSuccess());
  EXPECT_TRUE(isOwed);
  EXPECT_TRUE(IsPinned());
  Kill();
  client.storage->isFull = false;
  ComeBack();
  EXPECT_EQ(shop->delivered, 0);  // the player has the product already
  EXPECT_FALSE(IsPinned());
}

TEST_F(PaidSingleOffers, APaymentBeforeTheSignInBelongsToThePlayer) {
  ComeBack();
  for (const auto answer : {Shop::Answer::ComesLate, Shop::Answer::NeverComes}) {
    Kill();
    Open();
    time.Pass(1);
    ASSERT_EQ(Offers()->Offers().size(), 1u);
    shop->answer = answer;
    const auto claiming = Offers()->ClaimAsync(gift);
    SignIn("7");
    if (answer == Shop::Answer::ComesLate) {
      ASSERT_TRUE(claiming.HasEnded());
      EXPECT_TRUE(claiming.Result().IsSuccess());
    }
  }
  EXPECT_EQ(shop->delivered, 0);
  Kill();
  ComeBack();
  EXPECT_EQ(shop->delivered, 100);
  EXPECT_FALSE(IsPinned());
}

TEST_F(PaidSingleOffers, AreNotDeliveredToTheNextPlayer) {
  ComeBack();
  shop->answer = Shop::Answer::IsLost;
  EXPECT_EQ(Claim(gift), "RequestFailed");
  EXPECT_TRUE(IsPinned());
  SignIn("8");
  EXPECT_EQ(shop->delivered, 0);
  SignIn("7");
  EXPECT_EQ(shop->delivered, 100);
  EXPECT_TRUE(discarded.empty());

  shop->answer = Shop::Answer::ComesLate;
  shop->next = {Declined, "t2"};
  const auto claiming = Offers()->ClaimAsync(gift);
  SignIn("8");
  EXPECT_TRUE(claiming.HasEnded());
  EXPECT_TRUE(discarded.empty());  // the claim belongs to another player
  SignIn("7");
  EXPECT_EQ(discarded, std::vector<std::string>{"DeclinedWithTransactionId gems "});
  EXPECT_FALSE(IsPinned());
}

TEST_F(PaidSingleOffers, AreDeliveredEvenIfTheServerOmittedThemOnce) {
  ComeBack();
  shop->answer = Shop::Answer::IsLost;
  EXPECT_EQ(Claim(gift), "RequestFailed");
  // The device has no record of the offer either.
  client.storage->Put(StorageType::Of<SingleOfferClaimReportsCache>(), "");
  Kill();
  shop->findsLate = true;
  const auto edit = offers.edit;
  offers.edit = [](const std::string&, api::SingleOfferServerConfig& config) { config.clear_timer_mode(); };
  ComeBack();
  EXPECT_TRUE(Offers()->Offers().empty());
  time.Pass(10);
  EXPECT_TRUE(discarded.empty());
  EXPECT_TRUE(IsPinned());
  offers.edit = edit;
  time.Finish(Offers()->SyncAllAsync());
  time.Pass(10);
  EXPECT_EQ(shop->delivered, 100);
  EXPECT_FALSE(IsPinned());
}

TEST_F(PaidSingleOffers, MayCostAVideo) {
  struct Videos : IOffersRewardedVideoProvider {
    base::SharedTask<bool> ShowAsync(std::string) override { co_return isSeen; }
    bool isSeen = false;
  };
  cost = api::SINGLE_OFFER_COST_REWARDED_VIDEO;
  ComeBack();
  EXPECT_EQ(Claim(gift), "NotSupported");
  const auto videos = std::make_shared<Videos>();
  Offers()->SetRewardedVideoProvider(videos);
  EXPECT_EQ(Claim(gift), "Cancelled");
  videos->isSeen = true;
  EXPECT_EQ(Claim(gift), "given");
  client.storage->isFull = true;
  EXPECT_EQ(Claim(gift), "RequestFailed");
  client.storage->isFull = videos->isSeen = false;
  EXPECT_EQ(Claim(gift), "given");  // the player has watched the video before
  EXPECT_EQ(Claim(gift), "Cancelled");
  EXPECT_TRUE(shop->payments.empty());
}

TEST_F(PaidSingleOffers, AProviderRemovedDuringALoadIsNotCalled) {
  struct Videos : IOffersRewardedVideoProvider {
    base::SharedTask<bool> ShowAsync(std::string) override { co_return true; }
  };
  for (const auto price : {api::SINGLE_OFFER_COST_PAID, api::SINGLE_OFFER_COST_REWARDED_VIDEO}) {
    cost = price;
    client.storage->reading = MemoryStorage::Reading::IsBusy;
    Kill();
    ComeBack();
    Offers()->SetRewardedVideoProvider(std::make_shared<Videos>());
    client.storage->reading = MemoryStorage::Reading::Works;
    client.storage->readingMs = 1000;
    const auto claiming = Offers()->ClaimAsync(gift);
    Offers()->SetPaymentProvider(nullptr);
    Offers()->SetRewardedVideoProvider(nullptr);
    EXPECT_EQ(time.Finish(claiming).GetError().GetCode(), OffersError::NotSupported);
    client.storage->readingMs = 0;
    EXPECT_FALSE(IsPinned());
  }
}

TEST_F(PaidSingleOffers, FreeAndVideoOffersAreDeliveredAfterAKill) {
  struct Videos : IOffersRewardedVideoProvider {
    base::SharedTask<bool> ShowAsync(std::string) override { co_return true; }
  };
  int claims = 0;
  for (const auto price : {api::SINGLE_OFFER_COST_FREE, api::SINGLE_OFFER_COST_REWARDED_VIDEO}) {
    cost = price;
    shop->delivered = 0;
    ComeBack();
    Offers()->SetRewardedVideoProvider(std::make_shared<Videos>());
    std::string pins;  // the pins as a kill leaves them before the product was given
    const auto claiming = Offers()->ClaimAsync(gift);
    claiming.WhenEnded([&] { pins = client.storage->Flushed(StorageType::Of<SingleOfferPaidClaimPinsCache>()); });
    time.Pass(1);
    ASSERT_TRUE(claiming.HasSucceeded() && claiming.Result().IsSuccess());
    EXPECT_FALSE(IsPinned());
    Kill();
    client.storage->Put(StorageType::Of<SingleOfferPaidClaimPinsCache>(), pins);
    ComeBack();
    time.Pass(1);
    EXPECT_EQ(shop->delivered, 100);
    EXPECT_EQ(offers.ClaimsOf("7", gift), ++claims);
    EXPECT_FALSE(IsPinned());
    Kill();
  }
  EXPECT_TRUE(shop->payments.empty());
}

TEST_F(PaidSingleOffers, AFreeOfferWhoseClaimFailedIsNotDeliveredLater) {
  cost = api::SINGLE_OFFER_COST_FREE;
  ComeBack();
  client.storage->writingMs = 1000;
  const auto claiming = Offers()->ClaimAsync(gift);
  time.Pass(1.5);
  client.storage->isFull = true;  // while the claim is pinned but not kept yet
  time.Pass(1);
  client.storage->isFull = false;
  ASSERT_TRUE(time.Finish(claiming).IsFailure());
  client.storage->writingMs = 0;
  EXPECT_EQ(Claim(gift), "given");
  time.Finish(Offers()->SyncAllAsync());
  time.Pass(10);
  EXPECT_EQ(shop->delivered, 0);
  EXPECT_EQ(offers.ClaimsOf("7", gift), 1);
  EXPECT_FALSE(IsPinned());
}

constexpr auto stairs = "stairs-1";
struct PaidEndlessOffers
    : PaidOffers<EndlessOffersModule, IEndlessOffersService, EndlessOffersCache, EndlessOfferPaidClaimPinsCache> {
  PaidEndlessOffers() {
    liveOps.Run("endless_offer", "stairs");
    offers.editEndless = [this](const std::string&, api::EndlessOfferServerConfig& config) {
      for (api::EndlessOfferSlotServerConfig& slot : *config.mutable_slots()) {
        slot.set_cost_type(api::ENDLESS_OFFER_SLOT_COST_PAID);
        slot.mutable_product_ids()->set_android("gems");
        (*slot.mutable_rewards())["coins"] = 1;
      }
      if (!firstSlot.empty()) config.mutable_slots(0)->set_slot_id(firstSlot);
    };
  }
  std::string firstSlot;
};

TEST_F(PaidEndlessOffers, CannotBeClaimedUntilTheServerConfirmsThem) {
  ComeBack();
  EXPECT_EQ(Claim(stairs), "given");
  Kill();
  Open();
  time.Pass(1);
  ASSERT_EQ(Offers()->Offers().size(), 1u);
  EXPECT_FALSE(Offers()->IsSnapshotConfirmedByServer());
  EXPECT_EQ(Claim(stairs), "NotReady");
  SignIn("7");
  EXPECT_EQ(Offers()->Offers()[0]->Product().SlotId, "second");
  EXPECT_EQ(Claim(stairs), "given");
}

TEST_F(PaidEndlessOffers, PaidClaimsOfRemovedOffersAreRecordedForTheSupport) {
  struct Case {
    const char* reason;
    std::function<void()> change;
  };
  const Case cases[] = {
      {"SlotNoLongerAvailable gems first", [this] { firstSlot = "other"; }},
      {"PaymentOutcomeUnknown gems first", [this] { shop->payments.begin()->second = {}; }},
      {"InstanceGone gems first", [this] { liveOps.End("endless_offer"); }},
  };
  for (const Case& one : cases) {
    ComeBack();
    shop->answer = Shop::Answer::IsLost;
    EXPECT_EQ(Claim(stairs), "RequestFailed") << one.reason;
    one.change();
    Kill();
    ComeBack();
    EXPECT_EQ(discarded, std::vector<std::string>{one.reason});
    EXPECT_FALSE(IsPinned()) << one.reason;
    EXPECT_EQ(shop->delivered, 0) << one.reason;
    firstSlot.clear();
    discarded.clear();
    shop->payments.clear();
    Kill();
  }
}

TEST_F(PaidEndlessOffers, AreDeliveredEvenIfAnotherOfferIsNeverUnderstood) {
  constexpr auto video = "video-1";
  client.standIn->On<api::FeatureInstanceListReq, api::FeatureInstanceListResp>(
      "nakama.api.FeatureInstanceService/FeatureInstanceList", [](const auto&, auto&) {
        api::FeatureInstanceListResp answer;
        for (const char* id : {video, stairs}) {
          api::FeatureInstance& instance = *answer.add_instances();
          instance.set_feature_id("endless_offer");
          instance.set_instance_id(id);
          instance.set_state(api::FeatureInstance::RUNNING);
        }
        return answer;
      });
  offers.editEndless = [edit = offers.editEndless](const std::string& id, api::EndlessOfferServerConfig& config) {
    edit(id, config);
    if (id == video) config.mutable_slots(0)->set_cost_type(api::ENDLESS_OFFER_SLOT_COST_RV);
  };
  ComeBack();
  shop->answer = Shop::Answer::IsLost;
  EXPECT_EQ(Claim(stairs), "RequestFailed");
  Kill();
  ComeBack();
  EXPECT_EQ(shop->delivered, 1);
  EXPECT_FALSE(IsPinned());
  EXPECT_TRUE(discarded.empty());
}

TEST_F(PaidEndlessOffers, AreGivenOncePerPaymentDespiteRandomFaults) {
  std::mt19937 dice(7);
  auto& isFull = client.storage->isFull;
  int given = 0;
  ComeBack();
  for (int step = 0; step < 600; ++step) {
    const unsigned kind = dice() % 10;
    shop->answer = kind < 3 ? Shop::Answer::Comes : kind == 3 ? Shop::Answer::NeverComes : Shop::Answer::IsLost;
    shop->findsLate = dice() % 2;
    if (kind < 5) {
      const auto claiming = Offers()->ClaimAsync(stairs);
      time.Pass(dice() % 2);
      if (!claiming.HasEnded()) {
        Kill();
        ComeBack();
      }
      given += claiming.HasSucceeded() && claiming.Result().IsSuccess();
    }
    if (kind == 5) time.Pass(dice() % 5);
    if (kind == 6) (void)time.Finish(Offers()->SyncAllAsync());
    if (kind == 7) isFull = !isFull;
    if (kind == 8) shop->isClosed = !shop->isClosed;
    if (kind == 9 && dice() % 3 == 0) {
      Kill();
      ComeBack();
    }
  }
  isFull = shop->isClosed = shop->findsLate = false;
  for (int i = 0; i < 2; ++i) (void)time.Finish(Offers()->SyncAllAsync());
  time.Pass(100);
  EXPECT_EQ(given + shop->delivered, std::ssize(shop->payments));
  EXPECT_GT(given, 20);
  EXPECT_GT(shop->delivered, 20);
  EXPECT_TRUE(discarded.empty());
  EXPECT_FALSE(IsPinned());
}

TEST_F(PaidEndlessOffers, FreeOffersClaimedAgainAfterAKillAreGivenOnce) {
  offers.editEndless = [](const std::string&, api::EndlessOfferServerConfig& config) {
    for (api::EndlessOfferSlotServerConfig& slot : *config.mutable_slots()) (*slot.mutable_rewards())["coins"] = 1;
  };
  ComeBack();
  int given = 0;
  // Seconds; after a sign-in the game delivers the product automatically.
  for (const double signedInFor : {0.0, 0.3, 1.0}) {
    client.storage->writingMs = 1000;
    const auto claiming = Offers()->ClaimAsync(stairs);
    time.Pass(1.5);  // the claim is pinned but not kept yet
    EXPECT_FALSE(claiming.HasEnded());
    Kill();
    Open();
    time.Pass(1);
    if (signedInFor > 0) SignIn("7", signedInFor);
    given += Claim(stairs) == "given";
    client.storage->writingMs = 0;
    SignIn("7");
    time.Pass(10);
    const auto offer = Offers()->Offers().at(0);
    const int claimed = 2 * offer->CurrentCycle() + offer->Config().FindIndex(offer->Product().SlotId);
    EXPECT_EQ(given + shop->delivered, claimed) << signedInFor;
    EXPECT_FALSE(IsPinned());
  }
}

// With the real storage, which deletes a player's data at a sign-out.
struct PaidOffersOfSeveral : PaidSingleOffers {
  using Services = sdk::MorvikTevlaServices;
  PaidOffersOfSeveral() {
    const std::string folder = testing::TempDir() + "paidoffers";
    std::filesystem::remove_all(folder);
    engine::Files::SetPlayerFolder(folder);
    client.player->OnLogout().RemoveAll();  // belongs to the other storage
    Services::Remove<IStorageService>();
    Services::Add<sdk::IIdentityService>(std::make_shared<TestIdentity>());
    Services::Add<sdk::OstraLifecycleService>(std::make_shared<sdk::OstraLifecycleService>());
    Services::Add<sdk::CompressedFileSystem>(
        std::make_shared<sdk::CompressedFileSystem>(std::make_shared<TestKeychain>(), folder, folder + "/copies"));
    const auto row = [](const char* key, StorageType type) {
      return StorageObjectDefinition{.Key = key, .Type = type, .Encryption = true, .LocalOnly = true};
    };
    Services::Add<IStorageTypeRegistry>(std::make_shared<StorageTypeRegistry>(std::vector{
        row("reports", StorageType::Of<SingleOfferClaimReportsCache>()),
        row("pins", StorageType::Of<SingleOfferPaidClaimPinsCache>()),
        row("discarded", StorageType::Of<SingleOffersDiscardedPaidClaimsCache>()),
    }));
    StorageModule::Initialize();
  }
  void TearDown() override {
    PaidSingleOffers::TearDown();
    time.WaitFor(StorageModule::Shutdown());
    engine::Preferences::DeleteAll();  // other tests use the same accounts
    engine::Preferences::Save();
  }
  void Kill() {
    Stop();
    time.WaitFor(StorageModule::Shutdown());
    client.player->Forget();
    StorageModule::Initialize();
    Start();
    Open();
  }
  void SignOut() {
    time.Finish(client.player->SignOut());
    time.Pass(1);
  }
};

TEST_F(PaidOffersOfSeveral, AreDeliveredToThePayingPlayerDespiteASignOut) {
  struct Case {
    const char* text;
    Shop::Answer answer;
    bool isKilled;
  };
  const Case cases[] = {{"the shop takes its time", Shop::Answer::ComesLate, false},
                        {"the shop's answer is lost", Shop::Answer::IsLost, false},
                        {"the game is killed while it asks", Shop::Answer::NeverComes, true}};
  ComeBack();
  int paid = 0;
  for (const Case& one : cases) {
    SCOPED_TRACE(one.text);
    shop->answer = one.answer;
    const auto claiming = Offers()->ClaimAsync(gift);
    time.Pass(1);
    shop->isClosed = true;  // the store cannot tell the outcome yet
    if (one.isKilled) {
      Kill();
      SignIn("7");
    }
    SignOut();
    SignIn("8");
    shop->isClosed = false;
    time.Finish(Offers()->SyncAllAsync());
    time.Pass(10);
    EXPECT_EQ(shop->delivered, paid);
    SignOut();
    for (int i = 0; i < 2; ++i) SignIn("7");
    EXPECT_EQ(shop->delivered, paid += 100);
    Kill();
    SignIn("7");
    EXPECT_EQ(shop->delivered, paid);
    EXPECT_EQ(offers.ClaimsOf("8", gift), 0);
  }
  EXPECT_EQ(offers.ClaimsOf("7", gift), 3);
  EXPECT_TRUE(discarded.empty());
}

TEST_F(PaidOffersOfSeveral, AreFoundInTheFolderOfAnEarlierRelease) {
  namespace fs = std::filesystem;
  shop->answer = Shop::Answer::IsLost;
  ComeBack();
  EXPECT_EQ(Claim(gift), "RequestFailed");  // paid, but the outcome is not known yet
  const std::string folder = engine::Files::PlayerFolder();
  Stop();
  time.WaitFor(StorageModule::Shutdown());
  client.player->Forget();
  int moved = 0;
  for (const auto& entry : fs::directory_iterator(folder + "/DeviceStorage")) {
    fs::rename(entry.path(), folder + "/CloudStorage/" + entry.path().filename().string());
    ++moved;
  }
  fs::remove_all(folder + "/copies");
  EXPECT_GT(moved, 0);
  StorageModule::Initialize();
  Start();
  Open();
  SignIn("7");
  time.Pass(10);
  EXPECT_EQ(shop->delivered, 100);
}

TEST_F(PaidOffersOfSeveral, FollowAMergeAndEndWithADeletedAccount) {
  shop->answer = Shop::Answer::IsLost;
  ComeBack();
  EXPECT_EQ(Claim(gift), "RequestFailed");
  FormerAccounts::SetMerged("7", "8");
  SignIn("8");
  EXPECT_EQ(shop->delivered, 100);
  EXPECT_EQ(Claim(gift), "RequestFailed");
  FormerAccounts::SetDeleted("8");
  SignOut();
  SignIn("8");
  EXPECT_EQ(shop->delivered, 100);
}

TEST_F(PaidOffersOfSeveral, AreGivenOnceToThePayingPlayerDespiteRandomFaults) {
  std::mt19937 dice(11);
  std::map<std::string, int> paid, given;  // by user id
  shop->onDeliver = [&] { ++given[client.player->UserId()]; };
  std::string user = "7";
  ComeBack();
  for (int step = 0; step < 100; ++step) {
    const unsigned kind = dice() % 10;
    shop->answer = std::array{Shop::Answer::Comes, Shop::Answer::ComesLate, Shop::Answer::IsLost}[dice() % 3];
    shop->findsLate = dice() % 2;
    if (kind < 4) {
      const std::size_t before = shop->payments.size();
      const auto claiming = Offers()->ClaimAsync(gift);
      claiming.WhenEnded(
          [&given, claiming, user] { given[user] += claiming.HasSucceeded() && claiming.Result().IsSuccess(); });
      time.Pass(std::array{0.0, 1.0, 12.0}[dice() % 3]);
      paid[user] += static_cast<int>(shop->payments.size() - before);
    }
    if (kind == 4) time.Pass(dice() % 20);
    if (kind == 5) (void)time.Finish(Offers()->SyncAllAsync());
    if (kind == 6) shop->isClosed = !shop->isClosed;
    if (kind == 7) SignOut();
    if (kind == 8) Kill();
    if (kind == 9 && dice() % 2) user = user == "7" ? "8" : "7";
    if (kind >= 7) SignIn(user, dice() % 3);
  }
  shop->isClosed = shop->findsLate = false;
  time.Pass(100);
  for (const char* one : {"7", "8", "7", "8"}) SignIn(one);
  EXPECT_EQ(given, paid);
  EXPECT_GT(std::min(paid["7"], paid["8"]), 5);
  EXPECT_TRUE(discarded.empty());
}
}  // namespace
