#pragma once
#include <optional>

#include "game/common/Game.h"

namespace game {

// Ignores taps that repeat the tap with which the player has left the home screen or a level: with a second tap on
// NEXT, the player does not want the tab that the next level has there. A tap is repeated if it comes soon after the
// last one, at the same place. Other taps and all drags take effect at once. Belongs on the object of SceneLoader.
// Popups have a TapGuard instead.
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
  struct Tap {
    Vec2 pixel;
    double time = -1e9;
  };
  void Watch();
  bool IsRepeated(const Tap& tap) const;

  Tap last_;
  bool isWatching_ = false;         // false after the first tap that is meant for the new screen
  std::optional<double> appeared_;  // time; unset during the change
  bool isRepeated_ = false;         // the last tap
};

}  // namespace game
