#pragma once
#include <functional>
#include <queue>
#include <vector>

#include "base/Event.h"
#include "engine/platform/Preferences.h"
#include "game/common/Game.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/widgets/CurrencyFlyFx.h"
#include "game/run/ballskins/IBallShop.h"
#include "game/run/ballskins/SkinData.h"

namespace game {
class ResourceCounter;
class Skin;
class SkinButtonHolder;
class SkinParent;
class SkinShopView;

struct RewardAnimationData {
  Ref<Transform> originPosition, destinationPosition;
  int m_Quantity = 10;  // number of flying coins
  Ref<GameObject> m_Reward = {};
};

// Opens and closes the ball shop over a level, and runs its lottery: lights move over the locked balls of a page and
// stop at the won ball.
class CasualUIManager : public SingletonMB<CasualUIManager, IBallShop> {
 public:
  static constexpr const char* popup = GamePopupRequests::SkinShop;

  // ---- set in the scene ----
  Ref<GameObject> playObject;         // hidden while the shop is open
  Ref<GameObject> skinPreviewObject;  // shown while the shop is open, at the ball's place in the world
  int firstPrice = 0;                 // coins for the first ball that the player buys
  // For coins that a video pays in the shop: their usual number, start and target.
  RewardAnimationData rewardAnimationData;

  // ---- set while the shop is open ----
  Ref<SkinShopView> view;
  Ref<CurrencyFlyFx> skinShopCoinFly;  // set in the scene if the shop is part of it

  Event<bool> OnSkinShopStatusChanged;         // true: open
  Event<bool> OnSkinShopLotteryStatusChanged;  // true: running
  ETrackingEventActionFrom LastActionFrom = ETrackingEventActionFrom::MAINVIEW;

  static bool WasSkinShopVisited() { return Preferences::GetInt(PlayerPrefsKeys::SKIN_SHOP_VISITED) == 1; }
  static void SetWasSkinShopVisited(bool visited) {
    Preferences::Set(PlayerPrefsKeys::SKIN_SHOP_VISITED, visited ? 1 : 0);
  }
  bool AwaitsFirstVisit() const override;
  void OpenSkinShop(ETrackingEventActionFrom from) override;
  void CloseSkinShop();
  bool IsOpen() const override;

  // ---- for the parts of the shop ----
  std::vector<Ref<SkinParent>> GetSkinParents() const;
  int CurrentSkinShopPageIndex() const;
  static ESkinType GetSkinTypeBySkinPageIndex(int page);
  void ActivateSkinShopBuyButton(int page);
  void ActivateSkinShopAllBuyButtons(bool shown);
  void OpenMissingBuyButtons();  // call when a video is loaded
  Ref<SkinButtonHolder> GetSkinBuyButtonByType(ESkinType type) const;
  void ReActivateSkinShopCurrentButton(ESkinType type);  // call after the prize was shown
  void UpdateBuyButtonTimer(double remaining);           // seconds until the next video for a ball
  void RefreshSkinShopCurrentTabNotification();
  void RefreshSkinShopCoinCounterText();
  void LaunchSkinShopCoinCounterLockedAnimation();  // call when the player has too few coins
  // Shows coins that fly to the counter, which counts up by `gained` while they land. Call it after the player has
  // received the coins. If `gained` is 0, the counter shows the player's coins at once.
  void LaunchSkinShopCoinCounterRewardAnimation(Ref<Transform> origin = nullptr, int gained = 0);

  // Draws a locked ball of the page, and stores the prize before the lights move: the ball, or one of the videos that
  // the ball costs. Does nothing if no ball is locked.
  void StartSkinShopLottery(ESkinType type);
  void OnSkinShopLotteryEnd(Skin& winner);  // called at the end of the lottery; shows the prize
  bool IsLotteryRunning() const { return lotteryRuns_; }

  // ---- for callers outside this game ----
  void CloseSkinShopDiscret();                     // leaves no button of the navigation bar focused
  static void CoinCollectAnimation(int quantity);  // as in CollectedCoins

 private:
  void ShowSkinShop(SkinShopView& shop, ETrackingEventActionFrom from);
  void ReleaseSkinShop();
  void ShowRunAgain();
  void StopCoins();
  void OpenBuyButtons(ESkinType type);
  Ref<SkinButtonHolder> UsefulBuyButtons(ESkinType type) const;  // null if the player has all balls of the page
  Routine RunLottery(std::vector<Ref<Skin>> locked, Ref<Skin> winner);
  void SetLotteryRunning(bool running);

  bool setNavBarFocus_ = true;
  bool popupStateCaptured_ = false, playWasActive_ = false, inputWasActive_ = false, previewWasActive_ = false;
  bool lotteryRuns_ = false;
  std::queue<std::function<void()>> nextLotteries_;  // lotteries that wait for the end of the running one
  Playback skinShopCoinCounterLockedSequence_;
  Ref<ResourceCounter> countingPurse_;  // paused while coins fly to it
};

}  // namespace game
