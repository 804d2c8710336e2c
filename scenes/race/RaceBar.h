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

// The progress of a race: a vertical track of five levels, with the player on it and the rivals beside it.
game::RaceModeRaceProgressUI& AddRaceBar(engine::Rect& parent, const engine::Layout& layout);
// The same at the left of a home screen, below the buttons and `fromBelow` above the lower edge. Shrinks on low
// screens.
game::RaceModeRaceProgressUI& AddRaceBarOnHome(engine::Rect& screen, float size, float fromBelow);

}  // namespace scenes
