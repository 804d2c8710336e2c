#include "game/island/panels/GSUIWorldHandler.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/helpers/Orders.h"
#include "game/island/panels/GSUIWorldFollow.h"

namespace game {

int GSUIWorldPanel::LateOrder() const { return LateMove::AfterCamera; }

void GSUIWorldPanel::SetIDWithTarget(int newId, Ref<GameObject> target) {
  id = newId;
  followObject = target;
}

void GSUIWorldPanel::OnLateFrame() {
  if (followObject) GSUIWorldFollow::PlaceOver(*this, *followObject);
}

GSUIWorldHandler::GSUIWorldHandler() {
  eventGroupHandlerObjects = {"WORLD"};
  commands = {
      {"SHOW", {[this](const Fields& fields) { container->SetActive(fields[0] == "true"); }}},
      {"SET_DATA", {[this](const Fields& fields) { SetData(fields); }, 1}},
      {"SET", {[](const Fields&) {}}},  // the panels follow their objects by themselves
      {"MOVE", {[](const Fields&) {}}},
  };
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

void GSUIWorldHandler::SetData(const Fields& fields) {
  const int index = GSEvents::WholeNumber(fields[0]);
  if (index >= 0 && index < static_cast<int>(worldPanels.size())) {
    worldPanels[static_cast<std::size_t>(index)]->SetData(fields);
  }
}

}  // namespace game
