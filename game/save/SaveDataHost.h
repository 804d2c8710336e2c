#pragma once
#include "game/common/Game.h"

namespace game {

// Writes the save every few seconds, and when the game goes to the background or ends. Its only instance lives as long
// as the program.
class SaveDataHost : public Component {
 public:
  static constexpr float FlushIntervalSeconds = 3;

  static void Create(Scene& scene);  // call it once, when the program starts

  void OnFrame() override;
  void OnQuit() override;

 private:
  void OnCreated() override;
  void SetPaused(bool paused);

  double nextFlush_ = 0;
};

}  // namespace game
