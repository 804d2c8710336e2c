#pragma once
#include "game/Game.h"

namespace game {

// Of the two ways to decline the offer at the bonus end, shows the one that the configuration wants.
class BonusEndCloseTypeSwitch : public Component {
 public:
  Ref<GameObject> type0, type1;

  void Setup();

 protected:
  void OnEnabled() override { Setup(); }
};

}  // namespace game
