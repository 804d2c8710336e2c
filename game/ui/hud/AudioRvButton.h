#pragma once
#include "game/Game.h"

namespace game {
enum class GamePhase;

// Offers an extra life for a video. The button comes when the player starts again after a failure, and goes after a few
// seconds.
class AudioRvButton : public Component {
 public:
  static constexpr float DURATION_SHOWN = 5;  // seconds

  // ---- each may be missing ----
  Ref<Button> button;
  Ref<Picture> timerImage;       // shrinks with the time that is left
  Ref<GameObject> buttonObject;  // all of the button
  Ref<GameObject> reviveInfo;    // there while the player has an extra life

  void ShowButton();  // once in a scene
  void HideButton();
  static void ResetSession() { hasFailed = isOwed = false; }

 private:
  void OnCreated() override;
  void OnFrame() override;
  void OnRestart() { hasFailed = true; }
  void OnPhaseChanged(GamePhase previous, GamePhase phase);
  void OnClicked();
  void PayLife(GamePhase phase);
  void ShowAgain();

  inline static bool hasFailed = false;  // in the attempt before; its scene may be gone
  inline static bool isOwed = false;     // a life, when the video came after the fall
  float timeSinceStarted_ = -1;          // until it is shown
};

}  // namespace game
