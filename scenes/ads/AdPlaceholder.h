#pragma once

namespace engine {
class Scene;
}

namespace scenes {

// Shows simulated adverts: a few seconds over everything, which can be watched or closed, and a banner at the bottom.
void AddAdPlaceholder(engine::Scene& scene);

}  // namespace scenes
