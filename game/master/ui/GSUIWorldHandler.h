#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "game/master/bus/GSEventHandler.h"

namespace game {

// A panel that stays over a thing of the world.
class GSUIWorldPanel : public Component {
 public:
  int id = 0;                          // its index
  std::function<void(bool)> callback;  // for the panel itself

  void SetIDWithTarget(int newId, Ref<GameObject> target);
  virtual void Init(const std::vector<std::string>&) {}
  virtual void SetData(const std::vector<std::string>&) {}                                // the first one is its index
  virtual void SetEvents(const std::vector<GSEventData>&, const std::string& /*key*/) {}  // what it shall send

 private:
  void OnLateFrame() override;
  int LateOrder() const override;
  Ref<GameObject> followObject_;
};

// Acts on the channel "WORLD": makes one panel for each thing of a list, which comes through the bus's GSUIBinder, and
// feeds them.
class GSUIWorldHandler : public GSEventHandler {
 public:
  Template prefabWorldPanel;
  Ref<GameObject> container;

  GSUIWorldHandler() { eventGroupHandlerObjects = {"WORLD"}; }
  // The first call makes the panels, later ones give them new things. One text each, or none at all.
  void Init(const std::vector<Ref<GameObject>>& targets, const std::vector<std::string>& texts = {});

 private:
  void OnCreated() override;
  void OnEventRaised(const std::string& action, const std::string& parameter) override;
  std::vector<Ref<GSUIWorldPanel>> worldPanels_;
};

}  // namespace game
