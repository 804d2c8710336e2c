#pragma once
#include <optional>

#include "engine/ui/Group.h"

namespace game {

// Tells a screen that has just appeared to ignore taps that were meant for the screen before. Call Begin when the
// screen is shown and Update in each frame. Ignore taps while IsHolding.
//
// While the guard holds, a tap is meant for the screen before if it comes sooner than the player can react to the new
// screen, or if it repeats the last tap: at the same place, within 0.75 s. The first tap that is meant for the new
// screen ends the guard. This tap already reaches the controls if Interface::BeforePress also calls Update.
class TapGuard {
 public:
  // Seconds for a screen that opens by itself, and for a screen that the player opened with a button.
  static constexpr double unexpected = 1, expected = 0.45;
  static constexpr double toReact = 0.4;  // seconds from the first picture of a screen to the first tap meant for it

  // Holds for `seconds` after the first drawn picture of the screen. An ignored tap extends that to at least 0.6 *
  // `seconds` after the tap, and at most 3 * `seconds` in all. `reaction` is for taps elsewhere than the last one: set
  // it to 0 for controls that the player knows and expects here.
  void Begin(double seconds, double reaction = TapGuard::toReact);
  void Update();
  bool IsHolding() const { return holding_; }

 private:
  struct Tap {
    base::Vec2 pixel;
    double time = 0;
  };
  bool IsHasty(const Tap& tap) const;

  bool holding_ = false;
  double seconds_ = 0, reaction_ = 0, begun_ = 0;
  double shown_ = 0, end_ = 0;  // 0 until the first picture is drawn
  Tap last_;                    // the last touch before the screen appeared, or the last ignored tap
};

// For a screen that is no popup of PopupManager: its controls ignore taps while a guard holds. The guard begins each
// time the object is enabled.
class GuardedGroup : public engine::Group {
 public:
  // How long the guard holds, as in TapGuard::Begin. Unset: `expected` if a button enables the object, or else
  // `unexpected`. Set it if that button lies where this object appears.
  std::optional<double> seconds;
  double reaction = TapGuard::toReact;  // as in TapGuard::Begin

  void Guard();  // call it if the screen appears without being enabled

 private:
  void OnCreated() override;
  void OnEnabled() override { Guard(); }
  void OnFrame() override { Watch(); }
  void Watch();
  TapGuard guard_;
};

}  // namespace game
