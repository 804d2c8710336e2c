#pragma once

namespace game {

// Whether the room with the chests belongs to the present level.
class ChestRoomAdapter {
 public:
  static bool IsInAB() { return false; }
};

}  // namespace game
