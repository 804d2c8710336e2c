#pragma once
#include "engine/tween/Tween.h"
#include "game/common/helpers/View.h"
#include "spare/common/GenericRewardAnimator.h"

namespace game {

// A simple end of a won level: the purse counts up while a reward flies. The game continues when the reward has landed;
// without a reward, this view only hides itself.
class WinCoinView : public View<WinCoinView> {
 public:
  inline static Event<> OnWinCoinRewardOver;  // raised when the reward has landed

  // ---- placed in the scene; each may be null ----
  Ref<Label> coinTxt, levelText;
  Ref<Particles> coinParticleSystem;
  Ref<GenericRewardAnimator> genericRewardAnimator;
  struct {
    Reward reward;
    int quantity = 0;
    Ref<Rect> from, to;
  } rewardAnimationData;

  int customCoinsAmount = 0;  // amount of the latest custom reward

  void Show() override;  // shows the coins of the level
  void Show(bool /*isBonus*/) { Show(); }
  // Counts the purse up by `amount` coins, which are already in the wallet. `forceShow` also opens this view and lets
  // the reward fly.
  void ShowCustomReward(int amount, bool forceShow);

 private:
  void OnDisabled() override;
  void UpdateLevelText();
  void LaunchIncreaseCoinTween(int amount);
  void LaunchReward();
  void OnRewardAnimationOver();
  void Listen(bool listens);
  Playback count_;
  Subscription landings_, end_;
};

}  // namespace game
