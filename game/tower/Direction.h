#pragma once

namespace game {

// The direction in which parts of a ring turn.
enum class Direction { Right = -1, Left = 1 };

}  // namespace game
