#pragma once

namespace engine {
class GameObject;
}
namespace game {
class PlaneModeController;
}

namespace scenes {

// Covers the screen until the device is online, if `gate` requires that.
void AddOfflinePopup(engine::GameObject& popup, game::PlaneModeController& gate);

}  // namespace scenes
