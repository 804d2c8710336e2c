#pragma once
#include "game/Game.h"

namespace game {
enum class GamePhase;

// Offers an extra life for a video. The button comes once, when the player starts again after a failure, and goes after
// a few seconds.
class AudioRvButton : public Component {
 public:
  static constexpr float DURATION_SHOWN = 5;  // seconds

  Ref<Button> button;
  Ref<Picture> timerImage;       // shrinks with the time that is left
  Ref<GameObject> buttonObject;  // all of the button
  Ref<GameObject> reviveInfo;    // there while the player has an extra life

  void ShowButton();  // only the first time
  void HideButton();

 private:
  void OnCreated() override;
  void OnFrame() override;
  void OnRestart() { failedBefore = true; }
  void OnPhaseChanged(GamePhase previous, GamePhase phase);
  void OnClicked();

  bool failedBefore = false;
  float _timeSinceStarted = -1;  // until it is shown
};

}  // namespace game
