#pragma once

namespace engine {
class Rect;
struct Layout;
struct TextStyle;
}  // namespace engine
namespace game {
class WorldV3CountryFillIndicatorView;
class WorldV3CountryFillView;
}  // namespace game

namespace scenes {

// At home and while it fills, a country has the same place and size on high screens.
constexpr float leastHomeHeight = 2100;  // the country stays above the buttons
float RoomForCountry();                  // what a high screen has beyond that

// The country that the player fills, on any screen; with gifts on its coast or without.
game::WorldV3CountryFillView& AddFillingCountry(engine::Rect& parent, const engine::Layout& layout, bool hasGifts);
// Hangs below its lower coast, where the colour ends.
game::WorldV3CountryFillIndicatorView& AddFillIndicator(engine::Rect& country);
engine::TextStyle ShareStyle(float size);  // of how much is filled

}  // namespace scenes
