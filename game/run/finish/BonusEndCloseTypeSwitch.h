#pragma once
#include "game/common/Game.h"

namespace game {

// Shows one of two buttons that decline the offer at the bonus end. The configuration chooses the button.
class BonusEndCloseTypeSwitch : public Component {
 public:
  Ref<GameObject> type0, type1;

  void Setup();

 protected:
  void OnEnabled() override { Setup(); }
};

}  // namespace game
