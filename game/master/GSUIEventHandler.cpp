#include "game/master/GSUIEventHandler.h"

#include <algorithm>
#include <sstream>

#include "engine/scene/GameObject.h"
#include "game/master/bus/GSEvents.h"

namespace game {

void GSUIEventHandler::OnCreated() { GSEvents::World().Sent.Add(this, &GSUIEventHandler::OnEventRaised); }

Ref<GSUIPanelController> GSUIEventHandler::Find(const std::string& name) const {
  for (const auto& panel : Object().FindAllBelow<GSUIPanelController>()) {
    if (panel->Object().Name() == name) return panel;
  }
  return nullptr;
}

bool GSUIEventHandler::HasPanel(const std::string& name) {
  const std::vector<Ref<GSUIEventHandler>> all = All<GSUIEventHandler>();
  return std::ranges::any_of(all, [&](const auto& panels) { return panels->Find(name) != nullptr; });
}

// The first field names the panel, the others are for it.
void GSUIEventHandler::OnEventRaised(const std::string& channel, const std::string& action,
                                     const std::string& parameter) {
  if (channel != "UI") return;
  std::istringstream fields(parameter);
  std::string name;
  std::getline(fields, name, '|');
  const Ref<GSUIPanelController> panel = Find(name);
  if (!panel) return;
  if (action == "OPEN") panel->Object().SetActive(true);
  if (action == "CLOSE") panel->Object().SetActive(false);
  if (action != "SET_DATA_TO") return;
  std::vector<std::string> arguments;
  for (std::string field; std::getline(fields, field, '|');) arguments.push_back(field);
  panel->SetData(arguments);
}

}  // namespace game
