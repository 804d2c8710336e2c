// What was bought for real money.
#include "game/master/panels/MasterStore.h"
#include "tests/engine/platform/FailingDisk.h"
#include "tests/game/kits/KitTest.h"

namespace game {
namespace {

class PhoneStore : public MasterStore {
 public:
  std::vector<std::string> unconfirmed;
  std::string PriceOf(const std::string&) override { return ""; }

 private:
  void Order(const std::string& productId, std::function<void(bool)> onComplete) override {
    unconfirmed.push_back(productId);
    onComplete(true);
  }
  void Confirm(const std::string& productId) override { std::erase(unconfirmed, productId); }
};

class StoreTest : public KitTest {
 protected:
  ~StoreTest() override { FailingDisk::Work(); }
};

TEST_F(StoreTest, APurchaseIsConfirmedWhenItIsOnTheDisk) {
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
  Run(10);
  EXPECT_TRUE(store.unconfirmed.empty());
}

}  // namespace
}  // namespace game
