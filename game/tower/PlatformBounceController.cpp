#include "game/tower/PlatformBounceController.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/render/Graphics.h"
#include "engine/scene/Transform.h"
#include "game/config/BallConfigs.h"
#include "game/config/TowerConfigs.h"
#include "game/flow/FSMManager.h"
#include "game/tower/ball/mc.h"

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
  const Ref<FSMManager> phases = FSMManager::Instance();
  const bool failed = phases && phases->CurrentPhase == GamePhase::FAILURE;
  if (!failed) {
    _failedAt = -1;
  } else if (_failedAt < 0) {
    _failedAt = Clock::GameTime();
  }
  if (const Ref<Transform> platform = _mc->currentPlatform) {
    const Vec3 hit = HitPlace(*platform);
    Graphics::SetGlobal("_PlatformHitPosition", {hit.x, hit.y, hit.z, 0});
    Graphics::SetGlobal("_PlatformHitTime", static_cast<float>(Clock::GameTime()));
  }
  const float amplitude = std::abs(amplitudeMult * Amplitude()), force = GetForceFactor();
  Graphics::SetGlobal("_PlatformBounceParameters",
                      {-amplitude * force, xRadius * force, yRadius * force, zRadius * force});
  Graphics::SetGlobal("_BounceSpeed", bounceSpeed);
}

// Where the ball is, on top of the ring. After a failure it lies deeper in the piece, since the ball often hits its
// edge.
Vec3 PlatformBounceController::HitPlace(const Transform& piece) const {
  constexpr float inwards = 4.5f;
  const Vec3 ball = _mc->Place().Position();
  Vec3 hit = {ball.x, piece.Position().y, ball.z};
  const Ref<Collider> shape = _failedAt < 0 ? nullptr : piece.Get<Collider>();
  if (!shape) return hit;
  const Vec3 middle = shape->WorldBounds().Center(), way = {middle.x - hit.x, 0, middle.z - hit.z};
  return hit + way * std::min(inwards / std::max(way.Length(), 0.01f), 1.0f);
}

// From 0 to 1.
float PlatformBounceController::Amplitude() const {
  constexpr float blinkSeconds = 0.22f, blinks = 3;
  if (_failedAt < 0) {
    return std::clamp(_mc->m_rigidbody().Velocity().y / Config<KWGameplayTweaksConfig>().mcUpVelocity, 0.0f, 1.0f);
  }
  const float blink = static_cast<float>(Clock::GameTime() - _failedAt) / blinkSeconds;
  return blink < blinks - 0.5f ? std::sqrt(std::abs(std::cos(blink * std::numbers::pi_v<float>))) : 0;
}

float PlatformBounceController::GetForceFactor() {
  if (!Config<BallNewAnimationConfig>().NewBouncingPlatforms || !_mc) return 1;
  constexpr double longer = 0.7;
  if (_mc->IsInAnyBoost()) _wasOnFever = Clock::GameTime();
  return Clock::GameTime() - _wasOnFever < longer ? 10.0f : 1.0f;
}

}  // namespace game
