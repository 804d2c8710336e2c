#pragma once
#include "engine/ui/Rect.h"
#include "game/meta/saga/missions/SingularMissionProgressView.h"
#include "game/meta/saga/missions/SingularMissionsConfiguration.h"

namespace scenes {

// Adds the row that shows the small mission and its progress.
game::SingularMissionProgressView& AddMissionWidget(engine::Rect& parent, const engine::Layout& layout);

game::SingularMissionsConfiguration& SmallMissions();

}  // namespace scenes
