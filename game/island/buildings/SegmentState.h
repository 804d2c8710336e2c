#pragma once

namespace game {

// The current state of a building on the player's island.
struct SegmentState {
  // `damage`: how many levels rivals have destroyed; `level` still includes them. `top`: the highest level.
  int level = 0, damage = 0, top = 0;
  int price = 0;  // of the repair or the next level; 0 if complete

  bool IsComplete() const { return damage == 0 && level >= top; }
  static SegmentState At(int segmentIndex);
};

}  // namespace game
