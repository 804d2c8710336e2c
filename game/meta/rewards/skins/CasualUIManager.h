#pragma once
#include <vector>

#include "base/Event.h"
#include "base/Record.h"
#include "engine/platform/Preferences.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"
#include "game/meta/rewards/skins/SkinData.h"
#include "game/ui/hud/CurrencyFlyFx.h"

namespace game {
class Skin;
class SkinButtonHolder;
class SkinParent;
class SkinShopView;

// From where the player came into the shop.
enum class ETrackingEventActionFrom { MAINVIEW = 0, WINVIEW = 1, WHEELOFFORTUNE = 3, SHOPPAGE2 = 4, WINBALL = 5 };
const base::EnumNames& NamesOf(ETrackingEventActionFrom);

struct RewardAnimationData {
  Ref<Transform> originPosition, destinationPosition;
  int m_Quantity = 10;  // coins that fly
};

// Opens and closes the shop for balls over a level, and runs its lottery: lights go round the locked balls of a page
// and stop at the one that the player gets. Also lets coins fly from the tower to the purse.
class CasualUIManager : public SingletonMB<CasualUIManager> {
 public:
  // ---- placed by the author ----
  Ref<CurrencyFlyFx> coinPickupFly;
  CurrencyFlyAnimationConfig coinPickupFlyConfig;
  RewardAnimationData rewardAnimationData2;  // where they fly
  Ref<GameObject> playObject;                // hidden while the shop is open
  int firstPrice = 0;                        // of the first ball that can be bought

  // ---- filled by the open shop ----
  Ref<SkinShopView> view;
  Ref<CurrencyFlyFx> skinShopCoinFly;

  Event<bool> OnSkinShopStatusChanged;         // open
  Event<bool> OnSkinShopLotteryStatusChanged;  // running
  ETrackingEventActionFrom LastActionFrom = ETrackingEventActionFrom::MAINVIEW;

  static bool WasSkinShopVisited() { return Preferences::GetInt("WAS_SKINSHOP_VISITED") == 1; }
  void OpenSkinShop(ETrackingEventActionFrom from);
  void CloseSkinShop();
  void CloseSkinShopDiscret();  // no button of the bar has the focus afterwards
  void CoinCollectAnimation(int quantity);

  // ---- for the parts of the shop ----
  std::vector<Ref<SkinParent>> GetSkinParents() const;
  int CurrentSkinShopPageIndex() const;
  void ActivateSkinShopBuyButton(int page);
  void ActivateSkinShopAllBuyButtons(bool shown);
  Ref<SkinButtonHolder> GetSkinBuyButtonByType(ESkinType type) const;
  void ReActivateSkinShopCurrentButton();       // the winner of the lottery has been seen
  void UpdateBuyButtonTimer(double remaining);  // seconds
  void RefreshSkinShopCurrentTabNotification();
  void LaunchSkinShopCoinCounterLockedAnimation();  // there are too few of them
  void LaunchSkinShopCoinCounterRewardAnimation(Ref<Transform> origin, int gained);

  void StartSkinShopLottery(ESkinType type);  // there has to be a locked ball; it is the player's from now on
  bool IsLotteryRunning() const { return lotteryRuns_; }

 private:
  void ShowSkinShop(SkinShopView& shop, ETrackingEventActionFrom from);
  void ReleaseSkinShop();
  Routine RunLottery(std::vector<Ref<Skin>> locked, Ref<Skin> winner);
  void OnSkinShopLotteryEnd(Skin& winner);
  void SetLotteryRunning(bool running);

  bool setNavBarFocus_ = true;
  bool popupStateCaptured_ = false, playWasActive_ = false, inputWasActive_ = false;
  bool lotteryRuns_ = false;
  Playback skinShopCoinCounterLockedSequence_;
};

}  // namespace game
