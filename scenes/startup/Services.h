#pragma once

namespace engine {
class Scene;
}

namespace scenes {

// What lives as long as the program: configuration, sounds, adverts, saves, and the popup of a lost connection.
void AddServices(engine::Scene& scene);

}  // namespace scenes
