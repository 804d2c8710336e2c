#pragma once

namespace engine {
class GameObject;
}

namespace scenes {

// The panel that announces an interstitial, on a canvas of its own.
void AddBreakPanel(engine::GameObject& object);

}  // namespace scenes
