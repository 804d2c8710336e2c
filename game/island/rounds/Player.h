#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "game/common/Game.h"
#include "game/run/effects/BallSquashStretch.h"
#include "game/run/effects/BallSquashStretchSettings.h"

namespace engine {
class Animator;
class SphereCollider;
class Trail;
}  // namespace engine

namespace game {
class CollectibleItem;

// The ball of the second mode, with its movement and look. Subscribers decide what a contact means.
class Player : public Component, private IBallSquashStretchContext {
 public:
  std::function<void(CollectibleItem&)> onCollectible;
  std::function<void(const Contact&, float x, float z, Color splash)> onHitDisk;

  // ---- set in the scene ----
  Ref<Body> rigidBody;
  Ref<SphereCollider> foot;
  Ref<Transform> skinRoot;
  Ref<engine::Animator> anim;
  Ref<Particles> psSplash, psShieldBreak, extraSplash, extraSplashDeath;
  Ref<Particles> psGlow, psBurn, psBurn1;  // active while the ball glows or falls fast
  Ref<engine::Trail> trail;                // may be null, like all particles
  Ref<Material> playerRef;                 // the ball's material; copies the colours of the current look
  std::vector<Ref<Material>> playerMats;   // possible looks; the first one is the initial look
  Ref<Material> playerCurrentMat;          // the current look
  Ref<Material> playerRefSuper;            // the look while glowing
  BallSquashStretchSettings squashStretch;

  // ---- automatic play: the ball breaks every disk, and falls on without the player ----
  float maxSpeed = 60;
  float startDrag = 1.7f, finalDrag = 1.4f;  // air damping at the first and at the last disk of a round
  void SetAutoPlay(bool val);
  void ToggleAutoPlay(bool val) { SetAutoPlay(val); }
  bool IsAutoPlay() const { return isAutoPlay_; }
  bool GetAutoPlay() const { return IsAutoPlay(); }
  void KeepAutoPlay();  // call when a disk breaks in automatic play: the ball spins and splashes
  void SetMaxSpeed(float val, float dragAtStart, float dragAtStop);

  void Pause();
  void Play();
  void ResetPosition();               // moves the ball above the first disk
  void SetDragValue(float progress);  // share of the round's disks that the ball has passed, 0 to 1

  // Reactions to a contact.
  void OnNormalHit();
  void OnGlowHit();
  void OnDeath();
  void PlaySplash();

  // While the ball glows, its next contact breaks the disk.
  bool IsGlowing = false;
  void GlowOn();
  void GlowOff();
  void SetFever(bool on);  // shows or hides the fire behind the ball

  void SetFeverColor();
  void ShowColors();  // call after the looks have changed
  Color GetSplashColor() const;
  Transform& GetSkinRoot() const { return *skinRoot; }

  // ---- for callers outside this game ----
  void PlayBigSplash();

 private:
  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnPhysicsStep() override;
  void OnContactBegin(const Contact& contact) override;
  void OnTriggerEnter(Collider& collider) override;
  void OnDisabled() override { squash_->Reset(); }
  void Bounce(const Ref<Particles>& splash);
  void Spin();
  void Wear(const Ref<Material>& look);

  const BallSquashStretchSettings& ballSquashStretch() const override { return squashStretch; }
  Ref<Collider> bounceSphereCollider() const override;
  Ref<Collider> bounceCapsuleCollider() const override { return nullptr; }
  GameObject& gameObject() override { return Object(); }
  Ref<Body> m_rigidbody() const override { return rigidBody; }

  std::unique_ptr<BallSquashStretch> squash_;
  Vec3 rotDirection_;                                       // axis of the spin
  bool setUpVelocity_ = false, setUpVelocityDown_ = false;  // impulses to apply at the end of the frame
  bool isAutoPlay_ = false;
  std::optional<Vec3> sizeInLife_;  // original scale of a dead ball
};

}  // namespace game
