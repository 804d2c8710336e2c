#pragma once
#include <functional>
#include <vector>

#include "game/meta/worldmap/rules/WorldV3StateModel.h"

namespace game {

using WorldV3Countries = std::vector<const WorldV3CountryModel*>;

// Up to ten countries that may be taken from `start`, the nearest first. Looks further away when there are fewer than
// three beside it.
WorldV3Countries GetPickableCountries(const WorldV3CountryModel& start,
                                      const std::function<bool(const WorldV3CountryModel&)>& isPickable);
// The same from the player's countries: from the one that he took last which has any.
WorldV3Countries GetPickableCountries(const WorldV3PlayerModel& player,
                                      const std::function<bool(const WorldV3CountryModel&)>& isPickable);

}  // namespace game
