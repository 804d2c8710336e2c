#include "game/island/panels/PanelShopController.h"

#include <algorithm>
#include <cmath>

#include "base/Log.h"
#include "base/Text.h"
#include "engine/platform/ForegroundSeconds.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Rect.h"
#include "game/island/panels/MasterStore.h"
#include "game/parts/analytics/Analytics.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/texts/Formatter.h"

namespace game {

void ShopItem::SetData(const std::string& id, int amount, const std::string& price) {
  id_ = id;
  textAmount->SetText(Formatter::FormatNumber(amount));
  textPrice->SetText(price);
  card->SetEnabled(!price.empty());
  buyButton->Object().SetActive(!price.empty());
}
void ShopItem::SetSize(int place) {
  for (std::size_t i = 0; i < pieces.size(); ++i) pieces[i]->Object().SetActive(static_cast<int>(i) <= place);
}

// ---- panel ----

void PanelShopController::OnEnabled() {
  PlayerInfo::Instance().OnTimeChange.Add(this, &PanelShopController::OnTimeChange);
  PlayerInfo::Instance().OnTowerInfoChanged.Add(this, &PanelShopController::DrawScreen);
}
void PanelShopController::OnDisabled() {
  PlayerInfo::Instance().OnTimeChange.Remove(this, &PanelShopController::OnTimeChange);
  PlayerInfo::Instance().OnTowerInfoChanged.Remove(this, &PanelShopController::DrawScreen);
}

void PanelShopController::DrawScreen() {
  for (const auto& [id, item] : energyItems_) {
    if (item) item->Object().Destroy();
  }
  energyItems_.clear();
  Send("SYSTEM", "SHOP", "RV_TIME");
  DrawPacks(ShopPacks::Instance()._energyIAPDatas, shopItemPrefab, shopItemContainer);
  DrawPacks(ShopPacks::Instance()._cashIAPDatas, shopCashItemPrefab, shopCashItemContainer);
  Send("SYSTEM", "SHOP", "AMOUNT|rv");
  OnTimeChange();
}

void PanelShopController::DrawPacks(const std::vector<ShopIAPItemData>& packs, const Template& made,
                                    const Ref<Transform>& container) {
  for (std::size_t i = 0; i < packs.size(); ++i) {
    const Ref<ShopItem> item = made.Copy(container).Get<ShopItem>();
    const Ref<Rect> area = item->Get<Rect>();  // three in each row
    const Vec2 size = area->GetLayout().size;
    area->SetPosition({(size.x + 20) * static_cast<float>(i % 3), -(size.y + 20) * static_cast<float>(i / 3)});
    item->OnClick.Add(this, &PanelShopController::OnShopItem);
    item->SetSize(static_cast<int>(i));
    energyItems_[packs[i].id] = item;
    DrawPack(packs[i]);
    Send("SYSTEM", "SHOP", "PRICE|" + packs[i].id);
    Send("SYSTEM", "SHOP", "AMOUNT|" + packs[i].id);
  }
}

// Unblocks the screen if the store does not answer. A paid pack is delivered whenever the answer comes.
void PanelShopController::OnShopItem(const std::string& id) {
  Send("SYSTEM", "BUTTON_MUTED", "shop|" + id);
  Send("UI", "LOADING_COVER", "SHOW");
  waiting_.Stop();
  waiting_ = CallAfter(this, ForegroundSeconds(MasterStore::patience), [] { Send("UI", "LOADING_COVER", "HIDE"); });
  Send("SYSTEM", "SHOP", "PURCHASE|" + id);
}

void PanelShopController::DrawPack(const ShopIAPItemData& pack) {
  const auto item = energyItems_.find(pack.id);
  if (item != energyItems_.end() && item->second) item->second->SetData(pack.id, pack.amount, pack.price);
}

void PanelShopController::SetData(const std::vector<std::string>& arguments) {
  const std::string& what = arguments.at(0);
  const std::string first = arguments.size() > 1 ? arguments[1] : "";
  ShopPacks& packs = ShopPacks::Instance();
  ShopIAPItemData* const pack = packs.Find(first);
  if (what == "MOVE") {
    SlideTo(GSEvents::WholeNumber(first), std::strtof(arguments.at(2).c_str(), nullptr));
  } else if (what == "PRICE" && pack) {
    pack->price = arguments.at(2);
    DrawPack(*pack);
  } else if (what == "AMOUNT" && pack) {
    pack->amount = GSEvents::WholeNumber(arguments.at(2));
    DrawPack(*pack);
  } else if (what == "AMOUNT") {
    packs._rewardBannerEnergy = GSEvents::WholeNumber(arguments.at(2));
    textRewardBannerEnergy->SetText(Format(rewardBannerFormat, packs._rewardBannerEnergy));
  } else if (what == "TIME") {
    packs._rewardBannerTime = GSEvents::WholeNumber(first);
  } else if (what == "PURCHASE") {
    OnPurchase(first, arguments.at(2) == "true", arguments.size() > 3 ? GSEvents::WholeNumber(arguments[3]) : 0);
  } else if (what == "RV_SHOP") {
    if (first == "true") GiveBannerReward();
  }
}

// ---- packs ----

void PanelShopController::OnPurchase(const std::string& id, bool isPaid, int amount) {
  LogInfo("PURCHASE{}:{}", id, isPaid ? "true" : "false");
  waiting_.Stop();
  Send("UI", "LOADING_COVER", "HIDE");
  if (isPaid) GetRewards(id, amount);
  DrawScreen();
}

// An update may have removed a paid pack from the shop: its id still says what it contains.
static bool IsEnergyPack(const std::string& id) {
  const auto& energyPacks = ShopPacks::Instance()._energyIAPDatas;
  if (!ShopPacks::Instance().Find(id)) return id.find("cash") == std::string::npos;
  return std::ranges::find(energyPacks, id, &ShopIAPItemData::id) != energyPacks.end();
}

void PanelShopController::GetRewards(const std::string& id, int paidAmount) {
  const ShopIAPItemData* pack = ShopPacks::Instance().Find(id);
  const int amount = paidAmount == 0 && pack ? pack->amount : paidAmount;
  if (amount == 0) return LogWarning("Shop: '{}' is paid, but no reward is defined for it", id);
  const bool isEnergy = IsEnergyPack(id);
  const std::string what = Format("{}|{}", isEnergy ? "ENERGY" : "CASH", amount);
  Send("SYSTEM", "ADD", what);
  PlayerInfo::Instance().SaveData(true);  // during the first lessons, each program start loads the snapshot
  MasterStore::HandedOut(id);
  LogInfo("Shop: '{}' has brought {} {}", id, amount, isEnergy ? "energy" : "cash");
  const auto item = energyItems_.find(id);
  const Vec2 from = item != energyItems_.end() && item->second ? item->second->Get<Rect>()->Center() : Vec2();
  Send("UI", "COLLECT_ITEM", Format("{}|{};{};0|true|true|true", what, from.x, from.y));
  isEnergy ? Analytics::EnergyTransactionEvent(amount, TransactionPlacementID::IAP_ENERGY)
           : Analytics::CurrencyTransactionEvent(amount, TransactionPlacementID::IAP_CASH);
}

// ---- energy for a video ----

static double SecondsToVideo() {
  const double elapsed = std::floor(Date::UtcNow().SecondsSince(PlayerInfo::Instance().lastShopRVUpdate));
  const double wait = ShopPacks::Instance()._rewardBannerTime;
  return std::max(std::min(wait - elapsed, wait), 0.0);  // limited, since the device's date may be wrong
}
std::string PanelShopController::GetRemainingTime() { return Formatter::FormatTime(SecondsToVideo()); }

void PanelShopController::OnTimeChange() {
  const bool isReady = SecondsToVideo() == 0;
  buttonRewardBanner->SetActive(isReady);
  textRewardBannerTime->Object().SetActive(!isReady);
  if (!isReady) textRewardBannerTime->SetText(GetRemainingTime());
}

void PanelShopController::OnRVItem() {
  if (buttonRewardBanner->IsActive()) Send("SYSTEM", "AD_RV", "BatteryShopRV|UI|SET_DATA_TO|PanelShop|RV_SHOP");
}

void PanelShopController::GiveBannerReward() {
  const int energy = ShopPacks::Instance()._rewardBannerEnergy;
  const Vec2 from = buttonRewardBanner->Get<Rect>()->Center();
  Send("SYSTEM", "ADD", Format("ENERGY|{}", energy));
  Send("UI", "COLLECT_ITEM", Format("ENERGY|{}|{};{};0|true|true|true", energy, from.x, from.y));
  Analytics::EnergyTransactionEvent(energy, TransactionPlacementID::SHOP_RV);
  PlayerInfo::Instance().SetLastRVShopTime();
  PlayerInfo::Instance().SaveData(true);  // stores the energy and the time of the next video
  OnTimeChange();
}

}  // namespace game
