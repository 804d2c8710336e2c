#pragma once
#include <string>

#include "game/common/Game.h"
#include "scenes/kit/Kit.h"

// Parts that several panels of the world map share.
namespace scenes {

// A flag with an edge that is also visible on white.
engine::Picture& AddCountryFlag(engine::Rect& parent, const engine::Layout& layout);
// A coloured pill with a picture in front of its text, like "+50 / HOUR".
engine::Label& AddPill(engine::Rect& parent, const std::string& name, const engine::Layout& layout,
                       const engine::Hue& hue, const std::string& sprite);

// Shows or hides the player's balances at the top of the map.
class WorldV3HeaderView : public engine::Component {
 public:
  void SetEnabled(bool isEnabled);
};

// Blocks dragging of the map behind the object while the object is shown.
void HoldMapBehind(engine::GameObject& cover);

}  // namespace scenes
