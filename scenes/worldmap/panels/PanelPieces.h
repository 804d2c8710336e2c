#pragma once
#include <string>

#include "game/Game.h"
#include "game/meta/worldmap/WorldV3CountryModel.h"
#include "scenes/kit/Kit.h"

// What several panels of the world map show.
namespace scenes {

std::string CountryName(const game::WorldV3CountryModel& country);  // in the player's language
std::string CountryFlag(const game::WorldV3CountryModel& country);  // a sprite
std::string Countdown(double seconds);                              // "00:59:58"

// A flag with an edge that is seen on white, too.
engine::Picture& AddCountryFlag(engine::Rect& parent, const engine::Layout& layout);
// A coloured pill with a picture in front of its text, like "+50 / HOUR".
engine::Label& AddPill(engine::Rect& parent, const std::string& name, const engine::Layout& layout,
                       const engine::Hue& hue, const std::string& sprite);

}  // namespace scenes
