/*
 * Looks up one rival by id among the simulation's opponents and builds a text with its name and
 * countries; without a simulation or a match it is empty.
 */
#include "game/world/WorldV3DebugOptions.h"

#include "game/world/rivals/WorldV3SimulationController.h"

namespace game {

std::string WorldV3DebugOptions::RowOf(int rivalId) {
  const auto world = WorldV3SimulationController::Instance();
  if (!world) return "";
  for (const WorldV3PlayerModel* rival : world->AllOpponents()) {
    if (rival->id != rivalId) continue;
    std::string row = rival->playerName + "\r\n";
    for (const WorldV3CountryRef& country : rival->countries) row += country->name + ", ";
    return row;
  }
  return "";
}

}  // namespace game
