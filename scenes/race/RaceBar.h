#pragma once
#include "game/Game.h"

namespace engine {
struct Layout;
}
namespace game {
class RaceModeRaceProgressUI;
}

namespace scenes {

inline constexpr base::Vec2 raceBarSize = {214, 756};

// How a race stands: an upright track of five levels with the player on it and the rivals beside it.
game::RaceModeRaceProgressUI& AddRaceBar(engine::Rect& parent, const engine::Layout& layout);

}  // namespace scenes
