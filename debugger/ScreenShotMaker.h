#pragma once
#include <string>
#include <vector>

#include "game/Game.h"

namespace debugger {
using namespace game;

// Takes pictures for the stores: what the camera sees now, without the interface, in each size that they ask for.
class ScreenShotMaker : public Component {
 public:
  struct Target {
    std::string name;
    Vec2 size;  // in pixels
  };
  std::vector<Target> targets = {{"iPhonePlus", {1242, 2208}}, {"iPadPro", {2048, 2732}}, {"iPhoneX", {1125, 2436}}};
  int n = 0;  // the number of the latest ones

  // Into the player's folder, as "iPadPro_3.png"; the number grows from call to call. A second call waits for the
  // first one. Any component can run it: the game is back as soon as it ends or is stopped.
  Routine MakeScreenShots();
};

}  // namespace debugger
