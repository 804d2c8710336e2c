#pragma once
#include <optional>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace engine {
class Rect;
}

namespace game {
class CurrencyFlyFx;
class SingularMissionConfig;

// The small mission: number, task, count and reward. Slides in before a level, and out soon after the start. The win
// panel has a copy for a completed mission. References may be null.
class SingularMissionProgressView : public Component {
 public:
  Ref<Rect> Container;                 // the part that slides
  Vec2 ActiveAnchor, CompletedAnchor;  // positions of `Container` on the screen, and beside it
  Ref<Label> Title, Objective, Amount, Reward;
  Ref<Picture> Progress;
  Ref<GameObject> CompletedState;  // the check mark
  Ref<CurrencyFlyFx> coinFly;      // flies from the check mark to the player's coins
  Ref<GameObject> InputBlocker;    // blocks touches while a reward is paid
  Ref<GameObject> diskReward;
  Ref<GameObject> CoinWallet;
  Ref<Label> CoinWalletText;
  bool isWinScreenCopy = false;
  bool showsTarget = false;  // true: "2/25" in place of "2"

  static Ref<SingularMissionProgressView> Instance() { return instance; }  // not the win panel's copy
  bool isVisible() const { return visible_; }

  void Show();
  void Hide(bool animate);
  void HideAfterBuffer(float buffer);  // hides after at least `buffer` seconds of visibility
  void UpdateProgressLabels(const SingularMissionConfig& mission);
  void UpdateProgress(const SingularMissionConfig& mission, bool animate);  // `animate`: celebrates completion
  void SetCompletedState();                                                 // shows the check mark, then slides out
  void ShowCompleted(const std::string& title, const std::string& objective, std::optional<int> reward = {});
  void CelebrateCompletion(int reward);
  void SetInputBlocked(bool blocked);
  void ShowDiskReward(bool shown);

  // ---- for callers outside this game ----
  void ShowCoinWallet();
  void HideCoinWallet();
  void SetCoinWalletAmount(int amount);

 private:
  void OnCreated() override;
  Vec2 HiddenPlace() const;
  void SlideTo(Vec2 place, bool hideThen);
  void DropCheckMark();

  inline static Ref<SingularMissionProgressView> instance;
  bool visible_ = false;
  double shownAt_ = 0;  // in Clock::ForegroundTime
  Playback pendingHide_, completion_;
};

}  // namespace game
