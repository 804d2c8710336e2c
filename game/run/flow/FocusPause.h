#pragma once
#include "game/common/Game.h"

namespace game {

// Pauses a run while a part of the phone's system covers the game, such as the notification shade: the player sees the
// ball, but cannot steer it. If the window of another app floats over the game and lets touches through, the first
// touch resumes the run. Lives as long as the program.
class FocusPause : public Component {
  void OnFocus(bool focused) override;
  void OnFrame() override;
};

}  // namespace game
