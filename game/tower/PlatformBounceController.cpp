#include "game/tower/PlatformBounceController.h"

#include "engine/physics/Body.h"
#include "engine/platform/Clock.h"
#include "engine/render/Graphics.h"
#include "engine/scene/Transform.h"
#include "game/config/BallConfigs.h"
#include "game/config/TowerConfigs.h"
#include "game/tower/mc.h"

namespace game {

void PlatformBounceController::OnStart() {
  _mc = mc::Instance();
  const PlatformBounceConfig& config = Config<PlatformBounceConfig>();
  if (!config.IsEnabled) {
    Graphics::SetGlobal("_PlatformBounceParameters", {0, 1, 1, 1});
    return SetEnabled(false);
  }
  constexpr float wholeRing = 200;
  amplitudeMult = config.AmplitudeMult;
  xRadius = config.fullPlatformBounce ? wholeRing : config.XRadius;
  yRadius = config.YRadius;
  zRadius = config.fullPlatformBounce ? wholeRing : config.ZRadius;
  bounceSpeed = config.BounceSpeed;
}

void PlatformBounceController::OnLateFrame() {
  if (!_mc) return;
  if (const Ref<Transform> platform = _mc->currentPlatform) {
    const Vec3 ball = _mc->Place().Position();
    Graphics::SetGlobal("_PlatformHitPosition", {ball.x, platform->Position().y, ball.z, 0});
    Graphics::SetGlobal("_PlatformHitTime", static_cast<float>(Clock::GameTime()));
  }
  const float upward = _mc->m_rigidbody().Velocity().y / Config<KWGameplayTweaksConfig>().mcUpVelocity;
  const float amplitude = std::abs(amplitudeMult * std::clamp(upward, 0.0f, 1.0f)), force = GetForceFactor();
  Graphics::SetGlobal("_PlatformBounceParameters",
                      {-amplitude * force, xRadius * force, yRadius * force, zRadius * force});
  Graphics::SetGlobal("_BounceSpeed", bounceSpeed);
}

float PlatformBounceController::GetForceFactor() {
  if (!Config<BallNewAnimationConfig>().NewBouncingPlatforms || !_mc) return 1;
  constexpr double longer = 0.7;
  if (_mc->IsInAnyBoost()) _wasOnFever = Clock::GameTime();
  return Clock::GameTime() - _wasOnFever < longer ? 10.0f : 1.0f;
}

}  // namespace game
