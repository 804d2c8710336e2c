#pragma once
#include "engine/ui/Group.h"

namespace game {

// Says whether a screen that has just appeared may react to taps. The first ones were meant for what was there before:
// whoever shows the screen calls Begin, calls Update in each frame, and ignores taps while IsHolding.
class TapGuard {
 public:
  // What the player needs to see a screen that has opened by itself, and one that the pressed button was there for.
  static constexpr double unexpected = 1, expected = 0.45;

  // The guard holds for `seconds` from the first picture of the screen on. Each tap meanwhile shows that the player is
  // not looking yet: after it the guard holds for at least 0.6 times `seconds`, but never beyond 3 times in all.
  void Begin(double seconds);
  void Update();
  bool IsHolding() const { return holding_; }

 private:
  bool holding_ = false;
  double seconds_ = 0, begun_ = 0;
  double end_ = 0, latestEnd_ = 0;  // 0 until the first picture has been drawn
};

// Holds the controls of a screen that is no popup of PopupManager: they ignore taps while a guard holds, which begins
// each time that the object is switched on.
class GuardedGroup : public engine::Group {
 public:
  void Guard();  // for a screen that comes in another way

 private:
  void OnEnabled() override { Guard(); }
  void OnFrame() override;
  TapGuard guard_;
};

}  // namespace game
