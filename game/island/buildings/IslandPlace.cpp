#include "game/island/buildings/IslandPlace.h"

#include <algorithm>

#include "engine/platform/Device.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "game/island/rounds/GameCamera.h"

namespace game {

void IslandPlace::OnFrame() {
  const Vec2 screen = Device::ScreenSize();
  const Ref<Camera> camera = Camera::Main();
  if (screen.x <= 0 || !camera) return;
  constexpr float nearer = 38;
  const float away = std::clamp(1 - camera->Place().Position().x / GameCamera::BaseX, 0.0f, 1.0f);
  if (screen == screen_ && room == shown_ && away == away_) return;
  screen_ = screen;
  shown_ = room;
  away_ = away;
  const float usualMiddle = room == Room::AboveCards ? 800 : 925;  // distance from the top of a 1920 high screen
  constexpr float seenHeight = 55.43f;                             // visible height at the island, in world units
  const float height = 1080 * screen.y / screen.x;                 // in canvas units; the width is 1080
  const float size = std::min(height / 1920, 1.0f);                // smaller on a tablet
  // distance from the top of the screen
  const float middle = usualMiddle * size + 0.42f * std::max(height - 1920, 0.0f);
  const float unit = seenHeight / std::min(height, 1920.0f);  // a taller screen shows more of the world
  Place().SetLocalPosition({-nearer * away, (height / 2 - middle) * unit, 0});
  Place().SetScale(size * unit / (seenHeight / 1920));
}

}  // namespace game
