#pragma once
#include "game/island/panels/GSUIWorldHandler.h"

namespace game {

// A hammer over the place of a building; each place has one. Only the hammer of the cheapest missing building is
// visible, and only if the player can afford this building. A tap builds it.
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
