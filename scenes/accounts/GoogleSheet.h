#pragma once

namespace engine {
class Scene;
}

namespace scenes {

// The account chooser of the simulated Google Sign-In, above everything. Phones have their own.
void AddGoogleSheet(engine::Scene& scene);

}  // namespace scenes
