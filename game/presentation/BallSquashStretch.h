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
  IBallSquashStretchContext& player;
  Vec3 baseScale;
  Playback squashSequence;
  float lastDownwardSpeed = 0;
  bool isSquashing = false;
};

}  // namespace game
