#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "game/Game.h"
#include "game/master/ui/GSUIBinder.h"

namespace game {
class GSEventHandler;

struct GSEventData {  // a command: "UI", "OPEN", "PanelShop"
  std::string eventType, eventAction, eventParam;
};

// Commands as texts, through which the parts of the second mode talk to each other without knowing each other: a
// channel, an action and a parameter, as in "UI", "OPEN", "PanelShop". docs/commands.md has them all.
//
// A command acts before TriggerEvent returns, also when it is sent from inside another one. One that nobody listens to
// does nothing.
class GSEvents {
 public:
  static GSEvents& Tower();  // of the second mode's own scene
  static GSEvents& World();  // of the map, the navigation bar and what lives as long as the game

  // Copies: whoever hears a command may change the texts that were sent.
  void TriggerEvent(std::string channel, std::string action, std::string parameter = "");
  void TriggerEvent(const GSEventData& data) { TriggerEvent(data.eventType, data.eventAction, data.eventParam); }
  Event<const std::string&, const std::string&, const std::string&> Sent;  // every command, before it acts
  GSUIBinder uiBinder;                                                     // for what no text can carry

  // Its channels; here and in commands the case of letters does not matter.
  std::vector<std::string> events = {"UI", "SYSTEM", "SOUND", "TUTORIAL", "CORE", "BASE", "WORLD"};

  // Each GSEventHandler does it while it is awake.
  void RegisterListener(GSEventHandler& listener);
  void UnregisterListener(GSEventHandler& listener);

  // The fields of a parameter, "PanelShop|MOVE|-1|" has four. Of more than `most`, the last one keeps the rest.
  static std::vector<std::string> Fields(const std::string& parameter, std::size_t most = std::string::npos);
  static bool IsTrue(const std::string& field);  // "true", in any case of letters
  // Throw when the field is no number, which ends the command with a line in the log.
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
  std::vector<Ref<GSEventHandler>> listeners_;  // the last one that woke up is the first to hear
  int sending_ = 0;                             // commands that act right now, one inside the other
};

}  // namespace game
