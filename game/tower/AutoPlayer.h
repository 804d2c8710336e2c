#pragma once
#include <array>
#include <optional>

#include "engine/physics/Casts.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Plays the tower by itself: turns the view until the ball is over the nearest gap. For tests, debug screens and, in a
// level, the key P.
class AutoPlayer : public KnownFromStart<AutoPlayer> {
 public:
  bool autoPlayActive = false;
  float raycastDistance = 11;  // checks things on lower rings only when the ball has passed the rings above
  float autoRotSpeed = 720;    // degrees a second
  float castRadius = 0.5f;
  // Fetches letters and keys first, avoids landing beside danger and turning past a narrow gap in a long frame, and
  // waits while a popup covers the tower.
  bool isCareful = false;

  void ToggleAutoPlay();

 protected:
  void OnCreated() override;
  void OnFrame() override;

 private:
  bool IsStuck();  // on one ring; call in each frame
  static bool IsBesideRing();
  // In 1/128 turns, in the shorter direction.
  std::optional<int> StepsToPickUp();                     // empty if there is none to fetch
  std::optional<int> StepsToGround(bool isDeadly) const;  // to where the ball can bounce
  int StepsToGap() const;                                 // 0 above a gap, and if there is none
  int StepsIntoGap() const;                               // to the middle of the gap that the ball is above
  float DegreesToMiddleOfGap() const;
  bool HitsPlatform(int step) const;
  engine::Hit CastBelow(int step, float distance) const;
  bool WouldLandOnDanger(int way) const;  // 1 or -1

  int ring_ = -1;  // under the ball
  double ringSince_ = 0;
  struct Fetching {
    Ref<Component> pickUp;
    double since = 0;
  };
  std::array<Fetching, 2> fetching_;  // a letter and a key
};

}  // namespace game
