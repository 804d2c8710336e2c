#pragma once
#include <functional>
#include <vector>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// Animates a property of its object from a start value to an end value, or backwards. Stops while the object is
// inactive.
class TweenAnimation : public Component {
 public:
  float duration = 1;  // seconds for one cycle
  int loops = 1;       // negative: endless
  float speed = 1;
  Ease ease = Ease::OutQuad;
  bool inRealTime = false;                   // true: continues while the game is paused
  std::function<void(float progress)> show;  // sets the property; gets the eased progress of the cycle, 0 to 1

  void DOPlay() { direction_ = 1; }  // both directions continue from the current position
  void DOPlayBackwards() { direction_ = -1; }
  void DORestart();
  void DORewind();    // jumps to the start, and stops
  void DOComplete();  // jumps to the end; an endless animation only stops

  // True: activates the object and plays from the start. False: plays backwards from the current position and
  // deactivates the object after `duration` seconds; an endless animation is deactivated at once. `reversed` swaps only
  // the playing: true then plays backwards from the current position, and false plays from the start. A later call
  // overrides an earlier one.
  void SetActiveAnimated(bool state, bool reversed = false);

 private:
  void OnFrame() override;
  void Show(float cycles);

  float cycles_ = 0;  // completed cycles
  int direction_ = 0;
  Playback hiding_;
};

// The same functions for several animations. They ignore null entries.
using TweenAnimations = std::vector<Ref<TweenAnimation>>;
// Activates or deactivates the objects of the animations.
void SetActive(const TweenAnimations& animations, bool state);
void SetActiveAnimated(const TweenAnimations& animations, bool state, bool reversed = false);
// Restarts the active animations, which then also run while the game is paused.
void RestartInRealTime(const TweenAnimations& animations);
void DORewind(const TweenAnimations& animations);

// These functions throw if an entry is null.
void DORestart(const TweenAnimations& animations);
void DOPlay(const TweenAnimations& animations);
void DOComplete(const TweenAnimations& animations);

}  // namespace game
