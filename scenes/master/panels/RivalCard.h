#pragma once
#include "engine/ui/Moulded.h"
#include "engine/ui/Rect.h"

namespace game {
class RaidNotificationPopup;
}

namespace scenes {

// A rival's face with his name and a text; a tap on it counts.
game::RaidNotificationPopup& AddRivalCard(engine::Rect& parent, const std::string& name, const engine::Layout& layout,
                                          const engine::Hue& hue);

}  // namespace scenes
