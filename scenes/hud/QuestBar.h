#pragma once

namespace engine {
class Rect;
}

namespace scenes {

// Shown in levels that the player plays for a country quest.
void AddQuestBar(engine::Rect& hud);

}  // namespace scenes
