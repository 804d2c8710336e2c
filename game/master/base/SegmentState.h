#pragma once

namespace game {

// The current state of a building on the player's island.
struct SegmentState {
  int level = 0, damage = 0, top = 0;  // `damage`: destroyed levels; `top`: the highest level
  int price = 0;                       // of the repair or the next level; 0 if complete

  bool IsComplete() const { return damage == 0 && level >= top; }
  static SegmentState At(int segmentIndex);
};

}  // namespace game
