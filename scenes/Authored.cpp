#include "scenes/Authored.h"

#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "scenes/home/navbar/Templates.h"
#include "scenes/home/sagamap/Templates.h"
#include "scenes/island/Templates.h"
#include "scenes/popups/Popups.h"
#include "scenes/run/Templates.h"
#include "scenes/run/ball/BallLooks.h"
#include "scenes/run/finish/LevelEndTuning.h"
#include "scenes/run/finish/Templates.h"
#include "scenes/startup/Templates.h"
#include "scenes/world/Templates.h"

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
