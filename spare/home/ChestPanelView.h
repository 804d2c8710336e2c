#pragma once
#include <memory>
#include <vector>

#include "base/Turn.h"
#include "engine/scene/Template.h"
#include "game/common/Game.h"
#include "spare/home/ChestItemView.h"

namespace game {
class TuftCurrencyExplosion;

// Counts one kind of reward.
class ChestCurrencyView : public Component {
 public:
  Ref<Picture> iconImage;
  Ref<Label> amountText;
  void Init(const std::string& sprite);
  void SetAmount(int amount);
};

// A row of chests, opened by keys. Rewards are drawn by weight. Once per opening of the panel, a video brings three
// more keys. The caller pays the rewards:
//
//   panel->OnComplete.Add(this, &Event::Pay);
//   panel->Init(3, {coins, gems}, chests, coins);
class ChestPanelView : public Component {
 public:
  static Ref<ChestPanelView> Instance() { return latest; }  // the latest instance, even while it is closed
  using Currency = std::shared_ptr<const ChestCurrency>;
  // Raised once for each Init, with the opened chests: after a tap on `closeButton`, or as soon as the panel is hidden.
  Event<const std::vector<PanelChest>&> OnComplete;

  // ---- set in the scene ----
  Ref<Picture> topImage;
  Template currencyTemplate, keyTemplate;  // `currencyTemplate` has a ChestCurrencyView
  Ref<Transform> currencyContainer, keyContainer;
  Ref<Label> keyText;
  Ref<Button> rvButton, closeButton;  // shown when no chest can be opened
  std::vector<Ref<ChestItemView>> chestItemViews;
  Ref<TuftCurrencyExplosion> currencyExplosion;
  std::string CurrencyChestSprite, CurrencyCollectSprite;  // for callers that fill a ChestCurrency for coins

  // Opens the panel. `topCurrency` may be null: no picture at the top.
  void Init(int keyCount, const std::vector<Currency>& currencies, std::vector<PanelChest> chestsToDraw,
            const Currency& topCurrency);
  void AddKeys(int count);
  void RemoveKey();
  int Keys() const { return static_cast<int>(keys_.size()); }
  void ShowRVButton() { SwitchRVButton(true); }
  void HideRVButton() { SwitchRVButton(false); }
  void ShowCloseButton() { SwitchCloseButton(true); }
  void HideCloseButton() { SwitchCloseButton(false); }
  void RefreshChestItemViews();  // closed chests can be tapped while there is a key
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
  void OnDisabled() override { Complete(); }
  void Complete();
  void AddCounter(const Currency& currency);
  bool HasClosedChest() const;
  void ShowWaysOn();  // shows the buttons when nothing can be opened
  PanelChest Draw();
  void Count(const PanelChest& chest, ChestItemView& item);
  void SwitchRVButton(bool shown);
  void SwitchCloseButton(bool shown);
  void SetInteractable(bool interactable);  // enables or disables the two buttons

  std::vector<PanelChest> chests_, rewardedChests_;  // still closed, and opened
  std::vector<Counter> counters_;
  std::vector<Ref<GameObject>> keys_;
  int rVCount_ = 0;
  bool isOpen_ = false;
  Turn presentation_;
  inline static Ref<ChestPanelView> latest;
};

}  // namespace game
