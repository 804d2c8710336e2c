#pragma once
#include "base/Turn.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/kits/View.h"

namespace game {
class Confetti;

// The offer to go on after a failure: a video revives, or the player starts again. Every Show begins with the look that
// an author gave it, and always leaves a way on.
class ReviveViewSimple : public View<ReviveViewSimple> {
 public:
  Ref<GameObject> m_continuePanel, m_heartPanel;
  Ref<Transform> m_heart;  // beats while the offer stands
  Ref<Picture> m_heartFill;
  Ref<Label> m_timerText;
  Ref<Button> m_reviveButton, m_noThanksButton;
  Ref<GameObject> m_lostPanel;  // when nothing can be offered
  Ref<Label> m_lostTitle;       // names the level
  Ref<Button> m_againButton;
  Ref<GameObject> m_nextPanel;  // after a new best score without an end
  Ref<Label> m_highScoreText;
  Ref<Button> m_nextButton;
  Ref<Confetti> m_confettiExplosion;
  bool m_isTimerLimited = false;  // the offer ends after a countdown

  void Show() override;

 private:
  void OnCreated() override;
  void OnDisabled() override;

  void ShowPanel(bool offers);
  void ShowRevive();
  void StartCountdown();
  void OnReviveFinishedTimer();
  void OnReviveButton();
  void OnNoThanksButton();
  void RestartGame();
  void BringIn(Button& button, float delay, float seconds, std::function<void()> then = {});
  void ShowSeconds(float left);

  Playback mTimerTween_, heartBeat_;
  Turn showing_;
};

}  // namespace game
