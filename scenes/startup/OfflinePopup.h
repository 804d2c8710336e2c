#pragma once

namespace engine {
class GameObject;
}
namespace game {
class PlaneModeController;
}

namespace scenes {

// Covers the screen until the device is online, when the gate says so.
void AddOfflinePopup(engine::GameObject& popup, game::PlaneModeController& gate);

}  // namespace scenes
