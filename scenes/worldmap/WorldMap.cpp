/*
 * Creates the two objects of the world map: one with its rules, and an inactive one for its
 * screens, which the scene loader receives. They are separate so that switching the screens off
 * leaves the rules active.
 */
#include "scenes/worldmap/WorldMap.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/flow/SceneLoader.h"
#include "game/meta/worldmap/WorldMapController.h"
#include "game/meta/worldmap/WorldV3ContinentSegmentationController.h"
#include "game/meta/worldmap/WorldV3Controller.h"
#include "game/meta/worldmap/WorldV3EconomyController.h"
#include "game/meta/worldmap/WorldV3QuestController.h"
#include "game/meta/worldmap/WorldV3SimulationController.h"

namespace scenes {
using namespace game;

void AddWorldMap(Scene& scene, SceneLoader& flow) {
  GameObject& rules = scene.AddObject("World rules");
  rules.Add<WorldV3SimulationController>();
  rules.Add<WorldV3ContinentSegmentationController>();
  rules.Add<WorldV3EconomyController>();
  rules.Add<WorldV3QuestController>();
  rules.Add<WorldV3Controller>();

  GameObject& view = scene.AddObject("World map");
  // Done before the controller is added, so the controller joins an object that is already
  // inactive.
  view.SetActive(false);
  view.Add<WorldMapController>();
  flow.worldMap = view;
}

}  // namespace scenes
