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

// The home screen scales the country down on screens that are lower than this, so that the buttons do not cover it.
constexpr float leastHomeHeight = 2100;
// Returns by how much the screen is higher than `leastHomeHeight`, from 0 to 300. On high screens, the home screen and
// the fill screen compute the place and size of the country from this value, so both show it at the same place.
float RoomForCountry();

// The country that the player fills, on any screen; optionally with gifts on its coast.
game::WorldV3CountryFillView& AddFillingCountry(engine::Rect& parent, const engine::Layout& layout, bool hasGifts);
// The label with the filled share. It points at the country from below, where the filled part ends.
game::WorldV3CountryFillIndicatorView& AddFillIndicator(engine::Rect& country);
engine::TextStyle ShareStyle(float size);  // for the filled share

}  // namespace scenes
