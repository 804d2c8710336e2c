#pragma once
#include <functional>
#include <string>

#include "base/Turn.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace engine {
class Animator;
}

namespace game {
class GuardedGroup;
class HudBurst;

// Offers to go on down the multiplier platforms for a video, and shows the golden multiplier.
class BonusEndUI : public SingletonMB<BonusEndUI> {
 public:
  Ref<Group> canvasGroup;
  Ref<GuardedGroup> controls;  // in that group; may be missing
  Ref<Button> continueButton;  // takes taps while there is a video
  Ref<Transform> panel;
  Ref<Label> timerTxt;  // in a row of its own, which is hidden without a countdown
  Ref<HudBurst> confettiGold;
  Ref<engine::Animator> finishPlatformAnim;  // has the trigger "Show"
  Ref<Label> finishXTxt, increasePlatformsTxt;
  std::string finishFormat = "x{0:02}";  // of the golden multiplier
  bool rollsInRealTime = false;          // the golden multiplier, also in slow motion
  bool risesToMultiplier = false;        // its numbers rise to the final one, else they are random

  // Calls at most one of the two, once.
  void Show(std::function<void()> onContinue, std::function<void()> onNoThanks);
  void ContinueRVFunc();
  void Continue(bool success);  // after the video
  void NoThanksFunc();
  void SetPopupState(bool open);
  void ShowGoldAnim(int value);
  void SuspendForLevelTransition();
  void ResetForNewLevel();

 protected:
  void OnCreated() override;
  void OnFrame() override;  // the back key says no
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
  bool isWatching_ = false;  // a video; the countdown waits for its end
  Vec3 initialPanelScale_ = {1, 1, 1};
  bool initialFinishAnimatorEnabled_ = false;
  Pose initialFinish_;
  Vec2 initialFinishArea_;  // a Rect is placed by its layout
};

}  // namespace game
