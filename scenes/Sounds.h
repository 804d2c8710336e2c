#pragma once

namespace engine {
class GameObject;
}

namespace scenes {

// Adds the manager that plays all sound effects, with its lists: the default one, a quiet one, one without the ball's
// bounce, and one without a musical scale. Each effect plays the clip of its name in assets/sounds.
void AddSounds(engine::GameObject& object);

}  // namespace scenes
