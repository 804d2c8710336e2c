#pragma once
#include "game/common/Game.h"

namespace engine {
struct Layout;
}
namespace game {
class RaceModeRaceProgressUI;
}

namespace scenes {

inline constexpr base::Vec2 raceBarSize = {214, 756};

// A race's progress: a vertical track of four levels and the finish, with the player on it and the rivals beside it.
game::RaceModeRaceProgressUI& AddRaceBar(engine::Rect& parent, const engine::Layout& layout);
// The same at the left of a home screen, between the buttons at the top and the height `fromBelow` above the lower
// edge. `size` is its scale. It becomes smaller on low screens.
game::RaceModeRaceProgressUI& AddRaceBarOnHome(engine::Rect& screen, float size, float fromBelow);

}  // namespace scenes
