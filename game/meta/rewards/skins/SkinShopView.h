#pragma once
#include <vector>

#include "game/Game.h"
#include "game/kits/SingletonMB.h"
#include "game/meta/rewards/skins/SkinData.h"

namespace game {
class SkinButtonHolder;
class SkinParent;
class SkinShopTabNotificationWidget;

// The shop for balls: a page for each way to win them.
class SkinShopView : public SingletonMB<SkinShopView> {
 public:
  // ---- placed by the author ----
  Ref<GameObject> rootObject;            // hidden until it opens; a TweenAnimation of its own plays the first time
  Ref<GameObject> stopClickPanelObject;  // takes all touches while a lottery runs
  std::vector<Ref<Button>> tabButtons;   // one for each page
  std::vector<Ref<GameObject>> pageObjects;
  std::vector<Ref<GameObject>> tabCursors;  // show which tab is open
  // One for each tab, none where it has no badge.
  std::vector<Ref<SkinShopTabNotificationWidget>> tabNotifications;
  Ref<Button> closeButton;          // none where only the navigation bar leads out
  Ref<Transform> coinCounter;       // pulses when a ball costs more than there is
  Ref<Transform> coinIcon;          // in the counter: coins fly there
  Ref<Label> currencyTMTText;       // for a counter that does not count by itself
  Ref<GameObject> backgroundClose;  // around a shop that does not fill the screen

  const std::vector<Ref<SkinParent>>& skinParents();
  const std::vector<Ref<SkinButtonHolder>>& skinButtonHolders();
  int CurrentTabIndex() const { return currentTabIndex_; }
  static ESkinType GetSkinTypeBySkinPageIndex(int page);

  bool IsOpen() const;
  void Open();
  void Close();
  void OpenTab(int index);        // both of these
  void SetActiveTab(int index);   // only marks it
  void SetActivePage(int index);  // shows its balls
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
