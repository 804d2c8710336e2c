// Purchases for real money.
#include <thread>

#include "engine/platform/Clock.h"
#include "game/common/config/Config.h"
#include "game/common/config/MasterConfigs.h"
#include "game/island/panels/MasterStore.h"
#include "game/save/erasing/PendingLocalReset.h"
#include "game/save/players/DevicePlayers.h"
#include "tests/engine/platform/FailingDisk.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

class PhoneStore : public MasterStore {
 public:
  std::vector<std::string> unconfirmed;
  bool isCutOff = false;  // receives no confirmations
  bool isSilent = false;  // does not answer orders
  std::string orderId;
  using MasterStore::Deliver;
  void Start() {
    for (const std::string& productId : std::vector(unconfirmed)) Deliver(productId);
  }
  std::string PriceOf(const std::string&) override { return ""; }

 private:
  void Order(const std::string& productId, std::function<void(bool)> onComplete) override {
    unconfirmed.push_back(productId);
    if (!isSilent) onComplete(true);
  }
  void Confirm(const std::string& productId) override {
    if (!isCutOff) std::erase(unconfirmed, productId);
  }
  std::string OrderIdOf(const std::string&) override { return orderId; }
};

class StoreTest : public KitTest {
 protected:
  ~StoreTest() override { FailingDisk::Work(); }
};

TEST_F(StoreTest, APurchaseIsConfirmedOnlyAfterItIsStored) {
  PhoneStore store;
  store.Buy("hammerpack1", [](bool isPaid) { EXPECT_TRUE(isPaid); });
  EXPECT_TRUE(store.unconfirmed.empty());
  const LogCapture quiet;
  FailingDisk::writes = 100;
  store.Buy("hammerpack2", [](bool isPaid) { EXPECT_TRUE(isPaid); });
  Run(20);
  EXPECT_EQ(store.unconfirmed.size(), 1u);
  EXPECT_EQ(MasterStore::Paid().size(), 2u);
  FailingDisk::Work();
  Clock::StandStill(10);  // no touches
  Run(0.1);
  EXPECT_TRUE(store.unconfirmed.empty());
}

TEST_F(StoreTest, APurchaseWithALostConfirmationIsDeliveredOnce) {
  PhoneStore store;
  store.isCutOff = true;
  store.orderId = "order-1";
  store.Buy("hammerpack1", [](bool) {});
  MasterStore::HandedOut("hammerpack1");
  store.isCutOff = false;
  store.Start();
  EXPECT_TRUE(MasterStore::Paid().empty());
  EXPECT_TRUE(store.unconfirmed.empty());
  store.orderId = "order-2";
  store.Buy("hammerpack1", [](bool) {});
  EXPECT_EQ(MasterStore::Paid().size(), 1u);
}

TEST_F(StoreTest, AnOrderIsPaidOnceHoweverTheStoreAnswers) {
  struct OddStore : PhoneStore {
    std::vector<bool> answers;
    bool usesThread = false;
    void Order(const std::string&, std::function<void(bool)> onComplete) override {
      for (const bool isPaid : answers) usesThread ? std::thread(onComplete, isPaid).join() : onComplete(isPaid);
      if (answers.empty()) throw std::runtime_error("no connection to the store");
    }
  } store;
  const struct {
    std::vector<bool> answers;
    const char* told;
    std::size_t paid;
  } cases[] = {{{true, true}, "yes ", 1}, {{true, false}, "yes ", 1}, {{false, true, true}, "no ", 1}, {{}, "no ", 0}};
  const LogCapture quiet;
  for (const bool usesThread : {false, true}) {
    for (const auto& [answers, told, paid] : cases) {
      store.answers = answers;
      store.usesThread = usesThread;
      std::string calls;
      store.Buy("hammerpack1", [&](bool isPaid) {
        calls += MainThread::IsCurrent() ? isPaid ? "yes " : "no " : "on the wrong thread ";
      });
      Run(0.1);
      EXPECT_EQ(calls, told);
      EXPECT_EQ(MasterStore::Paid().size(), paid);
      MasterStore::HandedOut("hammerpack1");
    }
  }
}

TEST_F(StoreTest, ThePlayerGetsTheAmountThatWasOrdered) {
  PhoneStore store;
  {
    const ConfigOverride<VortelMasterConfig> generous{{.energyPacks = {50, 140}}};
    store.Buy("hammerpack1", [](bool) {});
    store.isSilent = true;
    store.Buy("hammerpack2", [](bool) {});  // the program is killed while the player pays
  }
  store.Start();
  ASSERT_EQ(MasterStore::Paid().size(), 2u);
  EXPECT_EQ(MasterStore::Paid()[0].amount, 50);
  EXPECT_EQ(MasterStore::Paid()[1].amount, 140);
  MasterStore::HandedOut("hammerpack1");
  ASSERT_EQ(MasterStore::Paid().size(), 1u);
  EXPECT_EQ(MasterStore::Paid()[0].productId, "hammerpack2");
}

// The store has an id only for the purchase that it is reporting.
TEST_F(StoreTest, PaymentsFromAnotherThreadKeepTheirIds) {
  PhoneStore store;
  std::thread([&] {
    for (const char* id : {"order-1", "order-2", "order-2"}) {
      store.orderId = id;
      store.Deliver("hammerpack1");
    }
  }).join();
  EXPECT_TRUE(MasterStore::Paid().empty());
  Run(0.1);
  EXPECT_EQ(MasterStore::Paid().size(), 2u);
}

// A payment may have to be approved by a parent, who lends the phone meanwhile.
TEST_F(StoreTest, ALatePaymentWaitsForWhoHasOrdered) {
  const auto play = [](const DevicePlayer& next) {
    DevicePlayers::RequestChange(next);
    PendingLocalReset::ApplyIfPending();
  };
  for (const bool isGuest : {false, true}) {
    SCOPED_TRACE(isGuest);
    Preferences::DeleteAll();
    Preferences::Set(PlayerPrefsKeys::MASTER_POPUP_SHOWED, 1);  // the shop belongs to the second mode
    PhoneStore store;
    store.isSilent = true;
    store.orderId = "order-1";
    DevicePlayers::SetCurrent(isGuest ? DevicePlayer{.signIn = DevicePlayer::SignIn::Guest}
                                      : DevicePlayer{.login = "hans", .account = "hans"});
    store.Buy("hammerpack1", [](bool) {});
    play({.number = 2, .login = "mia"});
    store.isCutOff = true;
    store.Start();
    EXPECT_TRUE(MasterStore::Paid().empty());
    store.Start();  // the store has not heard that the order is stored
    EXPECT_TRUE(MasterStore::Paid().empty());
    play(isGuest ? *DevicePlayers::WaitingGuest() : *DevicePlayers::FindWaiting("hans", "hans"));
    EXPECT_EQ(MasterStore::Paid().size(), 1u);
  }
}

}  // namespace
}  // namespace game
