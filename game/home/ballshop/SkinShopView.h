#pragma once
#include <vector>

#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/run/ballskins/SkinData.h"

namespace game {
class SkinButtonHolder;
class SkinParent;
class SkinShopTabNotificationWidget;

// The ball shop, with several pages of balls.
class SkinShopView : public SingletonMB<SkinShopView> {
 public:
  // ---- set in the scene ----
  Ref<GameObject> rootObject;            // hidden until the shop opens; its TweenAnimation plays the first time
  Ref<GameObject> stopClickPanelObject;  // blocks touches while the lottery runs
  std::vector<Ref<Button>> tabButtons;   // one for each page
  std::vector<Ref<GameObject>> pageObjects;
  std::vector<Ref<GameObject>> tabCursors;  // mark the open tab
  // One for each tab; null: no badge.
  std::vector<Ref<SkinShopTabNotificationWidget>> tabNotifications;
  Ref<Button> closeButton;          // null if only the navigation bar leaves the shop
  Ref<Transform> coinCounter;       // pulses if there are too few coins
  Ref<Transform> coinIcon;          // target of flying coins
  Ref<Label> currencyTMTText;       // shows the coins; null if a ResourceCounter does
  Ref<GameObject> backgroundClose;  // shown around the open shop; null if the shop fills the screen

  const std::vector<Ref<SkinParent>>& skinParents();
  const std::vector<Ref<SkinButtonHolder>>& skinButtonHolders();
  int CurrentTabIndex() const { return currentTabIndex_; }
  static ESkinType GetSkinTypeBySkinPageIndex(int page);

  bool IsOpen() const;
  void Open();
  void Close();
  void OpenTab(int index);        // calls SetActiveTab and SetActivePage
  void SetActiveTab(int index);   // marks the tab
  void SetActivePage(int index);  // shows the page
  void ShowPageOf(ESkinType type);
  void RefreshCurrencyText();
  void RefreshCurrentTabNotification() { RefreshNotification(currentTabIndex_); }

 private:
  void OnCreated() override;
  void Leave();
  void RefreshNotification(int tab);

  std::vector<Ref<SkinParent>> parents_;
  std::vector<Ref<SkinButtonHolder>> holders_;
  int currentTabIndex_ = 0;
  bool firstOpening_ = true;
};

}  // namespace game
