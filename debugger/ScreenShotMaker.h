#pragma once
#include <string>
#include <vector>

#include "game/common/Game.h"

namespace debugger {
using namespace game;

// Takes pictures for app stores: the present view without the interface, in every required size.
class ScreenShotMaker : public Component {
 public:
  struct Target {
    std::string name;
    Vec2 size;  // in pixels
  };
  std::vector<Target> targets = {{"iPhonePlus", {1242, 2208}}, {"iPadPro", {2048, 2732}}, {"iPhoneX", {1125, 2436}}};
  int n = 0;  // number of the latest set

  // Writes PNG files into the player's folder, such as "iPadPro_3.png". Pauses the game until all pictures are taken or
  // the coroutine is stopped. A second call takes its own pictures after those of the first. Any component can start it
  // with StartRoutine.
  Routine MakeScreenShots();
};

}  // namespace debugger
