#pragma once

namespace engine {
class GameObject;
}

namespace scenes {

// Quiet background sounds: surf at home, wind in the tower. The second mode has music instead.
void AddAmbience(engine::GameObject& parent);

}  // namespace scenes
