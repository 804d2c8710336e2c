/*
 * Finds the nearest gap in the disk below the ball by casting a sphere at trial rotations. OnFrame
 * turns the tower there itself while Autoplay::isOn, and Autoplay::FindWay offers the same angle
 * as a finger movement.
 */
#include "game/island/rounds/TowerAutoPlayer.h"

#include <algorithm>

#include "engine/physics/Casts.h"
#include "engine/platform/Autoplay.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"
#include "game/island/rounds/InputControl.h"
#include "game/island/rounds/Player.h"

namespace game {
namespace {
constexpr float step = 3;         // degrees
constexpr float widestLead = 30;  // degrees into a gap
}  // namespace

void TowerAutoPlayer::OnCreated() {
  // Captures nothing and looks up the component at each call, so the function stays usable after
  // this component is gone.
  Autoplay::FindWay = [] {
    Autoplay::Way way;
    const Ref<TowerAutoPlayer> player = First<TowerAutoPlayer>();
    if (!player) return way;
    // A drag to the right lowers the tower's angle when direction is 1, hence the opposite sign.
    way.degrees = -player->DegreesToGap();
    way.degreesPerScreen = player->Get<InputControl>()->rotateSpeed;
    return way;
  };
}

void TowerAutoPlayer::OnFrame() {
  constexpr float speed = 720;  // degrees per second
  if (!Autoplay::isOn) return;
  // At 1/60 s, the tower turns by at most 12 degrees per frame.
  const float most = speed * Clock::FrameTime();
  Get<InputControl>()->Turn(std::clamp(DegreesToGap(), -most, most));
}

// True if a disk would be below the ball after this rotation.
bool TowerAutoPlayer::HitsDisk(float degrees) const {
  constexpr float radius = 1, reach = 11;
  const Ref<Player> ball = First<Player>();
  if (!ball) return false;
  // Turns the ball backwards around the vertical axis through the origin in place of turning the
  // tower, so trials leave the scene untouched.
  const Vec3 at = Rotation::Yaw(-degrees) * ball->Place().Position();
  return static_cast<bool>(CastSphere(at, radius, -Vec3::Up, reach, Layer::Platform));
}

float TowerAutoPlayer::DegreesToGap() const {
  if (!HitsDisk(0)) return 0;
  // Tries 3, -3, 6, -6 and so on, so the nearer side wins. If 21 to 30 degrees are free and 33 is
  // not, the width becomes 12 and the result is 27, away from both edges.
  for (float way = step; way <= 180; way += step) {
    for (const float side : {1.0f, -1.0f}) {
      if (HitsDisk(side * way)) continue;
      float width = 0;
      while (width < widestLead && !HitsDisk(side * (way + width))) width += step;
      return side * (way + width / 2);
    }
  }
  // No gap within half a turn either way: the tower stays where it is.
  return 0;
}

}  // namespace game
