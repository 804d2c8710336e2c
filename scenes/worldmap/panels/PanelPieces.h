#pragma once
#include <string>

#include "game/Game.h"
#include "scenes/kit/Kit.h"

// What several panels of the world map show.
namespace scenes {

// A flag with an edge that is seen on white, too.
engine::Picture& AddCountryFlag(engine::Rect& parent, const engine::Layout& layout);
// A coloured pill with a picture in front of its text, like "+50 / HOUR".
engine::Label& AddPill(engine::Rect& parent, const std::string& name, const engine::Layout& layout,
                       const engine::Hue& hue, const std::string& sprite);

// What the player has, at the top of the map.
class WorldV3HeaderView : public engine::Component {
 public:
  void SetEnabled(bool isEnabled);
};

// While the object is shown, no finger moves the map behind it.
void HoldMapBehind(engine::GameObject& cover);

}  // namespace scenes
