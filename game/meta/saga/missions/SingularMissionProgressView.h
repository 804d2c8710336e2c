#pragma once
#include <optional>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace engine {
class Rect;
}

namespace game {
class CurrencyFlyFx;
class SingularMissionConfig;

// Shows the small mission: its number, task, count and reward. It slides in before a level and out soon after the
// start. The win panel has a copy that only shows a completed one. What the author left out is not shown.
class SingularMissionProgressView : public Component {
 public:
  Ref<Rect> Container;                 // slides
  Vec2 ActiveAnchor, CompletedAnchor;  // where it is shown, and where it waits
  Ref<Label> Title, Objective, Amount, Reward;
  Ref<Picture> Progress;
  Ref<GameObject> CompletedState;  // the check mark
  Ref<CurrencyFlyFx> coinFly;      // from the check mark to the player's coins
  Ref<GameObject> InputBlocker;    // takes all touches while a reward is paid
  Ref<GameObject> diskReward;
  Ref<GameObject> CoinWallet;
  Ref<Label> CoinWalletText;
  bool isWinScreenCopy = false;
  bool showsTarget = false;  // "2/25" in place of "2"

  static Ref<SingularMissionProgressView> Instance() { return instance; }  // never the copy
  bool isVisible() const { return visible_; }

  void Show();
  void Hide(bool animate);
  void HideAfterBuffer(float buffer);  // seconds that it is shown at least
  void UpdateProgressLabels(const SingularMissionConfig& mission);
  void UpdateProgress(const SingularMissionConfig& mission, bool animate);  // true: celebrates a completed one
  void SetCompletedState();  // the check mark falls into its place, and the card leaves
  void ShowCompleted(const std::string& title, const std::string& objective, std::optional<int> reward = {});
  void CelebrateCompletion(int reward);
  void SetInputBlocked(bool blocked);
  void ShowDiskReward(bool shown);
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
  double shownAt_ = 0;  // by Clock::ForegroundTime
  Playback pendingHide_, completion_;
};

}  // namespace game
