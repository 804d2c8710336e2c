#pragma once
#include <functional>
#include <vector>

#include "game/world/state/WorldV3StateModel.h"

namespace game {

using WorldV3Countries = std::vector<const WorldV3CountryModel*>;

// Returns up to ten countries that can be taken: those beside `start`, the nearest first. If these are fewer than
// three, searches on from neighbour to neighbour, and the order is only roughly by distance.
WorldV3Countries GetPickableCountries(const WorldV3CountryModel& start,
                                      const std::function<bool(const WorldV3CountryModel&)>& isPickable);
// Starts at the player's latest country. If nothing can be taken from there, tries the earlier countries in turn.
WorldV3Countries GetPickableCountries(const WorldV3PlayerModel& player,
                                      const std::function<bool(const WorldV3CountryModel&)>& isPickable);

}  // namespace game
