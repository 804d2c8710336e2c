#pragma once

namespace game {

// The direction in which a part of a ring turns. `Right` moves the side that faces the player to the right. The values
// are the signs of the angles.
enum class Direction { Right = -1, Left = 1 };

}  // namespace game
