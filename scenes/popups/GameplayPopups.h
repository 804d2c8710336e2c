#pragma once

namespace engine {
class GameObject;
}

namespace scenes {

// The steps after a run, with their popups.
void AddLevelEnd(engine::GameObject& managers);

}  // namespace scenes
