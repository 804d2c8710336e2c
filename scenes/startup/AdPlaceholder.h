#pragma once

namespace engine {
class Scene;
}

namespace scenes {

// Shows the adverts of a development build: a few seconds that can be watched or closed, while the game stands still.
void AddAdPlaceholder(engine::Scene& scene);

}  // namespace scenes
