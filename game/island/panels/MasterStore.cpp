#include "game/island/panels/MasterStore.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "base/FromAnyThread.h"
#include "base/Log.h"
#include "engine/platform/ForegroundSeconds.h"
#include "engine/platform/Preferences.h"
#include "engine/tween/Tween.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/island/panels/ShopAmounts.h"
#include "game/island/panels/SimulatedStore.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/save/players/DevicePlayers.h"

namespace game {
static constexpr const char* paidKey = "MasterPaidPurchases";
static constexpr const char* ordersKey = PlayerPrefsKeys::MASTER_PAID_ORDERS;
// The latest order of each product that is not paid yet.
static constexpr const char* orderedKey = "MasterOrderedPacks";

static MasterStore* used = nullptr;

MasterStore& MasterStore::Instance() {
  static MasterStore& simulated = *new SimulatedStore;
  return used ? *used : simulated;
}
void MasterStore::Use(MasterStore& store) { used = &store; }

static std::vector<std::string> Kept(const std::string& key) {
  const std::string text = engine::Preferences::GetText(key);
  return text.empty() ? std::vector<std::string>() : GSEvents::Fields(text);
}
static void Keep(const std::string& key, const std::vector<std::string>& ids) {
  std::string text;
  for (const std::string& id : ids) text += (text.empty() ? "" : "|") + id;
  engine::Preferences::Set(key, text);
}

// Packs are stored as "hammerpack6:4500". Earlier releases have stored only the product id.
static std::vector<MasterStore::Pack> KeptPacks(const std::string& key) {
  std::vector<MasterStore::Pack> packs;
  for (const std::string& text : Kept(key)) {
    const std::size_t colon = text.rfind(':');
    const int amount = colon == std::string::npos ? 0 : std::atoi(text.c_str() + colon + 1);
    packs.push_back({text.substr(0, colon), std::max(amount, 0)});
  }
  return packs;
}
static void Keep(const std::string& key, const std::vector<MasterStore::Pack>& packs) {
  std::vector<std::string> texts;
  for (const MasterStore::Pack& pack : packs) {
    texts.push_back(pack.amount > 0 ? Format("{}:{}", pack.productId, pack.amount) : pack.productId);
  }
  Keep(key, texts);
}
// Removes the oldest pack of this product. Returns it, or a pack without an amount if there is none.
static MasterStore::Pack Take(const std::string& key, const std::string& productId) {
  std::vector<MasterStore::Pack> packs = KeptPacks(key);
  const auto found = std::ranges::find(packs, productId, &MasterStore::Pack::productId);
  if (found == packs.end()) return {productId};
  const MasterStore::Pack taken = *found;
  packs.erase(found);
  Keep(key, packs);
  return taken;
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

// A payment may come while another player has the device: the one who has ordered the pack gets it after coming back.
// Returns the beginning of that player's keys, which is empty for the current player.
static std::string PlaceOfBuyer(const std::string& productId) {
  const auto hasOrdered = [&productId](const std::string& place) {
    return std::ranges::count(KeptPacks(place + orderedKey), productId, &MasterStore::Pack::productId) > 0;
  };
  return hasOrdered("") ? "" : DevicePlayers::PlaceOfWaiting(hasOrdered);
}

void MasterStore::PriceCame(const std::string& productId) {
  const auto tell = [](const std::string& id) { GSEvents::Tower().TriggerEvent("SYSTEM", "SHOP", "PRICE|" + id); };
  base::FromAnyThread(tell)(productId);
}

std::vector<MasterStore::Pack> MasterStore::Paid() { return KeptPacks(paidKey); }

void MasterStore::Buy(const std::string& productId, std::function<void(bool)> onComplete) {
  Take(orderedKey, productId);
  std::vector<Pack> ordered = KeptPacks(orderedKey);
  ordered.push_back({productId, ShopAmount(productId)});
  Keep(orderedKey, ordered);
  const auto caller = std::make_shared<std::function<void(bool)>>(std::move(onComplete));
  const auto wasPaid = std::make_shared<bool>(false);
  const auto answer = [this, productId, caller, wasPaid](bool isPaid, const std::string& orderId) {
    const bool isRepeated = isPaid && std::exchange(*wasPaid, true);
    if (isRepeated && orderId.empty()) return;  // an id would tell whether this is another order
    const auto tell = std::exchange(*caller, nullptr);
    if (isPaid) KeepPaid(productId, orderId);
    if (tell) return tell(isPaid);
    if (isPaid) HandOut();
  };
  try {
    Order(productId, [this, productId, answer](bool isPaid) {
      base::FromAnyThread(answer)(isPaid, isPaid ? OrderIdOf(productId) : "");
    });
  } catch (...) {
    base::LogException("Shop: the store cannot take the order");
    answer(false, "");
  }
}

void MasterStore::HandOut() { GSEvents::Tower().TriggerEvent("SYSTEM", "SHOP", "DELIVER"); }

void MasterStore::Deliver(const std::string& productId) {
  const auto deliver = [this](const std::string& paidId, const std::string& orderId) {
    KeepPaid(paidId, orderId);
    HandOut();
  };
  base::FromAnyThread(deliver)(productId, OrderIdOf(productId));
}

void MasterStore::KeepPaid(const std::string& productId, const std::string& orderId) {
  if (!IsNewOrder(orderId)) {
    base::LogInfo("Shop: '{}' was handed out before, the store delivers it again", productId);
  } else {
    const std::string place = PlaceOfBuyer(productId);
    const std::string buyer = place.substr(0, place.find('/'));
    base::LogInfo("Shop: '{}' is paid{}", productId, buyer.empty() ? "" : ", and waits for " + buyer);
    std::vector<Pack> paid = KeptPacks(place + paidKey);
    paid.push_back(Take(place + orderedKey, productId));
    Keep(place + paidKey, paid);
  }
  ConfirmWhenStored(productId);
}

void MasterStore::ConfirmWhenStored(const std::string& productId) {
  constexpr double untilNextTry = 5;
  if (engine::Preferences::Save()) return Confirm(productId);
  CallAfter(this, ForegroundSeconds(untilNextTry), [this, productId] { ConfirmWhenStored(productId); });
}

void MasterStore::HandedOut(const std::string& productId) { Take(paidKey, productId); }

}  // namespace game
