#pragma once
#include "game/common/Game.h"
#include "game/parts/widgets/HastyTaps.h"

namespace game {

// Ignores taps that repeat the tap with which the player has left the home screen or a level: with a second tap on
// NEXT, the player does not want the tab that the next level has there. HastyTaps judges whether a tap is repeated.
// Other taps and all drags take effect at once. Belongs on the object of SceneLoader. Popups have a TapGuard instead.
class RepeatedTaps : public Component {
 public:
  void ScreenLeaves();   // call when the player leaves the home screen or a level
  void ScreenAppears();  // call when the next screen is visible

  // True while the present touch may still become a repeated tap: the finger has hardly moved, and has only just come
  // down.
  bool IsTapping() const;

 protected:
  void OnCreated() override;

 private:
  void Watch();

  HastyTaps taps_;
  bool isWatching_ = false;  // false after the first tap that is meant for the new screen
  // The last tap.
  Vec2 pixel_;
  double time_ = 0;
  bool isRepeated_ = false;
};

}  // namespace game
