#pragma once
#include "game/Game.h"

namespace game {

// The first touch beside the interface starts the attempt; the same touch then turns the view.
class TouchToStart : public Component {
 protected:
  void OnFrame() override;
};

}  // namespace game
