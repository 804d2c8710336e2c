#pragma once
#include "engine/tween/Tween.h"
#include "game/kits/View.h"
#include "game/kits/spare/GenericRewardAnimator.h"

namespace game {

// The simple end of a won level: the purse counts up, a reward flies into it, and the game goes on.
class WinCoinView : public View<WinCoinView> {
 public:
  inline static Event<> OnWinCoinRewardOver;  // the reward has landed

  // ---- placed by the author; each may be missing ----
  Ref<Label> coinTxt, levelText;
  Ref<Particles> coinParticleSystem;
  Ref<GenericRewardAnimator> genericRewardAnimator;
  struct {
    Reward reward;
    int quantity = 0;
    Ref<Rect> from, to;
  } rewardAnimationData;

  int customCoinsAmount = 0;  // of the latest custom reward

  void Show() override;  // with what the level has brought
  void Show(bool /*isBonus*/) { Show(); }
  void ShowCustomReward(int amount, bool forceShow);  // the purse holds it already; not forced: only counts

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
