#pragma once
#include "engine/ui/Moulded.h"
#include "engine/ui/Rect.h"

namespace game {
class RaidNotificationPopup;
}

namespace scenes {

// Shows a rival's face, name and a text. Can be tapped.
game::RaidNotificationPopup& AddRivalCard(engine::Rect& parent, const std::string& name, const engine::Layout& layout,
                                          const engine::Hue& hue);

}  // namespace scenes
