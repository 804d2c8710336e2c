#pragma once

namespace engine {
class Rect;
struct Layout;
struct TextStyle;
}  // namespace engine
namespace game {
class WorldV3CountryFillView;
}

namespace scenes {

// The country that the player fills, on any screen; with gifts on its coast or without.
game::WorldV3CountryFillView& AddFillingCountry(engine::Rect& parent, const engine::Layout& layout, bool hasGifts);
engine::TextStyle ShareStyle(float size);  // of how much is filled

}  // namespace scenes
