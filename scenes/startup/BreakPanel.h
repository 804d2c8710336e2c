#pragma once

namespace engine {
class GameObject;
}

namespace scenes {

// Announces an interstitial advert, on a canvas of its own.
void AddBreakPanel(engine::GameObject& object);

}  // namespace scenes
