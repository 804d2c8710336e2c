#include "game/tower/AutoPlayer.h"

#include "engine/physics/Casts.h"
#include "engine/platform/Autoplay.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"
#include "game/config/BallConfigs.h"
#include "game/tower/Base.h"
#include "game/tower/PlayerController.h"
#include "game/tower/mc.h"
#include "game/ui/NavBarManager.h"

namespace game {
namespace {
constexpr int steps = 128;
constexpr float stepAngle = 360.0f / steps;
constexpr int widestLead = 12;  // steps into a gap that a finger aims for
}  // namespace

void AutoPlayer::OnCreated() {
  Autoplay::FindWay = [] {
    Autoplay::Way way;
    const Ref<AutoPlayer> player = Instance();
    const Ref<PlayerController> drag = PlayerController::Instance();
    if (!player || !drag) return way;
    way.degrees = player->DegreesToMiddleOfGap();
    way.degreesPerScreen = drag->rotationSpeed * Config<PlayerControlls>().sensitivty;
    return way;
  };
}

void AutoPlayer::ToggleAutoPlay() {
  if (const Ref<NavBarManager> bar = NavBarManager::Instance()) bar->HideNavBar();
  autoPlayActive = !autoPlayActive;
}

void AutoPlayer::OnFrame() {
  if (!autoPlayActive && !Autoplay::isOn) return;
  const Ref<PlayerController> drag = PlayerController::Instance();
  const int way = StepsToGap();
  if (drag && way != 0) drag->Rotate((way > 0 ? autoRotSpeed : -autoRotSpeed) * Clock::FrameTime());
}

bool AutoPlayer::HitsPlatform(int step) const {
  const Ref<mc> ball = mc::Instance();
  const Ref<Base> tower = Base::Instance();
  if (!ball || !tower) return false;
  const Vec3 at = ball->Place().Position(), center = {tower->Place().Position().x, at.y, tower->Place().Position().z};
  const Vec3 from = center + Rotation::Yaw(stepAngle * static_cast<float>(step)) * (at - center);
  return static_cast<bool>(CastSphere(from, castRadius, -Vec3::Up, raycastDistance, Layer::Platform));
}

int AutoPlayer::StepsToGap() const {
  if (!HitsPlatform(0)) return 0;
  for (int step = 1; step <= steps / 2; ++step) {
    if (step < steps / 2 && !HitsPlatform(step)) return step;
    if (!HitsPlatform(-step)) return -step;
  }
  return 0;
}

float AutoPlayer::DegreesToMiddleOfGap() const {
  const int edge = StepsToGap(), way = edge > 0 ? 1 : -1;
  int width = 0;
  while (edge != 0 && width < widestLead && !HitsPlatform(edge + way * width)) ++width;
  return stepAngle * static_cast<float>(edge + way * width / 2);
}

}  // namespace game
