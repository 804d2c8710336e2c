#include "game/master/base/IslandPlace.h"

#include <algorithm>

#include "engine/platform/Device.h"
#include "engine/scene/Transform.h"

namespace game {

void IslandPlace::OnFrame() {
  const Vec2 screen = Device::ScreenSize();
  if ((screen == screen_ && room == shown_) || screen.x <= 0) return;
  screen_ = screen;
  shown_ = room;
  const float usualMiddle = room == Room::AboveCards ? 800 : 925;  // from the top of an ordinary screen
  constexpr float seenHeight = 55.43f;                             // of the world, at the island
  const float height = 1080 * screen.y / screen.x;                 // of the screen, which is 1080 wide
  const float size = std::min(height / 1920, 1.0f);                // less on a tablet
  const float middle = usualMiddle * size + 0.42f * std::max(height - 1920, 0.0f);  // from the top
  const float unit = seenHeight / std::min(height, 1920.0f);  // the camera sees more on a taller screen
  Place().SetPosition({Place().Position().x, (height / 2 - middle) * unit, Place().Position().z});
  Place().SetScale(size * unit / (seenHeight / 1920));
}

}  // namespace game
