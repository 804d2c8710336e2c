#include "game/run/effects/BallSquashStretch.h"

#include <algorithm>
#include <cmath>

#include "base/Log.h"
#include "engine/physics/Body.h"
#include "engine/physics/Casts.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/common/config/BallConfigs.h"
#include "game/run/effects/BallSquashStretchSettings.h"

namespace game {

BallSquashStretch::BallSquashStretch(IBallSquashStretchContext& ball)
    : player_(ball), settings_(ball.ballSquashStretch()) {
  if (settings_.root) {
    baseScale_ = settings_.root->Scale();
  } else {
    LogWarning("{}: BallSquashStretch root is not assigned on the mc prefab.", player_.gameObject().LogName());
  }
}

// Returns the object to stretch. Null if it was set after the constructor, since its original size is then unknown.
Ref<Transform> BallSquashStretch::Root() const { return baseScale_ == Vec3() ? nullptr : settings_.root; }

// ---- the amount of stretching ----

float BallSquashStretch::VerticalSpeed() const {
  const Ref<Body> body = player_.m_rigidbody();
  return body ? body->Velocity().y : 0;
}

const VTL_BallAnimation& BallSquashStretch::Config() { return game::Config<VTL_BallAnimation>(); }
float BallSquashStretch::ProbeDistance() { return std::max(Config().bounceProbeDistance, 0.0f); }

float BallSquashStretch::GetStretchAmount(float speed) const {
  return std::clamp(settings_.speedToStretchCurve.At(speed), 0.0f, 1.0f);
}

Vec3 BallSquashStretch::Deformed(float speed, float horizontal, float vertical) const {
  const float amount = GetStretchAmount(speed);
  const float wide = 1 + (horizontal - 1) * amount;
  return {baseScale_.x * wide, baseScale_.y * (1 + (vertical - 1) * amount), baseScale_.z * wide};
}

float BallSquashStretch::Softened(float scale) const {
  constexpr float flattest = 0.05f;  // keeps the scale positive if the skin is very soft
  return std::max(1 + (scale - 1) * settings_.strength, std::min(scale, flattest));
}

Vec3 BallSquashStretch::GetSquashScale(float speed) const {
  const VTL_BallAnimation& config = Config();
  return Deformed(speed, Softened(config.bounceSquashScaleHorizontal), Softened(config.bounceSquashScaleVertical));
}

Vec3 BallSquashStretch::GetAirStretchScale() const {
  const VTL_BallAnimation& config = Config();
  if (!config.BallStretchAnimationEnabled) return baseScale_;
  return Deformed(std::abs(VerticalSpeed()), config.maxAirStretchScaleHorizontal, config.maxAirStretchScaleVertical);
}

// ---- the bounce ----

void BallSquashStretch::TrackFallSpeed() {
  const Ref<Body> body = player_.m_rigidbody();
  if (!body || body->IsKinematic()) {
    lastDownwardSpeed_ = 0;
  } else if (body->Velocity().y < 0) {
    lastDownwardSpeed_ = -body->Velocity().y;
  }
}

void BallSquashStretch::PlayBounceSquash() { SquashThen(GetAirStretchScale()); }

void BallSquashStretch::PlayDeathSquash() {
  squashSequence_.Stop();
  const float wide = Softened(1.12f);
  SquashThen({baseScale_.x * wide, baseScale_.y * Softened(0.88f), baseScale_.z * wide});
}

void BallSquashStretch::SquashThen(Vec3 scale) {
  const float fallen = std::exchange(lastDownwardSpeed_, 0.0f);
  const VTL_BallAnimation& config = Config();
  const Ref<Transform> root = Root();
  if (!config.BallSquashAnimationEnabled || !root || squashSequence_.IsPlaying()) return;
  StopTweens(root);
  root->SetScale(GetSquashScale(fallen > 0 ? fallen : std::abs(VerticalSpeed())));
  squashSequence_ = StretchTo(*root, scale, std::max(config.bounceSquashOutDuration, 0.0f))
                        .Ease(Ease::OutBack)
                        .Play(player_.gameObject());
}

void BallSquashStretch::Reset() {
  squashSequence_.Stop();
  lastDownwardSpeed_ = 0;
  if (const Ref<Transform> root = Root()) root->SetScale(baseScale_);
}

// ---- in the air ----

void BallSquashStretch::UpdateBallStretch() {
  const Ref<Transform> root = Root();
  if (!root || squashSequence_.IsPlaying()) return;
  const Ref<Body> body = player_.m_rigidbody();
  if (!body || body->IsKinematic()) return root->SetScale(baseScale_);

  const Vec3 stretched = GetAirStretchScale();
  if (const float lead = GetLeadInAmount(); lead > 0) {
    return root->SetScale(stretched + (GetSquashScale(lastDownwardSpeed_) - stretched) * lead);
  }
  const float response = std::max(Config().airStretchResponse, 0.0f);
  const float part = 1 - std::exp(-response * Clock::FrameTime());
  const Vec3 scale = root->Scale();
  root->SetScale(scale + (stretched - scale) * part);
}

// Returns from 0 to 1 how close the falling ball is to its landing.
float BallSquashStretch::GetLeadInAmount() const {
  const float probe = ProbeDistance();
  if (!Config().BallSquashAnimationEnabled || probe <= 0 || lastDownwardSpeed_ <= 0) return 0;
  const Ref<Collider> sphere = player_.bounceSphereCollider();
  const Ref<Collider> collider = sphere && sphere->IsEnabled() ? sphere : player_.bounceCapsuleCollider();
  if (!collider || !collider->IsEnabled()) return 0;

  const Bounds bounds = collider->WorldBounds();
  const Vec3 size = bounds.Size();
  const float radius = std::min(size.x, size.z) / 2;
  if (radius <= 0) return 0;
  const Vec3 center = bounds.Center();
  const Vec3 from = {center.x, bounds.low.y + 2 * radius, center.z};
  const Hit below = CastSphere(from, radius, {0, -1, 0}, radius + probe, Layer::Platform);
  if (!below) return 0;
  // The surface must be under the middle of the ball, not only under its edge.
  if (!CastRay(from, {0, -1, 0}, 1.5f * radius + below.distance, Layer::Platform)) return 0;

  // The ball is drawn between two physics steps, so its picture is a little behind its body.
  const double sinceStep = (Clock::GameTime() - Clock::StepStart()) / Clock::StepTime;
  const float behind = 1 - static_cast<float>(std::clamp(sinceStep, 0.0, 1.0));
  const float gap = below.distance - radius + Clock::StepTime * behind * std::max(-VerticalSpeed(), 0.0f);
  const float lead = std::clamp(1 - gap / probe, 0.0f, 1.0f);
  return lead * lead;
}

}  // namespace game
