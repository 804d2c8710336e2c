#pragma once

namespace engine {
class Scene;
}

namespace scenes {

// The sheet of the simulated Google Sign-In, over everything: who wants to play? A phone brings its own.
void AddGoogleSheet(engine::Scene& scene);

}  // namespace scenes
