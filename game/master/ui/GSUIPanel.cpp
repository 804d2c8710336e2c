#include "game/master/ui/GSUIPanel.h"

#include "engine/scene/GameObject.h"
#include "game/master/bus/GSEvents.h"
#include "game/texts/LocalizationManager.h"

namespace game {

void GSUIPanelController::Send(const char* channel, const char* action, const std::string& parameter) {
  GSEvents::Tower().TriggerEvent(channel, action, parameter);
}

Ref<GameObject> GSUIPanelController::GetCollectorTarget(const std::string& key) const {
  const std::string wanted = LocalizationManager::Capitals(key);
  Ref<GameObject> hidden;
  for (const CollectorTarget& place : collectorTargets) {
    if (LocalizationManager::Capitals(place.key) != wanted) continue;
    if (place.target && place.target->IsActiveInScene()) return place.target;
    if (!hidden) hidden = place.target;
  }
  return hidden;
}

}  // namespace game
