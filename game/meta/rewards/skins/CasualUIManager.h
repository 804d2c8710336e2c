#pragma once
#include <functional>
#include <queue>
#include <vector>

#include "base/Event.h"
#include "base/Record.h"
#include "engine/platform/Preferences.h"
#include "game/Game.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/kits/SingletonMB.h"
#include "game/meta/rewards/skins/SkinData.h"
#include "game/ui/kits/CurrencyFlyFx.h"

namespace game {
class ResourceCounter;
class Skin;
class SkinButtonHolder;
class SkinParent;
class SkinShopView;

// From where the player came into the shop.
enum class ETrackingEventActionFrom { MAINVIEW = 0, WINVIEW = 1, WHEELOFFORTUNE = 3, SHOPPAGE2 = 4, WINBALL = 5 };
const base::EnumNames& NamesOf(ETrackingEventActionFrom);

enum class ETrackingEventCategory { SCREENVIEW = 0, GAMEPLAY = 1, METAUSAGE = 2, UIINTERACTION = 3 };
const base::EnumNames& NamesOf(ETrackingEventCategory);

struct RewardAnimationData {
  Ref<Transform> originPosition, destinationPosition;
  int m_Quantity = 10;            // coins that fly
  Ref<GameObject> m_Reward = {};  // what is won
};

// Opens and closes the shop for balls over a level, and runs its lottery: lights go round the locked balls of a page
// and stop at the one that the player gets. Also lets coins fly from the tower to the purse.
class CasualUIManager : public SingletonMB<CasualUIManager> {
 public:
  static constexpr const char* popup = "skin-shop";

  // ---- placed by the author ----
  Ref<CurrencyFlyFx> coinPickupFly;
  CurrencyFlyAnimationConfig coinPickupFlyConfig;
  RewardAnimationData rewardAnimationData2;  // where they fly
  Ref<GameObject> playObject;                // hidden while the shop is open
  Ref<GameObject> skinPreviewObject;         // shown meanwhile, where the ball stands in the world
  int firstPrice = 0;                        // of the first ball that can be bought
  // In the shop: how many coins a video lets fly, and their way, where nobody says otherwise.
  RewardAnimationData rewardAnimationData;

  // ---- filled by the open shop ----
  Ref<SkinShopView> view;
  Ref<CurrencyFlyFx> skinShopCoinFly;  // placed by the author where the shop is no popup but lies in the scene

  Event<bool> OnSkinShopStatusChanged;         // open
  Event<bool> OnSkinShopLotteryStatusChanged;  // running
  ETrackingEventActionFrom LastActionFrom = ETrackingEventActionFrom::MAINVIEW;

  static bool WasSkinShopVisited() { return Preferences::GetInt(PlayerPrefsKeys::SKIN_SHOP_VISITED) == 1; }
  static void SetWasSkinShopVisited(bool visited) {
    Preferences::Set(PlayerPrefsKeys::SKIN_SHOP_VISITED, visited ? 1 : 0);
  }
  void OpenSkinShop(ETrackingEventActionFrom from);
  void CloseSkinShop();
  void CloseSkinShopDiscret();  // no button of the bar has the focus afterwards
  void CoinCollectAnimation(int quantity);

  // ---- for the parts of the shop ----
  std::vector<Ref<SkinParent>> GetSkinParents() const;
  int CurrentSkinShopPageIndex() const;
  static ESkinType GetSkinTypeBySkinPageIndex(int page);
  void ActivateSkinShopBuyButton(int page);
  void ActivateSkinShopAllBuyButtons(bool shown);
  void OpenMissingBuyButtons();  // there is a video by now
  Ref<SkinButtonHolder> GetSkinBuyButtonByType(ESkinType type) const;
  void ReActivateSkinShopCurrentButton(ESkinType type);  // the winner of its lottery has been seen
  void UpdateBuyButtonTimer(double remaining);           // seconds
  void RefreshSkinShopCurrentTabNotification();
  void RefreshSkinShopCoinCounterText();
  void LaunchSkinShopCoinCounterLockedAnimation();  // there are too few of them
  // Coins that he has already fly to the purse, which counts them as they land; 0: it stays as it is.
  void LaunchSkinShopCoinCounterRewardAnimation(Ref<Transform> origin = nullptr, int gained = 0);

  void StartSkinShopLottery(ESkinType type);  // there has to be a locked ball; it is the player's from now on
  void OnSkinShopLotteryEnd(Skin& winner);    // it stops at that ball
  bool IsLotteryRunning() const { return lotteryRuns_; }

 private:
  void ShowSkinShop(SkinShopView& shop, ETrackingEventActionFrom from);
  void ReleaseSkinShop();
  void ShowRunAgain();
  void StopCoins();
  void OpenBuyButtons(ESkinType type);
  Ref<SkinButtonHolder> UsefulBuyButtons(ESkinType type) const;  // none when he has all balls of the page
  Routine RunLottery(std::vector<Ref<Skin>> locked, Ref<Skin> winner);
  void SetLotteryRunning(bool running);

  bool setNavBarFocus_ = true;
  bool popupStateCaptured_ = false, playWasActive_ = false, inputWasActive_ = false, previewWasActive_ = false;
  bool lotteryRuns_ = false;
  std::queue<std::function<void()>> nextLotteries_;  // of what was won meanwhile, as by a video
  Playback skinShopCoinCounterLockedSequence_;
  Ref<ResourceCounter> countingPurse_;  // stands still while coins fly to it
};

}  // namespace game
