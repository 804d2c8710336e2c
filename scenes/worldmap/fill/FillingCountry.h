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

// The home screen and the fill screen compute the place and size of the country from these two. On high screens, both
// show it at the same place.
constexpr float leastHomeHeight = 2100;  // on lower screens, the buttons would cover the country
float RoomForCountry();                  // by how much the screen is higher than `leastHomeHeight`, from 0 to 300

// The country that the player fills, on any screen; optionally with gifts on its coast.
game::WorldV3CountryFillView& AddFillingCountry(engine::Rect& parent, const engine::Layout& layout, bool hasGifts);
// The label with the filled share. It points at the country from below, where the filled part ends.
game::WorldV3CountryFillIndicatorView& AddFillIndicator(engine::Rect& country);
engine::TextStyle ShareStyle(float size);  // for the filled share

}  // namespace scenes
