#pragma once

namespace engine {
class GameObject;
}

namespace scenes {

// Quiet air, so that no screen is dead silent: surf at home, wind in the tower. The second mode has music instead.
void AddAmbience(engine::GameObject& parent);

}  // namespace scenes
