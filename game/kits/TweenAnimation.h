#pragma once
#include <functional>
#include <vector>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// Moves something of its object from a beginning to an end and back, as its author describes. While the object is
// inactive, it stands still.
class TweenAnimation : public Component {
 public:
  float duration = 1;  // of one cycle
  int loops = 1;       // below 0: endless
  float speed = 1;
  Ease ease = Ease::OutQuad;
  bool inRealTime = false;                   // goes on while the game is paused
  std::function<void(float progress)> show;  // 0: the beginning, 1: the end of a cycle

  void DOPlay() { direction_ = 1; }  // both from where it is
  void DOPlayBackwards() { direction_ = -1; }
  void DORestart();
  void DORewind();    // to the beginning, and stands still
  void DOComplete();  // to the end; an endless one just stops

  // Shows its object and plays, or plays backwards and hides it after one cycle; reversed, the other way round. An
  // endless one is hidden at once. Whoever shows it again is not disturbed by an earlier call.
  void SetActiveAnimated(bool state, bool reversed = false);

 private:
  void OnFrame() override;
  void Show(float cycles);

  float cycles_ = 0;  // that lie behind it
  int direction_ = 0;
  Playback hiding_;
};

// The same for all that are there; absent ones are left out.
using TweenAnimations = std::vector<Ref<TweenAnimation>>;
void SetActive(const TweenAnimations& animations, bool state);  // their objects
void SetActiveAnimated(const TweenAnimations& animations, bool state, bool reversed = false);
void RestartInRealTime(const TweenAnimations& animations);  // those that are awake, also while the game is paused
void DORewind(const TweenAnimations& animations);

// These need all of them to be there.
void DORestart(const TweenAnimations& animations);
void DOPlay(const TweenAnimations& animations);
void DOComplete(const TweenAnimations& animations);

}  // namespace game
