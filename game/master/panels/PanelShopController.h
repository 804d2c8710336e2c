#pragma once
#include <map>
#include <string>

#include "base/Event.h"
#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "game/master/panels/ShopPacks.h"
#include "game/master/ui/GSUIPanel.h"

namespace game {

// One pack of the shop.
class ShopItem : public Component {
 public:
  Ref<Label> textAmount, textPrice;
  std::vector<Ref<Picture>> pieces;   // a heap; the first ones are seen of a small pack
  Event<const std::string&> OnClick;  // its id

  void SetData(const std::string& id, int amount, const std::string& price);
  void SetSize(int place);  // among the packs, from the smallest on
  void OnButton() { OnClick.Raise(id_); }

 private:
  std::string id_;
};

// "PanelShop": energy and cash for money, and some energy for a video now and then.
class PanelShopController : public GSUIPanelController {
 public:
  Template shopItemPrefab, shopCashItemPrefab;
  Ref<Transform> shopItemContainer, shopCashItemContainer;
  Ref<GameObject> buttonRewardBanner;
  Ref<Label> textRewardBannerTime, textRewardBannerEnergy;
  std::string rewardBannerFormat = "{0}";  // of the latter

  void Init(const std::vector<std::string>&) override { DrawScreen(); }
  void SetData(const std::vector<std::string>& arguments) override;
  void OnShopItem(const std::string& id);  // begins its purchase
  void OnRVItem();
  void DrawScreen();                       // with the prices and amounts of now
  void OnTimeChange();                     // shows the video, or the time to the next one
  void GetRewards(const std::string& id);  // of a pack that was paid
  static std::string GetRemainingTime();   // to the next video: "04:36:40"

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void DrawPacks(const std::vector<ShopIAPItemData>& packs, const Template& made, const Ref<Transform>& container);
  void DrawPack(const ShopIAPItemData& pack);
  void OnPurchase(const std::string& id, bool isPaid);
  void GiveBannerReward();

  std::map<std::string, Ref<ShopItem>> energyItems_;  // of both lists
  Playback waiting_;                                  // for the store
};

}  // namespace game
