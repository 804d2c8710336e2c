#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {
struct BallSquashStretchSettings;

class IBallSquashStretchContext {
 public:
  virtual ~IBallSquashStretchContext() = default;
  virtual const BallSquashStretchSettings& ballSquashStretch() const = 0;
  virtual Ref<Collider> bounceSphereCollider() const = 0;
  virtual Ref<Collider> bounceCapsuleCollider() const = 0;
  virtual GameObject& gameObject() = 0;
  virtual Ref<Body> m_rigidbody() const = 0;
};

// Squashes the ball when it bounces and stretches it while it falls.
class BallSquashStretch {
 public:
  explicit BallSquashStretch(IBallSquashStretchContext& ball);

  void TrackFallSpeed();    // in every physics step, after the bounce got its speed
  void PlayBounceSquash();  // in the step of the bounce
  void UpdateBallStretch();
  void Reset();

 private:
  float VerticalSpeed() const;
  Vec3 Deformed(float speed, float horizontal, float vertical) const;
  Vec3 GetSquashScale(float speed) const;
  Vec3 GetAirStretchScale() const;
  float GetLeadInAmount() const;

  IBallSquashStretchContext& player_;
  const BallSquashStretchSettings& settings_;
  Vec3 baseScale_;
  Playback squash_;              // while it plays, it alone scales the ball
  float lastDownwardSpeed_ = 0;  // of the last fall
};

}  // namespace game
