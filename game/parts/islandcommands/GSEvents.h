#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "game/common/Game.h"
#include "game/parts/islandcommands/GSUIBinder.h"

namespace game {
class GSEventHandler;

struct GSEventData {  // a command, such as "UI", "OPEN", "PanelShop"
  std::string eventType, eventAction, eventParam;
};

// A bus for commands between the parts of the second mode. A command has a channel, an action and a parameter, such as
// "UI", "OPEN", "PanelShop". docs/commands.md lists all commands.
//
// Commands are handled before TriggerEvent returns, also nested ones. A command without a listener does nothing.
class GSEvents {
 public:
  static GSEvents& Tower();  // the bus of the second mode's scene
  static GSEvents& World();  // the bus of the map, the navigation bar and permanent objects

  // Takes copies: a handler may change the original texts.
  void TriggerEvent(std::string channel, std::string action, std::string parameter = "");
  void TriggerEvent(const GSEventData& data) { TriggerEvent(data.eventType, data.eventAction, data.eventParam); }
  Event<const std::string&, const std::string&, const std::string&> Sent;  // every command, before its handlers
  GSUIBinder uiBinder;  // passes objects of the world to the panels that are shown over them

  // The channels of this bus. A command to any other channel only logs a warning. Upper and lower case make no
  // difference in channels and actions.
  std::vector<std::string> events = {"UI", "SYSTEM", "SOUND", "TUTORIAL", "CORE", "BASE", "WORLD"};

  // Called by GSEventHandler when it becomes active or inactive.
  void RegisterListener(GSEventHandler& listener);
  void UnregisterListener(GSEventHandler& listener);

  // Splits a parameter at "|": "PanelShop|MOVE|-1|" has four fields. Returns at most `most` fields; the last one then
  // contains the whole rest.
  static std::vector<std::string> Fields(const std::string& parameter, std::size_t most = std::string::npos);
  // The inverse: joins the fields from `first` on. Throws if there is no such field.
  static std::string Rest(const std::vector<std::string>& fields, std::size_t first);
  static bool IsTrue(const std::string& field);  // "true", ignoring case
  // Throw if the field is no number. A handler need not catch this: TriggerEvent logs it, and calls no further handlers
  // of the command.
  static int WholeNumber(const std::string& field);
  static float Number(const std::string& field);
  static Vec3 Place(const std::string& field, char separator = ';');  // "x;y;z"

 private:
  void Dispatch(const std::string& channel, const std::string& action, const std::string& parameter);
  void RemoveGone();
  struct Sending {
    explicit Sending(GSEvents& bus) : bus(bus) { ++bus.sending_; }
    ~Sending();
    GSEvents& bus;
  };
  std::vector<Ref<GSEventHandler>> listeners_;  // the latest active listener is called first
  int sending_ = 0;                             // number of nested commands
};

}  // namespace game
