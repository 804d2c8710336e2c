#pragma once
#include "engine/ui/Rect.h"
#include "game/run/missions/SingularMissionProgressView.h"

namespace scenes {

// Adds the row that shows the small mission and its progress.
game::SingularMissionProgressView& AddMissionWidget(engine::Rect& parent, const engine::Layout& layout);

}  // namespace scenes
