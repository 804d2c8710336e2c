#include "scenes/Authored.h"

#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "scenes/ball/BallLooks.h"
#include "scenes/bonusend/LevelEndTuning.h"
#include "scenes/bonusend/Templates.h"
#include "scenes/gameplay/Templates.h"
#include "scenes/map/Templates.h"
#include "scenes/master/Templates.h"
#include "scenes/navbar/Templates.h"
#include "scenes/popups/Popups.h"
#include "scenes/startup/Templates.h"
#include "scenes/worldmap/Templates.h"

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
