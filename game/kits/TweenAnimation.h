#pragma once
#include <functional>
#include <vector>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// Animates a property of its object from a start to an end and back. Pauses while the object is inactive.
class TweenAnimation : public Component {
 public:
  float duration = 1;  // of one cycle
  int loops = 1;       // negative: endless
  float speed = 1;
  Ease ease = Ease::OutQuad;
  bool inRealTime = false;                   // goes on while the game is paused
  std::function<void(float progress)> show;  // 0: the beginning, 1: the end of a cycle

  void DOPlay() { direction_ = 1; }  // both continue from the current position
  void DOPlayBackwards() { direction_ = -1; }
  void DORestart();
  void DORewind();    // jumps to the start, and stops
  void DOComplete();  // jumps to the end; an endless one only stops

  // Shows the object and plays, or plays backwards and hides it after one cycle; `reversed` swaps the directions. An
  // endless one is hidden at once. A later call overrides an earlier one.
  void SetActiveAnimated(bool state, bool reversed = false);

 private:
  void OnFrame() override;
  void Show(float cycles);

  float cycles_ = 0;  // completed cycles
  int direction_ = 0;
  Playback hiding_;
};

// The same for several animations; null ones are skipped.
using TweenAnimations = std::vector<Ref<TweenAnimation>>;
void SetActive(const TweenAnimations& animations, bool state);  // their objects
void SetActiveAnimated(const TweenAnimations& animations, bool state, bool reversed = false);
// Restarts those that are awake, even while the game is paused.
void RestartInRealTime(const TweenAnimations& animations);
void DORewind(const TweenAnimations& animations);

// These throw if one of them is null.
void DORestart(const TweenAnimations& animations);
void DOPlay(const TweenAnimations& animations);
void DOComplete(const TweenAnimations& animations);

}  // namespace game
