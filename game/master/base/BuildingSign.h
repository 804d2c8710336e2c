#pragma once
#include "game/master/ui/GSUIWorldHandler.h"

namespace game {

// A hammer over the cheapest missing building, shown if the player can afford it. A tap builds.
class BuildingSign : public GSUIWorldPanel {
 public:
  Ref<Button> hammer;

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void Init(const std::vector<std::string>&) override { Show(); }
  void OnCashChange(int) { Show(); }
  void Show();
  static int NextPlace();  // -1: none
};

}  // namespace game
