#pragma once

namespace game {

// A building of the player's island as it is now.
struct SegmentState {
  int level = 0, damage = 0, top = 0;
  int price = 0;  // of its repair or next level; 0 when it is complete

  bool IsComplete() const { return damage == 0 && level >= top; }
  static SegmentState At(int segmentIndex);
};

}  // namespace game
