#include "game/master/ui/GSUIWorldHandler.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/kits/Orders.h"
#include "game/master/ui/GSUIWorldFollow.h"

namespace game {

int GSUIWorldPanel::LateOrder() const { return LateMove::AfterCamera; }

void GSUIWorldPanel::SetIDWithTarget(int newId, Ref<GameObject> target) {
  id = newId;
  _followObject = target;
}

void GSUIWorldPanel::OnLateFrame() {
  if (_followObject) GSUIWorldFollow::PlaceOver(*this, *_followObject);
}

void GSUIWorldHandler::OnCreated() {
  _events->uiBinder.OnInitWorldObjects = [self = Ref<GSUIWorldHandler>(this)](const auto& objects, const auto& texts) {
    if (self) self->Init(objects, texts);
  };
}

void GSUIWorldHandler::Init(const std::vector<Ref<GameObject>>& targets, const std::vector<std::string>& texts) {
  const bool isFirst = _worldPanels.empty();
  for (std::size_t i = 0; i < targets.size(); ++i) {
    if (isFirst) _worldPanels.push_back(_prefabWorldPanel.Copy(_container->Place()).Get<GSUIWorldPanel>());
    if (i >= _worldPanels.size()) return;
    _worldPanels[i]->SetIDWithTarget(static_cast<int>(i), targets[i]);
    if (i < texts.size()) _worldPanels[i]->Init(GSEvents::Fields(texts[i]));
  }
}

void GSUIWorldHandler::OnEventRaised(const std::string& action, const std::string& parameter) {
  const std::vector<std::string> fields = GSEvents::Fields(parameter);
  if (action == "SHOW") {
    _container->SetActive(fields[0] == "true");
  } else if (action == "SET_DATA") {
    const int index = std::stoi(fields[0]);
    if (index >= 0 && index < static_cast<int>(_worldPanels.size())) {
      _worldPanels[static_cast<std::size_t>(index)]->SetData(fields);
    }
  } else if (action != "SET" && action != "MOVE") {
    LogUnknown(action, parameter);
  }
}

}  // namespace game
