#pragma once
#include "game/Game.h"

namespace game {

// The first touch beside the interface starts the attempt; the same touch then turns the view. A finger that lies there
// before the level is to be seen starts it as soon as it is.
class TouchToStart : public Component {
 public:
  static bool IsLevelHidden();  // a touch starts nothing yet

 protected:
  void OnFrame() override;

 private:
  bool isHidden_ = true;
  bool early_ = false;
};

}  // namespace game
