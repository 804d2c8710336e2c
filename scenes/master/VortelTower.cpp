// The scene of the second mode: the tower in the middle, the shop to its left, the island to its right.
#include "base/Routine.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/master/VortelMaster.h"
#include "game/master/base/VortelBase.h"
#include "game/master/data/RaidController.h"
#include "game/master/run/CoreEventHandler.h"
#include "game/master/run/VortelMasterCore.h"
#include "scenes/master/Templates.h"
#include "scenes/master/base/Island.h"
#include "scenes/master/base/IslandPanels.h"
#include "scenes/master/panels/MasterPanels.h"
#include "scenes/master/run/Run.h"
#include "scenes/master/ui/MasterCanvas.h"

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
