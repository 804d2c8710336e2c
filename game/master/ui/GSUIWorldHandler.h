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
  int id = 0;  // its index
  Ref<GameObject> followObject;
  std::function<void(bool)> callback;  // for the panel itself

  void SetIDWithTarget(int newId, Ref<GameObject> target);
  virtual void Init(const std::vector<std::string>&) {}
  virtual void SetData(const std::vector<std::string>&) {}                                // the first one is its index
  virtual void SetEvents(const std::vector<GSEventData>&, const std::string& /*key*/) {}  // what it shall send

 private:
  void OnLateFrame() override;
  int LateOrder() const override;
};

// Acts on the channel "WORLD": makes one panel for each thing of a list, which comes through the bus's GSUIBinder, and
// feeds them.
class GSUIWorldHandler : public GSEventHandler {
 public:
  Template prefabWorldPanel;
  Ref<GameObject> container;
  std::vector<Ref<GSUIWorldPanel>> worldPanels;  // by index; none: the first Init makes them

  GSUIWorldHandler() { eventGroupHandlerObjects = {"WORLD"}; }
  // Later calls give the same panels new things. One text each, or none at all.
  void Init(const std::vector<Ref<GameObject>>& targets, const std::vector<std::string>& texts = {});

 private:
  void OnCreated() override;
  void OnEventRaised(const std::string& action, const std::string& parameter) override;
};

}  // namespace game
