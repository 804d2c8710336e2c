#include "scenes/Authored.h"

#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "scenes/ball/BallLooks.h"
#include "scenes/bonusend/BonusEndStacks.h"
#include "scenes/bonusend/LevelEndTuning.h"
#include "scenes/gameplay/GameplayScene.h"
#include "scenes/map/MapScene.h"
#include "scenes/master/VortelTower.h"
#include "scenes/navbar/NavBarScene.h"
#include "scenes/popups/Popups.h"
#include "scenes/startup/Startup.h"
#include "scenes/worldmap/map/FullMap.h"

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
