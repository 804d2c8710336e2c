#include "game/meta/worldmap/WorldV3MapController.h"

#include "base/Log.h"

namespace game {

void WorldV3MapController::Show(const WorldV3WorldOpenModel& openModel) {
  worldOpenModel = openModel;
  NotBuilt("the map of the world");
}
void WorldV3MapController::SetEnabled(bool) {}
void WorldV3MapController::HidePickIndicatorsExceptFor(const WorldV3CountryModel&) {}
void WorldV3MapController::AnimateHopSkinTo(const WorldV3CountryModel&) {}
Ref<GameObject> WorldV3MapController::PlayStartLevelTransition() { return nullptr; }

}  // namespace game
