#pragma once
#include <functional>

#include "game/common/Game.h"

namespace game {

// Pauses a run while another app, or a part of the phone's system such as the notification shade, covers the game: the
// player cannot steer the ball then. The run goes on with the first touch, so that the ball does not fall before the
// player's finger is back. Lives as long as the program.
class FocusPause : public Component {
 public:
  Ref<GameObject> hint;             // shown while the run waits for a touch
  std::function<bool()> isInRound;  // true while the ball falls in the second mode, which pauses on all its screens

 private:
  void OnFocus(bool focused) override;
  void OnFrame() override;
  void Resume();
};

}  // namespace game
