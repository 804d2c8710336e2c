#pragma once
#include <optional>

#include "base/Turn.h"
#include "engine/tween/Tween.h"
#include "engine/ui/TextBlock.h"
#include "game/Game.h"
#include "game/kits/Window.h"

namespace game {
class Confetti;

// The offer to go on after a failure: a video revives, or the player starts again. Every Show begins with the look that
// an author gave it, and always leaves a way on, also where he left something out.
class ReviveViewSimple : public Window {
 public:
  Ref<GameObject> offerPanel;  // all of the offer
  Ref<GameObject> heartPanel;
  Ref<GameObject> continuePanel;     // asks whether to go on
  Ref<GameObject> normalScorePanel;  // stands in its place in the tower without an end
  Ref<Label> normalScoreText;
  Ref<Transform> heart;  // beats while the offer stands
  Ref<Picture> heartFill;
  Ref<Label> timerText, reviveText;
  std::optional<TextStyle> heartGreyStyle, reviveGreyStyle;  // of these two, when the offer has ended
  Ref<GameObject> rvEnabled, rvDisabled;                     // signs that there is a video, or none
  Ref<Button> reviveButton, noThanksButton;
  Ref<GameObject> lostPanel;  // when nothing can be offered, or no longer
  Ref<Label> lostTitle;       // names the level
  Ref<Button> againButton;
  Ref<Label> againText;
  Ref<GameObject> nextPanel;       // after a new best score without an end
  Ref<GameObject> highScorePanel;  // where it does not lie in the one for what is next
  Ref<Label> highScoreText;
  Ref<Button> nextButton;
  Ref<Confetti> confettiExplosion, confettiRain;
  bool isTimerLimited = false;  // the offer ends after a countdown
  bool answersAtOnce = false;   // its buttons, and not only when they have grown

  void Show() override;
  void Hide() override;  // where it lies in no popup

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
  static void PrepareRestart();  // what was done of the level, or the mission, is not lost
  static std::optional<float> ProgressForCountry();
  void BringIn(Button& button, float delay, float seconds, std::function<void()> then = {});
  void ShowHeart(float left);  // in seconds
  void ShowWhetherOver(bool isOver);
  void ShowSeconds(float left);
  void Leave();

  Playback timerTween_;
  Vec3 heartScale_ = {1, 1, 1};  // this and the styles are those of the author
  TextStyle timerStyle_, reviveStyle_;
  bool isAnswered_ = false;  // the video is on its way
  Turn showing_;
};

}  // namespace game
