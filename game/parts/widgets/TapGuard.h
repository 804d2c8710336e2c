#pragma once
#include <optional>

#include "engine/ui/Group.h"
#include "game/parts/widgets/HastyTaps.h"

namespace game {

// Tells a screen that has just appeared to ignore hasty taps (see HastyTaps). Call Begin when the screen is shown and
// Update in each frame. Ignore taps while IsHolding. The first tap that is meant for the new screen ends the guard.
// This tap already reaches the controls if Interface::BeforePress also calls Update.
class TapGuard {
 public:
  // Seconds for a screen that opens by itself, and for a screen that the player opened with a button.
  static constexpr double unexpected = 1, expected = 0.45;

  // Holds for `seconds` after the first drawn picture of the screen. An ignored tap extends that to at least 0.6 *
  // `seconds` after the tap, and at most 3 * `seconds` in all. Set the `reaction` in `rules` to 0 for controls that the
  // player knows and expects here.
  void Begin(double seconds, const HastyTaps::Rules& rules = {});
  void Update();
  bool IsHolding() const { return holding_; }

 private:
  HastyTaps taps_;
  bool holding_ = false;
  double seconds_ = 0, begun_ = 0;
  double end_ = 0, latestEnd_ = 0;  // 0 until the first picture is drawn
};

// For a screen that is no popup of PopupManager: its controls ignore taps while a guard holds. The guard begins each
// time the object is enabled.
class GuardedGroup : public engine::Group {
 public:
  // How long the guard holds, as in TapGuard::Begin. Unset: `expected` if a button enables the object, or else
  // `unexpected`. Set it if that button lies where this object appears.
  std::optional<double> seconds;
  HastyTaps::Rules rules;

  void Guard();  // call it if the screen appears without being enabled

 private:
  void OnCreated() override;
  void OnEnabled() override { Guard(); }
  void OnFrame() override { Watch(); }
  void Watch();
  TapGuard guard_;
};

}  // namespace game
