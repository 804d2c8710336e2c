#pragma once
#include <functional>
#include <string>

#include "base/Turn.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace engine {
class Animator;
}

namespace game {
class GuardedGroup;
class HudBurst;

// Offers the player to continue down the multiplier platforms for a video. Also shows the multiplier of the last
// platform, in gold.
class BonusEndUI : public SingletonMB<BonusEndUI> {
 public:
  Ref<Group> canvasGroup;
  Ref<GuardedGroup> controls;  // a child of `canvasGroup`; may be null
  Ref<Button> continueButton;  // interactable while a video is available
  Ref<Transform> panel;
  Ref<Label> timerTxt;  // its parent is hidden if there is no countdown
  Ref<HudBurst> confettiGold;
  Ref<engine::Animator> finishPlatformAnim;  // must have the trigger "Show"
  Ref<Label> finishXTxt, increasePlatformsTxt;
  std::string finishFormat = "x{0:02}";  // format of the golden multiplier
  bool rollsInRealTime = false;          // the golden multiplier rolls at full speed even in slow motion
  bool risesToMultiplier = false;        // true: the rolling numbers rise to the final one; false: they are random

  // Calls at most one of the two callbacks, at most once.
  void Show(std::function<void()> onContinue, std::function<void()> onNoThanks);
  void ContinueRVFunc();
  void Continue(bool success);  // called with the result of the video; false: the offer stays open
  void NoThanksFunc();
  void SetPopupState(bool open);
  void ShowGoldAnim(int value);
  void SuspendForLevelTransition();
  void ResetForNewLevel();

 protected:
  void OnCreated() override;
  void OnFrame() override;  // the back key declines the offer
  void OnDestroyed() override { SuspendForLevelTransition(); }

 private:
  void Answer(std::function<void()> BonusEndUI::* answer);
  void OfferVideo(bool isLoaded);
  Routine CountDown();
  Routine Roll(int value);

  std::function<void()> onContinue_, onNoThanks_;
  Playback showDelay_;
  RoutineHandle goldAnimation_;
  Turn showing_;
  bool isWatching_ = false;  // true during a video; the countdown waits for its end
  Vec3 initialPanelScale_ = {1, 1, 1};
  bool initialFinishAnimatorEnabled_ = false;
  Pose initialFinish_;
  Vec2 initialFinishArea_;  // position of the animated object, if that is a Rect
};

}  // namespace game
