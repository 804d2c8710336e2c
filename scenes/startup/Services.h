#pragma once

namespace engine {
class Scene;
}

namespace scenes {

// Objects that live as long as the program: configuration, sounds, adverts, saves, and the popup for a lost connection.
void AddServices(engine::Scene& scene);

}  // namespace scenes
