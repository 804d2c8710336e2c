#pragma once

namespace engine {
class Rect;
}

namespace scenes {

// In levels that are played for a country quest.
void AddQuestBar(engine::Rect& hud);

}  // namespace scenes
