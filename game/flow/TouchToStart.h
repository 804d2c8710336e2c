#pragma once
#include "game/Game.h"

namespace game {

// Starts the attempt with the first touch outside the interface. The same touch then turns the view. If the player
// already touches the screen when the level appears, the attempt starts at once.
class TouchToStart : public Component {
 public:
  static bool IsLevelHidden();  // true while a touch does not start the level

 protected:
  void OnFrame() override;

 private:
  bool isHidden_ = true;
  bool early_ = false;
};

}  // namespace game
