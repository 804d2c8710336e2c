// The scene of the second mode: the tower in the middle, the shop to its left, the island to its right.
#include "base/Routine.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/island/VortelMaster.h"
#include "game/island/buildings/VortelBase.h"
#include "game/island/fights/RaidController.h"
#include "game/island/rounds/CoreEventHandler.h"
#include "game/island/rounds/VortelMasterCore.h"
#include "scenes/island/IslandTemplates.h"
#include "scenes/island/MasterCanvas.h"
#include "scenes/island/buildings/Island.h"
#include "scenes/island/buildings/IslandPanels.h"
#include "scenes/island/panels/MasterPanels.h"
#include "scenes/island/rounds/RoundScene.h"

namespace scenes {
using namespace engine;

static base::Routine BuildVortelTower(Scene& scene) {
  game::VortelMasterCore& run = AddRun(scene);
  co_await Breathe();
  game::VortelBase& base = AddIsland(scene, *run.camera);
  co_await Breathe();
  AddMasterCanvas(scene);
  GameObject& object = scene.AddObject("Master");
  game::VortelMaster& master = object.Add<game::VortelMaster>();
  master.core = run;
  master.base = base;
  master.raidController = object.Add<game::RaidController>();
  object.Add<game::CoreEventHandler>().vortelMaster = master;
}

void AddMasterMode(Scenes& list, Templates& templates) {
  AddRunTemplates(templates);
  AddIslandTemplates(templates);
  AddIslandPanelTemplates(templates);
  AddMasterPanelTemplates(templates);
  AddMasterCanvasTemplates(templates);
  list.Add("VortelTower", BuildVortelTower);
}

}  // namespace scenes
