#include "game/parts/islandcommands/GSUIPanel.h"

#include "base/Letters.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Rect.h"
#include "game/parts/islandcommands/GSEvents.h"

namespace game {

void GSUIPanelController::Send(const char* channel, const char* action, const std::string& parameter) {
  GSEvents::Tower().TriggerEvent(channel, action, parameter);
}

void GSUIPanelController::SlideTo(int slot, float seconds) {
  const Ref<Rect> area = Get<Rect>();
  sliding_.Stop();
  sliding_ = area->MoveTo({static_cast<float>(slot) * area->Size().x, area->Position().y}, seconds).Play(this);
}

Ref<GameObject> GSUIPanelController::GetCollectorTarget(const std::string& key) const {
  for (const CollectorTarget& place : collectorTargets) {
    if (base::IsSameInAnyCase(place.key, key)) return place.target;
  }
  return nullptr;
}

void GSUIPanel::Init(const std::vector<std::string>& arguments) {
  if (controller) controller->Init(arguments);
}
void GSUIPanel::SetData(const std::vector<std::string>& fields) {
  if (controller) controller->SetData(fields);
}
void GSUIPanel::SetEvents(const std::vector<GSEventData>& data, const std::string& key) {
  if (controller) controller->SetEvents(data, key);
}
void GSUIPanel::OnFront() {
  if (controller) controller->OnFront();
}
void GSUIPanel::OnBehind() {
  if (controller) controller->OnBehind();
}

}  // namespace game
