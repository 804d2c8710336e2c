#include "game/run/obstacles/PlatformBounceController.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/render/Graphics.h"
#include "engine/scene/Transform.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/config/TowerConfigs.h"
#include "game/run/ball/PlayerRunFlow.h"
#include "game/run/ball/mc.h"

namespace game {

void PlatformBounceController::OnStart() {
  mc_ = mc::Instance();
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
  if (!mc_) return;
  if (!blinksAtDeath || !mc_->PlayerRunFlowSystem().IsDead()) {
    failedAt_ = -1;
  } else if (failedAt_ < 0) {
    failedAt_ = Clock::GameTime();
  }
  if (const Ref<Transform> platform = mc_->currentPlatform) {
    const Vec3 hit = HitPlace(*platform);
    Graphics::SetGlobal("_PlatformHitPosition", {hit.x, hit.y, hit.z, 0});
    Graphics::SetGlobal("_PlatformHitTime", static_cast<float>(Clock::GameTime()));
  }
  const float strength = Amplitude(), amplitude = std::abs(amplitudeMult * strength), force = GetForceFactor();
  Graphics::SetGlobal("_PlatformFlash", failedAt_ < 0 ? 0 : strength);
  Graphics::SetGlobal("_PlatformBounceParameters",
                      {-amplitude * force, xRadius * force, yRadius * force, zRadius * force});
  Graphics::SetGlobal("_BounceSpeed", bounceSpeed);
}

// Returns the position of the ball on the surface of the ring. After a death, moves the position toward the middle of
// the piece, since the ball often hits its edge.
Vec3 PlatformBounceController::HitPlace(const Transform& piece) const {
  constexpr float inwards = 4.5f;
  const Vec3 ball = mc_->Place().Position();
  Vec3 hit = {ball.x, piece.Position().y, ball.z};
  const Ref<Collider> shape = failedAt_ < 0 ? nullptr : piece.Get<Collider>();
  if (!shape) return hit;
  const Vec3 middle = shape->WorldBounds().Center(), way = {middle.x - hit.x, 0, middle.z - hit.z};
  return hit + way * std::min(inwards / std::max(way.Length(), 0.01f), 1.0f);
}

// Returns the strength of the bounce or of the blinking, from 0 to 1.
float PlatformBounceController::Amplitude() const {
  constexpr float blinkSeconds = 0.18f, blinks = 2;
  if (failedAt_ < 0) {
    return std::clamp(mc_->m_rigidbody().Velocity().y / Config<KWGameplayTweaksConfig>().mcUpVelocity, 0.0f, 1.0f);
  }
  const float blink = static_cast<float>(Clock::GameTime() - failedAt_) / blinkSeconds;
  return blink < blinks ? std::sqrt(std::abs(std::sin(blink * std::numbers::pi_v<float>))) : 0;
}

float PlatformBounceController::GetForceFactor() {
  if (!Config<BallNewAnimationConfig>().NewBouncingPlatforms || !mc_) return 1;
  constexpr double longer = 0.7;
  if (mc_->IsInAnyBoost()) wasOnFever_ = Clock::GameTime();
  return Clock::GameTime() - wasOnFever_ < longer ? 10.0f : 1.0f;
}

}  // namespace game
