#pragma once
#include <array>
#include <optional>

#include "engine/physics/Casts.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// Plays the tower by itself: turns the view until the ball is above the nearest gap. Used by tests and debug screens;
// in a level, the key P switches it on.
class AutoPlayer : public KnownFromStart<AutoPlayer> {
 public:
  bool autoPlayActive = false;
  // A gap must be free of rings down to this distance below the ball.
  float raycastDistance = 11;
  float autoRotSpeed = 720;  // degrees per second
  float castRadius = 0.5f;
  // Collects letters and keys first. Avoids landing beside danger. Does not turn past a narrow gap, even if a frame
  // takes long. Waits while a popup covers the tower.
  bool isCareful = false;

  void ToggleAutoPlay();

 protected:
  void OnCreated() override;
  void OnFrame() override;

 private:
  bool IsStuck();  // true if the ball stays on one ring for too long; call in each frame
  static bool IsBesideRing();
  // The following functions return steps of 1/128 turn, in the shorter direction.

  // To a pick-up, or to safe ground while the ball falls. Empty if no pick-up is near.
  std::optional<int> StepsToPickUp();
  // To the nearest place where the ball can bounce; with `isDeadly`, to the nearest deadly piece.
  std::optional<int> StepsToGround(bool isDeadly) const;
  int StepsToGap() const;    // 0 if the ball is above a gap, or if there is no gap
  int StepsIntoGap() const;  // to the middle of the gap below the ball
  float DegreesToMiddleOfGap() const;
  bool HitsPlatform(int step) const;
  engine::Hit CastBelow(int step, float distance) const;
  bool WouldLandOnDanger(int way) const;  // `way` is 1 or -1

  int ring_ = -1;  // the ring below the ball
  double ringSince_ = 0;
  struct Fetching {
    Ref<Component> pickUp;
    double since = 0;
  };
  std::array<Fetching, 2> fetching_;  // the letter and the key that are being collected
};

}  // namespace game
