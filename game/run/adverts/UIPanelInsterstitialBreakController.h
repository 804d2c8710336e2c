#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "game/common/Game.h"
#include "game/parts/islandcommands/GSUIPanel.h"

namespace engine {
class Emitter;
}

namespace game {

// Announces an interstitial for some seconds, and shows a small reward after it.
class UIPanelInsterstitialBreakController : public GSUIPanelController {
 public:
  // Raising one of these events also removes its subscribers: subscribe again before each break.
  inline static Event<> OnInterstitialBreakEnd;    // raised when the interstitial should appear
  inline static Event<> OnRewardParticleComplete;  // raised when the reward has been shown

  // ---- set in the scene; any may be null ----
  Ref<Label> rewardsText;
  Ref<Slider> timerSlider;
  Ref<GameObject> rewardsParent;
  Ref<Emitter> particles;

  void SetData(const std::vector<std::string>& arguments) override;  // `arguments`: "REWARD" and the number of coins
  void PlayParticle(int rewardAmount);                               // shows the number of coins, and a burst of coins

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;

 private:
  void KeepBackKey();
  void ShowTime();
  void OnParticleArrived();

  float timer_ = 0, timerMax_ = 0;
  int flying_ = 0;
  bool isTimerEnded_ = false;
};

}  // namespace game
