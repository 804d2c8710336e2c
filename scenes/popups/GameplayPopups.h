#pragma once

namespace engine {
class GameObject;
}

namespace scenes {

// What leads on after a run, with the popups that it opens.
void AddLevelEnd(engine::GameObject& managers);

}  // namespace scenes
