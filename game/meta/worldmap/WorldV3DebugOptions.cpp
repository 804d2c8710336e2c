#include "game/meta/worldmap/WorldV3DebugOptions.h"

#include "game/meta/worldmap/WorldV3SimulationController.h"

namespace game {

std::string WorldV3DebugOptions::Rows() {
  const auto world = WorldV3SimulationController::Instance();
  if (!world) return "";
  std::string rows;
  for (const WorldV3PlayerModel* rival : world->AllOpponents()) {
    rows += rival->playerName + "\r\n";
    for (const WorldV3CountryRef& country : rival->countries) rows += country->name + ", ";
    rows += "\n";
  }
  return rows;
}

}  // namespace game
