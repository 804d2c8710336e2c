#include "scenes/master/panels/MasterPanels.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/master/panels/PanelCloudController.h"
#include "scenes/master/base/IslandPanels.h"

namespace scenes {
using namespace game;

ObjectActivator& AddLooks(Component& thing, std::initializer_list<Look> looks) {
  auto& activator = thing.Object().Add<ObjectActivator>();
  for (const Look& look : looks) {
    activator._states.push_back({.name = look.name, .target = thing.Object(), .isVisible = look.isVisible});
  }
  return activator;
}

void AddMasterPanels(Rect& panels) {
  AddShopPanel(panels);
  AddStartPanel(panels);
  AddIslandPanels(panels);
  AddMenuPanel(panels);
  AddOpponentPanel(panels);
  AddPanelOf<GSUIPanelController>(panels, "PanelInGame");
  AddEventPanels(panels);
  AddCloudPanel(panels);
}

}  // namespace scenes
