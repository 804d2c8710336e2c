#pragma once
#include <string>
#include <vector>

#include "game/Game.h"

namespace game {

// What a panel does. Its object's name is its address.
class GSUIPanelController : public Component {
 public:
  virtual void SetData(const std::vector<std::string>&) {}  // the first one names what is set
};

// Opens, closes and feeds the panels below it, as the commands of the channel "UI" say.
class GSUIEventHandler : public Component {
 public:
  static bool HasPanel(const std::string& name);  // in a loaded scene

 protected:
  void OnCreated() override;

 private:
  Ref<GSUIPanelController> Find(const std::string& name) const;
  void OnEventRaised(const std::string& channel, const std::string& action, const std::string& parameter);
};

}  // namespace game
