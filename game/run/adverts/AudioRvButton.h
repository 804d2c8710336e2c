#pragma once
#include "game/common/Game.h"
#include "game/common/helpers/OfPlayer.h"

namespace game {
enum class GamePhase;

// Offers an extra life for a video before a level: the life saves the ball at the next failure. If a video is loaded,
// the button appears when the player starts again after a failure, and disappears after a few seconds. Bonus levels,
// which have no dangers, make no such offer: it comes in the level after them. The player cannot decline the offer,
// only ignore it. The offer to continue after a failure is another feature, see ReviveManager.
class AudioRvButton : public Component {
 public:
  static constexpr float DURATION_SHOWN = 5;  // seconds

  // ---- each may be null ----
  Ref<Button> button;
  Ref<Picture> timerImage;       // shrinks with the remaining time
  Ref<GameObject> buttonObject;  // the whole button
  Ref<GameObject> reviveInfo;    // active while the player has an extra life

  void ShowButton();  // has no effect if the button was shown before in this scene, which plays many levels
  void HideButton();

 private:
  void OnCreated() override;
  void OnFrame() override;
  void OnRestart() { hasFailed = true; }
  void OnPhaseChanged(GamePhase previous, GamePhase phase);
  void OnClicked();
  void PayLife(GamePhase phase);
  void ShowAgain();

  // True from a lost attempt until the next level that can make the offer. The scene of the attempt may be gone then.
  inline static OfPlayer<bool> hasFailed;
  // True if the player has watched the video, but the attempt was over by then: the next attempt gets the life.
  inline static OfPlayer<bool> isOwed;
  float timeSinceStarted_ = -1;  // negative until the button is shown
};

}  // namespace game
