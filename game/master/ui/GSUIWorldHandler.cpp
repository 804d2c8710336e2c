#include "game/master/ui/GSUIWorldHandler.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/kits/Orders.h"
#include "game/master/ui/GSUIWorldFollow.h"

namespace game {

int GSUIWorldPanel::LateOrder() const { return LateMove::AfterCamera; }

void GSUIWorldPanel::SetIDWithTarget(int newId, Ref<GameObject> target) {
  id = newId;
  followObject = target;
}

void GSUIWorldPanel::OnLateFrame() {
  if (followObject) GSUIWorldFollow::PlaceOver(*this, *followObject);
}

void GSUIWorldHandler::OnCreated() {
  events->uiBinder.OnInitWorldObjects = [self = Ref<GSUIWorldHandler>(this)](const auto& objects, const auto& texts) {
    if (self) self->Init(objects, texts);
  };
}

void GSUIWorldHandler::Init(const std::vector<Ref<GameObject>>& targets, const std::vector<std::string>& texts) {
  const bool isFirst = worldPanels.empty();
  for (std::size_t i = 0; i < targets.size(); ++i) {
    if (isFirst) worldPanels.push_back(prefabWorldPanel.Copy(container->Place()).Get<GSUIWorldPanel>());
    if (i >= worldPanels.size()) return;
    worldPanels[i]->SetIDWithTarget(static_cast<int>(i), targets[i]);
    if (i < texts.size()) worldPanels[i]->Init(GSEvents::Fields(texts[i]));
  }
}

void GSUIWorldHandler::OnEventRaised(const std::string& action, const std::string& parameter) {
  const std::vector<std::string> fields = GSEvents::Fields(parameter);
  if (action == "SHOW") {
    container->SetActive(fields[0] == "true");
  } else if (action == "SET_DATA") {
    const int index = GSEvents::WholeNumber(fields[0]);
    if (index >= 0 && index < static_cast<int>(worldPanels.size())) {
      worldPanels[static_cast<std::size_t>(index)]->SetData(fields);
    }
  } else if (action != "SET" && action != "MOVE") {
    LogUnknown(action, parameter);
  }
}

}  // namespace game
