#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "game/parts/islandcommands/GSEventHandler.h"

namespace game {

// A panel over an object of the world.
class GSUIWorldPanel : public Component {
 public:
  int id = 0;  // index of the panel
  Ref<GameObject> followObject;
  std::function<void(bool)> callback;  // free for the panel's use

  void SetIDWithTarget(int newId, Ref<GameObject> target);
  virtual void Init(const std::vector<std::string>&) {}
  virtual void SetData(const std::vector<std::string>&) {}  // the first field is the index
  virtual void SetEvents(const std::vector<GSEventData>&, const std::string& /*key*/) {}  // nothing calls it yet

 private:
  void OnLateFrame() override;
  int LateOrder() const override;
};

// Shows a panel over each object that GSUIBinder passes to Init. Commands of the channel "WORLD" update the panels.
class GSUIWorldHandler : public GSEventHandler {
 public:
  Template prefabWorldPanel;
  Ref<GameObject> container;
  std::vector<Ref<GSUIWorldPanel>> worldPanels;  // by index; empty: created by the first Init

  GSUIWorldHandler();
  // Later calls reuse the panels, and ignore objects beyond their number. `texts`: the data for each panel, or empty.
  void Init(const std::vector<Ref<GameObject>>& targets, const std::vector<std::string>& texts = {});

 private:
  void OnCreated() override;
  void SetData(const Fields& fields);  // the first field is the index of the panel
};

}  // namespace game
