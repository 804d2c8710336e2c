#pragma once
#include <optional>

#include "base/Turn.h"
#include "engine/tween/Tween.h"
#include "engine/ui/TextBlock.h"
#include "game/common/Game.h"
#include "game/common/helpers/Window.h"

namespace game {
class Confetti;

// The offer to continue after a failure: the player watches a video to revive, or starts again. Each Show restores the
// look that the view has in the scene. Members may be null, but the player needs `noThanksButton`, or `lostPanel` and
// `againButton`, to start again.
class ReviveViewSimple : public Window {
 public:
  Ref<GameObject> offerPanel;  // contains the whole offer
  Ref<GameObject> heartPanel;
  Ref<GameObject> continuePanel;     // asks whether the player wants to continue
  Ref<GameObject> normalScorePanel;  // replaces continuePanel in the endless tower
  Ref<Label> normalScoreText;
  Ref<Transform> heart;  // beats during the offer
  Ref<Picture> heartFill;
  Ref<Label> timerText, reviveText;
  // Styles of `timerText` and `reviveText` after the offer has ended.
  std::optional<TextStyle> heartGreyStyle, reviveGreyStyle;
  Ref<GameObject> rvEnabled, rvDisabled;  // rvEnabled is shown during the offer, rvDisabled otherwise
  Ref<Button> reviveButton, noThanksButton;
  Ref<GameObject> lostPanel;  // shown if there is no offer, or if it has ended
  Ref<Label> lostTitle;       // shows the level's name
  Ref<Button> againButton;
  Ref<Label> againText;
  Ref<GameObject> nextPanel;       // shown after a new best score in the endless tower
  Ref<GameObject> highScorePanel;  // null if it is part of nextPanel
  Ref<Label> highScoreText;
  Ref<Button> nextButton;
  Ref<Confetti> confettiExplosion, confettiRain;
  bool isTimerLimited = false;  // true: the offer ends after a countdown, usually of 3 seconds
  float firstCountdown = 3;     // seconds of this countdown in the first offer that the player ever sees
  bool answersAtOnce = false;   // true: buttons react at once; false: only after they have grown

  void Show() override;
  void Hide() override;  // call it only if the view is not part of a popup

 private:
  void OnCreated() override;

  void ShowPanel(bool offers);
  void ShowRevive();
  void StartCountdown();
  void EndOffer();
  void OnReviveFinishedTimer();
  void OnReviveButton();
  void OnNoThanksOrTryAgain();
  void RestartGame();
  static void PrepareRestart();  // reports the lost level to GameManager, or a lost mission to MissionsManager
  static std::optional<float> ProgressForCountry();
  void BringIn(Button& button, float delay, float seconds, std::function<void()> then = {});
  void ShowHeart(float left);  // seconds left
  void ShowWhetherOver(bool isOver);
  void ShowSeconds(float left);
  void Leave();

  Playback timerTween_;
  float countdown_ = 3;          // seconds of this offer's countdown
  Vec3 heartScale_ = {1, 1, 1};  // as placed in the scene, like the two styles
  TextStyle timerStyle_, reviveStyle_;
  bool isAnswered_ = false;  // the player has chosen the video
  Turn showing_;
};

}  // namespace game
