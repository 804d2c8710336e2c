#pragma once
#include "game/common/Game.h"

namespace game {

// Starts the attempt with the first touch outside the interface. The same touch then turns the view. If the player
// already touches the screen when the level appears, the attempt starts at once. A second tap on the button that led to
// the level does not start it, but a drag from there does (RepeatedTaps).
class TouchToStart : public Component {
 public:
  // True while the level is being prepared or is still covered, and while a popup or a video is about to open. Touches
  // do not start the level then.
  static bool IsLevelHidden();

 protected:
  void OnFrame() override;

 private:
  bool isHidden_ = true;
  bool waits_ = false;  // a finger is down, but does not start the attempt yet
};

}  // namespace game
