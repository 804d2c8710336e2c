#include "game/master/base/IslandPlace.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/scene/Transform.h"

namespace game {

void IslandPlace::OnFrame() {
  constexpr float middles[] = {800, 925, 1000}, pace = 4, end = 0.5f;
  const Vec2 screen = Device::ScreenSize();
  const float wanted = middles[static_cast<std::size_t>(room)];
  if ((screen == screen_ && middle_ == wanted) || screen.x <= 0) return;
  screen_ = screen;
  const float left = room == Room::Whole ? (wanted - middle_) * std::exp(-pace * Clock::FrameTime()) : 0;
  middle_ = left > end ? wanted - left : wanted;
  constexpr float seenHeight = 55.43f;                                          // of the world, at the island
  const float height = 1080 * screen.y / screen.x;                              // of the screen, which is 1080 wide
  const float size = std::min(height / 1920, 1.0f);                             // less on a tablet
  const float middle = middle_ * size + 0.42f * std::max(height - 1920, 0.0f);  // from the top
  const float unit = seenHeight / std::min(height, 1920.0f);  // the camera sees more on a taller screen
  Place().SetPosition({Place().Position().x, (height / 2 - middle) * unit, Place().Position().z});
  Place().SetScale(size * unit / (seenHeight / 1920));
}

}  // namespace game
