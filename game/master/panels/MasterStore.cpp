#include "game/master/panels/MasterStore.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/platform/ForegroundSeconds.h"
#include "engine/platform/Preferences.h"
#include "engine/tween/Tween.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/master/bus/GSEvents.h"
#include "game/master/panels/ShopPacks.h"

namespace game {
static constexpr const char* paidKey = PlayerPrefsKeys::MASTER_PAID_PURCHASES;
static constexpr const char* ordersKey = PlayerPrefsKeys::MASTER_PAID_ORDERS;

namespace {
class SimulatedStore : public MasterStore {
 public:
  std::string PriceOf(const std::string& productId) override {
    const ShopIAPItemData* pack = ShopPacks::Instance().Find(productId);
    return pack ? pack->price : "";
  }

 private:
  void Order(const std::string&, std::function<void(bool)> onComplete) override {
    CallAfter(this, RealSeconds(0.8), [onComplete] { onComplete(true); });
  }
};
MasterStore* used = nullptr;
}  // namespace

MasterStore& MasterStore::Instance() {
  static MasterStore& simulated = *new SimulatedStore;
  return used ? *used : simulated;
}
void MasterStore::Use(MasterStore& store) { used = &store; }

static std::vector<std::string> Kept(const char* key) {
  const std::string text = engine::Preferences::GetText(key);
  return text.empty() ? std::vector<std::string>() : GSEvents::Fields(text);
}
static void Keep(const char* key, const std::vector<std::string>& ids) {
  std::string text;
  for (const std::string& id : ids) text += (text.empty() ? "" : "|") + id;
  engine::Preferences::Set(key, text);
}

// Returns false if the order was delivered before.
static bool IsNewOrder(const std::string& orderId) {
  constexpr std::size_t most = 50;  // the store repeats only its latest orders
  if (orderId.empty()) return true;
  std::vector<std::string> orders = Kept(ordersKey);
  if (std::ranges::find(orders, orderId) != orders.end()) return false;
  orders.push_back(orderId);
  if (orders.size() > most) orders.erase(orders.begin());
  Keep(ordersKey, orders);
  return true;
}

void MasterStore::PriceCame(const std::string& productId) {
  GSEvents::Tower().TriggerEvent("SYSTEM", "SHOP", "PRICE|" + productId);
}

std::vector<std::string> MasterStore::Paid() { return Kept(paidKey); }

void MasterStore::Buy(const std::string& productId, std::function<void(bool)> onComplete) {
  Order(productId, [this, productId, onComplete](bool isPaid) {
    if (isPaid) KeepPaid(productId);
    onComplete(isPaid);
  });
}

void MasterStore::Deliver(const std::string& productId) {
  KeepPaid(productId);
  GSEvents::Tower().TriggerEvent("SYSTEM", "SHOP", "DELIVER");
}

void MasterStore::KeepPaid(const std::string& productId) {
  const bool isNew = IsNewOrder(OrderIdOf(productId));
  base::LogInfo("Shop: '{}' {}", productId, isNew ? "is paid" : "was handed out before, the store delivers it again");
  if (isNew) {
    std::vector<std::string> paid = Paid();
    paid.push_back(productId);
    Keep(paidKey, paid);
  }
  ConfirmWhenStored(productId);
}

void MasterStore::ConfirmWhenStored(const std::string& productId) {
  constexpr double untilNextTry = 5;
  if (engine::Preferences::Save()) return Confirm(productId);
  CallAfter(this, ForegroundSeconds(untilNextTry), [this, productId] { ConfirmWhenStored(productId); });
}

void MasterStore::HandedOut(const std::string& productId) {
  std::vector<std::string> paid = Paid();
  const auto found = std::ranges::find(paid, productId);
  if (found == paid.end()) return;
  paid.erase(found);
  Keep(paidKey, paid);
}

}  // namespace game
