#pragma once
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {
struct BallSquashStretchSettings;
struct VTL_BallAnimation;

class IBallSquashStretchContext {
 public:
  virtual ~IBallSquashStretchContext() = default;
  virtual const BallSquashStretchSettings& ballSquashStretch() const = 0;
  virtual Ref<Collider> bounceSphereCollider() const = 0;
  virtual Ref<Collider> bounceCapsuleCollider() const = 0;
  virtual GameObject& gameObject() = 0;
  virtual Ref<Body> m_rigidbody() const = 0;
};

// Squashes the ball when it bounces and stretches it in the air.
class BallSquashStretch {
 public:
  explicit BallSquashStretch(IBallSquashStretchContext& ball);

  void TrackFallSpeed();    // call in each physics step, after any code that changes the ball's speed
  void PlayBounceSquash();  // call as soon as a bounce has set the ball's speed
  void PlayDeathSquash();   // leaves the ball flat until UpdateBallStretch or Reset is called
  void UpdateBallStretch();
  void Reset();
  static const VTL_BallAnimation& Config();
  static float ProbeDistance();  // distance at which a falling ball begins to prepare for its landing

 private:
  Ref<Transform> Root() const;
  float VerticalSpeed() const;
  float GetStretchAmount(float speed) const;
  Vec3 Deformed(float speed, float horizontal, float vertical) const;
  float Softened(float scale) const;  // applies `settings_.strength` to a squash scale
  Vec3 GetSquashScale(float speed) const;
  Vec3 GetAirStretchScale() const;
  float GetLeadInAmount() const;
  void SquashThen(Vec3 scale);

  IBallSquashStretchContext& player_;
  const BallSquashStretchSettings& settings_;
  Vec3 baseScale_;
  Playback squashSequence_;      // while it plays, nothing else scales the ball
  float lastDownwardSpeed_ = 0;  // speed of the last fall
};

}  // namespace game
