#pragma once

namespace engine {
class Scene;
}

namespace scenes {

// The panel that announces an interstitial.
void AddBreakPanel(engine::Scene& scene);

}  // namespace scenes
