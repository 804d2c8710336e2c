#pragma once
#include <map>
#include <string>

#include "base/Event.h"
#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "game/island/panels/ShopPacks.h"
#include "game/parts/islandcommands/GSUIPanel.h"

namespace game {

// A pack in the shop.
class ShopItem : public Component {
 public:
  Ref<Label> textAmount, textPrice;
  Ref<Button> card, buyButton;        // the pack cannot be bought until the store has named its price
  std::vector<Ref<Picture>> pieces;   // parts of a heap; small packs show only the first ones
  Event<const std::string&> OnClick;  // the pack's id

  void SetData(const std::string& id, int amount, const std::string& price);
  void SetSize(int place);  // `place`: 0 for the smallest pack, 1 for the next one
  void OnButton() { OnClick.Raise(id_); }

 private:
  std::string id_;
};

// "PanelShop": energy and cash for money, and some energy for a video from time to time.
class PanelShopController : public GSUIPanelController {
 public:
  Template shopItemPrefab, shopCashItemPrefab;
  Ref<Transform> shopItemContainer, shopCashItemContainer;
  Ref<GameObject> buttonRewardBanner;
  Ref<Label> textRewardBannerTime, textRewardBannerEnergy;
  std::string rewardBannerFormat = "{0}";  // for `textRewardBannerEnergy`

  void Init(const std::vector<std::string>&) override { DrawScreen(); }
  void SetData(const std::vector<std::string>& arguments) override;
  void OnShopItem(const std::string& id);  // begins the purchase
  void OnRVItem();
  void DrawScreen();    // with current prices and amounts
  void OnTimeChange();  // shows the video's button, or the time until the next video
  // Delivers a paid pack. `paidAmount`: the energy or cash for which the player has paid; 0: what the shop offers now.
  void GetRewards(const std::string& id, int paidAmount = 0);
  static std::string GetRemainingTime();  // until the next video, such as "04:36:40"

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void DrawPacks(const std::vector<ShopIAPItemData>& packs, const Template& made, const Ref<Transform>& container);
  void DrawPack(const ShopIAPItemData& pack);
  void OnPurchase(const std::string& id, bool isPaid, int amount);
  void GiveBannerReward();

  std::map<std::string, Ref<ShopItem>> energyItems_;  // packs of both lists, by id
  Playback waiting_;                                  // hides the loading cover if the store does not answer
};

}  // namespace game
