// The actions that the handlers of the second mode know.
#include <fstream>
#include <set>

#include "base/Letters.h"
#include "engine/scene/GameObject.h"
#include "game/island/SystemEventHandler.h"
#include "game/island/buildings/BaseEventHandler.h"
#include "game/island/panels/GSSoundHandler.h"
#include "game/island/panels/GSUIWorldHandler.h"
#include "game/island/rounds/CoreEventHandler.h"
#include "game/parts/islandcommands/GSUIEventHandler.h"
#include "game/parts/islandcommands/GSUITutorialHandler.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {
using Names = std::set<std::string>;  // such as "UI OPEN"

class CommandTables : public KitTest {
 protected:
  template <class Handler>
  Handler& Add() {
    GameObject& object = AddObject("Handler");
    object.SetActive(false);
    return object.Add<Handler>();
  }
};

// Reads the actions from the tables of the document. If a heading names several channels, the first cell of each row is
// the channel.
Names Documented() {
  Names names;
  std::string heading;
  std::ifstream document("docs/commands.md");
  for (std::string line; std::getline(document, line);) {
    if (line.starts_with("## ")) heading = line.substr(3);
    if (heading.empty() || !line.starts_with("| ")) continue;
    const std::vector<std::string> cells = GSEvents::Fields(line);
    const bool namesChannel = heading.find(',') != std::string::npos;
    const std::string channel = namesChannel ? std::string(base::Trim(cells.at(1))) : heading;
    std::string actions = std::string(base::Trim(cells.at(namesChannel ? 2 : 1))) + ", ";
    if (actions == "action, ") continue;
    for (std::size_t end; (end = actions.find(", ")) != std::string::npos; actions.erase(0, end + 2)) {
      names.insert(channel + " " + actions.substr(0, end));
    }
  }
  return names;
}

TEST_F(CommandTables, MatchTheDocumentation) {
  const GSEventHandler* const handlers[] = {
      &Add<GSUIEventHandler>(), &Add<SystemEventHandler>(), &Add<GSSoundHandler>(),  &Add<GSUITutorialHandler>(),
      &Add<CoreEventHandler>(), &Add<BaseEventHandler>(),   &Add<GSUIWorldHandler>()};
  Names known;
  for (const GSEventHandler* handler : handlers) {
    for (const auto& [action, command] : handler->commands) {
      known.insert(handler->eventGroupHandlerObjects.at(0) + " " + action);
    }
  }
  EXPECT_THAT(known, testing::ContainerEq(Documented()));
}

TEST_F(CommandTables, RefuseUnknownOrIncompleteCommands) {
  GSEventHandler& handler = Add<GSEventHandler>();
  std::vector<std::string> opened;
  handler.commands = {{"OPEN", {[&](const auto& fields) { opened = fields; }, 2}}, {"CLOSE", {[](const auto&) {}}}};
  handler.eventGroupHandlerObjects = {"UI"};
  handler.Object().SetActive(true);
  const std::pair<const char*, std::pair<const char*, const char*>> cases[] = {
      {"open", {"door", "a field is missing\nTriggerEventUI:open:door"}},
      {"open", {"", "a field is missing\nTriggerEventUI:open:"}},
      {"shut", {"door", "does not know the command SHUT door"}},
      {"close", {"", ""}},
      {"open", {"door|", ""}},
  };
  for (const auto& [action, parameterAndLog] : cases) {
    const LogCapture log;
    EXPECT_TRUE(opened.empty());
    GSEvents::Tower().TriggerEvent("UI", action, parameterAndLog.first);
    EXPECT_TRUE(*parameterAndLog.second ? log.Has(parameterAndLog.second) : log.text.empty()) << log.text;
  }
  EXPECT_THAT(opened, testing::ElementsAre("door", ""));
}

}  // namespace
}  // namespace game
