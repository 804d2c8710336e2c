#pragma once
#include "game/master/ui/GSUIWorldHandler.h"

namespace game {

// A hammer over the cheapest building that is not there yet, when the player has the cash for it. A tap builds.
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
