#include "game/master/ui/GSUIPanel.h"

#include "engine/scene/GameObject.h"
#include "game/master/bus/GSEvents.h"
#include "game/ui/LocalizationManager.h"

namespace game {

void GSUIPanelController::Send(const char* channel, const char* action, const std::string& parameter) {
  GSEvents::Tower().TriggerEvent(channel, action, parameter);
}

Ref<GameObject> GSUIPanelController::GetCollectorTarget(const std::string& key) const {
  const std::string wanted = LocalizationManager::Capitals(key);
  for (const CollectorTarget& place : _collectorTargets) {
    if (LocalizationManager::Capitals(place.key) == wanted) return place.target;
  }
  return nullptr;
}

}  // namespace game
