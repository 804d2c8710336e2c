#pragma once

namespace engine {
class Rect;
}

namespace scenes {

// Adds the bar with the player's progress in a country quest. Visible in levels that count for the quest.
void AddQuestBar(engine::Rect& hud);

}  // namespace scenes
