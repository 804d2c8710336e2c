#include "game/run/finish/LevelEndHurry.h"

#include "engine/input/Pointer.h"
#include "engine/physics/Body.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "game/run/ball/PlayerRunFlow.h"
#include "game/run/ball/mc.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/tower/Base.h"

namespace game {

Wait LevelEndHurry::Pause(double seconds) {
  if (seconds <= 0) return {.over = true};
  return Until([end = Clock::RealTime() + seconds] { return hurried || Clock::RealTime() >= end; });
}

void LevelEndHurry::OnEnabled() { Base::OnBaseInitialized.Add(this, &LevelEndHurry::Reset); }
void LevelEndHurry::OnDisabled() {
  Base::OnBaseInitialized.Remove(this, &LevelEndHurry::Reset);
  Reset();
}

void LevelEndHurry::OnFrame() {
  const Ref<FSMManager> phases = FSMManager::Instance();
  const Ref<mc> ball = mc::Instance();
  if (!phases || phases->CurrentPhase != GamePhase::BONUSEND || !ball || !WasTapped()) return;
  if (ball->PlayerRunFlowSystem().Progress().stage == RunProgress::Stage::Choosing)
    return;  // the player has tapped beside the offer to continue
  constexpr float diveSpeed = 120;
  const bool isDiving = ball->m_rigidbody().Velocity().y < -0.8f * diveSpeed;  // air damping slows the ball a little
  if (ball->isActive && !isDiving) {
    ball->m_rigidbody().SetVelocity(Vec3::Up * -diveSpeed);
  } else {
    hurried = true;
  }
}

// True for a short tap. A finger that steers moves or stays longer.
bool LevelEndHurry::WasTapped() {
  constexpr double longest = 0.25;
  constexpr float farthest = 0.02f;  // as a share of the screen's width
  if (Pointer::WasPressed()) {
    pressedAt_ = Pointer::IsOverUi() || Pointer::TookOver() ? -1 : Clock::RealTime();
    pressedWhere_ = Pointer::Position();
  }
  if (!Pointer::WasReleased() || Pointer::WasCancelled() || Clock::RealTime() - pressedAt_ > longest) return false;
  return (Pointer::Position() - pressedWhere_).Length() < farthest * Device::ScreenSize().x;
}

}  // namespace game
