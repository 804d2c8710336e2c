#pragma once

namespace game {

// Tells how many points a level adds to the player's country. A country is full when it has 100 points.
class FillPoints {
 public:
  // `percentage`: the completed part of the level. VortelWorldMapConfig says how many points it brings.
  static float GetActualProgress(float percentage);
};

}  // namespace game
