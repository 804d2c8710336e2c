/*
 * Counts a coin label up to the wallet's balance while a reward flies from one rectangle to
 * another. Show and ShowCustomReward both start the count through LaunchIncreaseCoinTween, and
 * LaunchReward starts the flight if it is fully set up. The end of the flight restarts the game
 * through OnRewardAnimationOver, while the end of the count only hides the view.
 */
#include "spare/home/WinCoinView.h"

#include <cmath>
#include <utility>

#include "base/Text.h"
#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rect.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/ball/mc.h"
#include "game/run/flow/GameManager.h"
#include "game/run/hud/CoinView.h"
#include "game/run/hud/GameMainMenuManager.h"
#include "game/run/tower/Base.h"
#include "game/save/CurrencyManager.h"

namespace game {
constexpr int baseCoins = 50;
constexpr float countTime = 0.8f, countDelay = 0.3f, rewardDelay = 0.3f;

void WinCoinView::Show() {
  LogInfo("WINCOINVIEW");
  View::Show();
  UpdateLevelText();
  const Ref<GameMainMenuManager> menu = GameMainMenuManager::Instance();
  if (Config<KWZCasualUIConfig>().IsSagaMapMainMenu && menu && menu->CoinCounterObject) {
    menu->CoinCounterObject->SetActive(true);
  }
  const Ref<mc> ball = mc::Instance();
  // The fever coins must be read before the call, because LaunchIncreaseCoinTween sets them to
  // zero. With 12 of them, the amount passed is 62.
  LaunchIncreaseCoinTween(baseCoins + (ball ? ball->FeverCoinsCollected : 0));
  LaunchReward();
}

void WinCoinView::ShowCustomReward(int amount, bool forceShow) {
  LogInfo("[WinCoinView] Asked for coins effect for : {}", amount);
  customCoinsAmount = amount;
  LaunchIncreaseCoinTween(amount);
  if (!forceShow) return;
  View::Show();
  LaunchReward();
}

void WinCoinView::UpdateLevelText() {
  if (!levelText) return;
  const bool hasNumber = PlayerPrefsKeys::EXOTIC_BOSS_WAS != 1 && PlayerPrefsKeys::EXOTIC_BONUS_WAS != 1 &&
                         PlayerPrefsKeys::MISSION_WAS != 1;
  levelText->Object().SetActive(hasNumber);
  levelText->SetText(Format(LocalizationManager::GetString("LEVEL_PASSED"), Base::currentLevel()));
}

void WinCoinView::LaunchIncreaseCoinTween(int amount) {
  if (const Ref<mc> ball = mc::Instance()) {
    // Taking the coins and clearing them in one step keeps a second call from counting them again.
    amount += std::exchange(ball->RewardCoinsCollected, 0);
    ball->FeverCoinsCollected = 0;
  }
  // The wallet is not changed here, so the amount only decides where the count starts. With a
  // balance of 500, an amount of 50 and 20 reward coins, the label runs from 430 to 500.
  const int end = CurrencyManager::GetCurrency();
  const auto show = [this](double coins) {
    if (coinTxt) coinTxt->SetText(Format("{:02}", std::lround(coins)));
  };
  // Sets the start value at once, or the label would keep its old text during the pause.
  show(end - amount);
  Sequence count;
  count.Pause(countDelay);
  count.Call([this] {
    if (coinParticleSystem) coinParticleSystem->Play();
  });
  count.Then(Change(end - amount, end, countTime, show));
  count.Call([this] {
    const auto hasLanded = [this] { return !genericRewardAnimator || genericRewardAnimator->genericRewards.empty(); };
    // This wait takes the place of the finished count in `count_`, so a later count also stops the
    // pending Hide.
    count_ = CallAfter(this, Until(hasLanded), [this] { Hide(); });
  });
  count_.Stop();  // stops an earlier count
  count_ = count.Play(this);
}

// ---- the flying reward ----

void WinCoinView::LaunchReward() {
  const auto& fly = rewardAnimationData;
  // The delayed call below uses these references without checking them again.
  if (!genericRewardAnimator || !fly.from || !fly.to || !fly.reward.reward || fly.quantity < 1) return;
  CallAfter(this, RealSeconds(rewardDelay), [this] {
    const auto& [reward, quantity, from, to] = rewardAnimationData;
    // Subscribes before the flight starts, so that no landing is missed.
    Listen(true);
    const Rect& area = *genericRewardAnimator->Get<Rect>();
    // Moves the origin to the middle of the area: in an area of 800 by 600, the point (400, 300)
    // becomes (0, 0).
    const Vec2 origin = area.FromCanvas(from->Center()) - area.Size() * 0.5f;
    genericRewardAnimator->NewGenericRewardAnimation(reward, quantity, origin, to->Center(), 0);
  });
}

void WinCoinView::Listen(bool listens) {
  // Removing first keeps a repeated launch from subscribing twice.
  GenericRewardAnimator::ItemGroupedCompleted.Remove(landings_);
  GenericRewardAnimator::OnGroupedCompleted.Remove(end_);
  if (!listens) return;
  const auto isOurs = [this](ItemToAnimate& icon) {  // other rewards may fly at the same time
    return icon.FindAbove<GenericRewardAnimator>() == genericRewardAnimator;
  };
  landings_ = GenericRewardAnimator::ItemGroupedCompleted.Add(this, [isOurs](ItemToAnimate& icon) {
    if (isOurs(icon)) HapticController::Play(HapticPreset::Light);
  });
  end_ = GenericRewardAnimator::OnGroupedCompleted.Add(this, [this, isOurs](ItemToAnimate& icon) {
    if (isOurs(icon)) OnRewardAnimationOver();
  });
}

void WinCoinView::OnRewardAnimationOver() {
  // Comes first, so that the end of another group cannot restart the game a second time.
  Listen(false);
  OnWinCoinRewardOver.Raise();
  if (const Ref<CoinView> coins = CoinView::Instance()) coins->UpdateCurrency();
  if (const Ref<GameManager> game = GameManager::Instance()) game->RestartGame();
}

void WinCoinView::OnDisabled() {
  StopTweens(this);
  Listen(false);
}

}  // namespace game
