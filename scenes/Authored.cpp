#include "scenes/Authored.h"

#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "scenes/Popups.h"
#include "scenes/home/sagamap/SagaMapTemplates.h"
#include "scenes/island/IslandTemplates.h"
#include "scenes/run/RunTemplates.h"
#include "scenes/run/ball/BallLooks.h"
#include "scenes/run/finish/FinishTemplates.h"
#include "scenes/run/finish/LevelEndTuning.h"
#include "scenes/run/navbarandclouds/NavBarTemplates.h"
#include "scenes/startup/StartupTemplates.h"
#include "scenes/world/WorldTemplates.h"

namespace scenes {

void AddAll() {
  engine::Scenes list;
  engine::Templates templates;
  AddBallTemplates(templates);
  AddBonusEndTemplates(templates);
  AddLevelEndEffects(templates);
  AddGameplay(list, templates);
  AddStartup(list);
  AddMapScene(list);
  AddMasterMode(list, templates);
  AddNavBarScene(list);
  AddPopups(templates);
  AddFullMapTemplate(templates);
}

}  // namespace scenes
