#pragma once
#include <optional>

#include "base/Turn.h"
#include "engine/tween/Tween.h"
#include "engine/ui/TextBlock.h"
#include "game/Game.h"
#include "game/kits/Window.h"

namespace game {
class Confetti;

// The offer to go on after a failure: a video revives, or the player starts again. Every Show resets the look to that
// of the scene. Members may be null: a way on remains.
class ReviveViewSimple : public Window {
 public:
  Ref<GameObject> offerPanel;  // contains the whole offer
  Ref<GameObject> heartPanel;
  Ref<GameObject> continuePanel;     // asks whether to go on
  Ref<GameObject> normalScorePanel;  // replaces it in the endless tower
  Ref<Label> normalScoreText;
  Ref<Transform> heart;  // beats during the offer
  Ref<Picture> heartFill;
  Ref<Label> timerText, reviveText;
  // Styles of heart and revive button after the offer has ended.
  std::optional<TextStyle> heartGreyStyle, reviveGreyStyle;
  Ref<GameObject> rvEnabled, rvDisabled;  // shown if a video is ready, or not
  Ref<Button> reviveButton, noThanksButton;
  Ref<GameObject> lostPanel;  // shown if nothing can be offered, or no longer
  Ref<Label> lostTitle;       // shows the level's name
  Ref<Button> againButton;
  Ref<Label> againText;
  Ref<GameObject> nextPanel;       // shown after a new best score in the endless tower
  Ref<GameObject> highScorePanel;  // if it is not part of nextPanel
  Ref<Label> highScoreText;
  Ref<Button> nextButton;
  Ref<Confetti> confettiExplosion, confettiRain;
  bool isTimerLimited = false;  // the offer ends after a countdown
  bool answersAtOnce = false;   // buttons react at once, not only when they have grown

  void Show() override;
  void Hide() override;  // for a view outside a popup

 private:
  void OnCreated() override;

  void ShowPanel(bool offers);
  void ShowRevive();
  void StartCountdown();
  void EndOffer();
  void OnReviveFinishedTimer();
  void OnReviveButton();
  void OnNoThanksButton();
  void RestartGame();
  static void PrepareRestart();  // saves the progress of the level or mission
  static std::optional<float> ProgressForCountry();
  void BringIn(Button& button, float delay, float seconds, std::function<void()> then = {});
  void ShowHeart(float left);  // in seconds
  void ShowWhetherOver(bool isOver);
  void ShowSeconds(float left);
  void Leave();

  Playback timerTween_;
  Vec3 heartScale_ = {1, 1, 1};  // as set in the scene, like the styles
  TextStyle timerStyle_, reviveStyle_;
  bool isAnswered_ = false;  // the player has asked for the video
  Turn showing_;
};

}  // namespace game
