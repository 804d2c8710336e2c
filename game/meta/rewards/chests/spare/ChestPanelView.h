#pragma once
#include <memory>
#include <vector>

#include "base/Turn.h"
#include "engine/scene/Template.h"
#include "game/Game.h"
#include "game/meta/rewards/chests/spare/ChestItemView.h"

namespace game {
class TuftCurrencyExplosion;

// Counts what came out of the chests.
class ChestCurrencyView : public Component {
 public:
  Ref<Picture> iconImage;
  Ref<Label> amountText;
  void Init(const std::string& sprite);
  void SetAmount(int amount);
};

// A row of chests and some keys, for whoever has chests to give: each key opens one, drawn by weight, and one video
// brings three more keys. The panel pays nothing itself.
//
//   panel->OnComplete.Add(this, &Event::Pay);
//   panel->Init(3, {coins, gems}, chests, coins);
class ChestPanelView : public Component {
 public:
  static Ref<ChestPanelView> Instance() { return latest; }  // the last one that was made, also while it is closed
  using Currency = std::shared_ptr<const ChestCurrency>;
  Event<const std::vector<PanelChest>&> OnComplete;  // those that the player opened; then it closes

  // ---- placed by the author ----
  Ref<Picture> topImage;
  Template currencyTemplate, keyTemplate;  // the first has a ChestCurrencyView
  Ref<Transform> currencyContainer, keyContainer;
  Ref<Label> keyText;
  Ref<Button> rvButton, closeButton;  // when no key is left
  std::vector<Ref<ChestItemView>> chestItemViews;
  Ref<TuftCurrencyExplosion> currencyExplosion;
  std::string CurrencyChestSprite, CurrencyCollectSprite;  // of coins, for those who fill it

  // Opens it. Without a top currency there is no picture at the top.
  void Init(int keyCount, const std::vector<Currency>& currencies, std::vector<PanelChest> chestsToDraw,
            const Currency& topCurrency);
  void AddKeys(int count);
  void RemoveKey();
  int Keys() const { return static_cast<int>(keys_.size()); }
  void ShowRVButton() { SwitchRVButton(true); }
  void HideRVButton() { SwitchRVButton(false); }
  void ShowCloseButton() { SwitchCloseButton(true); }
  void HideCloseButton() { SwitchCloseButton(false); }
  void RefreshChestItemViews();  // they react while there is a key
  void OnChestItemViewClick(ChestItemView& item);
  void OnRVButtonClick();
  void OnCloseButtonClick();

 private:
  struct Counter {
    Currency currency;
    Ref<ChestCurrencyView> view;
    int amount = 0;
  };
  void OnCreated() override;
  void OnDisabled() override { Complete(); }  // whoever hides it early still hears what was won
  void Complete();
  void AddCounter(const Currency& currency);
  bool HasClosedChest() const;
  void ShowWaysOn();  // when nothing can be opened
  PanelChest Draw();
  void Count(const PanelChest& chest, ChestItemView& item);
  void SwitchRVButton(bool shown);
  void SwitchCloseButton(bool shown);
  void SetInteractable(bool interactable);  // the ways on

  std::vector<PanelChest> chests_, rewardedChests_;  // still closed, and opened
  std::vector<Counter> counters_;
  std::vector<Ref<GameObject>> keys_;
  int rVCount_ = 0;
  bool isOpen_ = false, isClosing_ = false;
  Turn presentation_;
  inline static Ref<ChestPanelView> latest;
};

}  // namespace game
