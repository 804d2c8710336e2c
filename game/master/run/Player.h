#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "game/Game.h"
#include "game/presentation/BallSquashStretch.h"
#include "game/presentation/BallSquashStretchSettings.h"

namespace engine {
class Animator;
class SphereCollider;
class Trail;
}  // namespace engine

namespace game {
class CollectibleItem;

// The ball of the second mode. It bounces and shows how it feels; what a contact means is decided by whoever listens.
class Player : public Component, private IBallSquashStretchContext {
 public:
  std::function<void(CollectibleItem&)> onCollectible;
  std::function<void(const Contact&, float x, float z, Color splash)> onHitDisk;

  // ---- placed by the author ----
  Ref<Body> rigidBody;
  Ref<SphereCollider> foot;
  Ref<Transform> skinRoot;
  Ref<engine::Animator> anim;
  Ref<Particles> psSplash, psShieldBreak, extraSplash, extraSplashDeath;
  Ref<Particles> psGlow, psBurn, psBurn1;  // their objects are awake while it glows, or falls fast
  Ref<engine::Trail> trail;                // may be missing, as all particles
  Ref<Material> playerRef;                 // what it wears: takes the colours of one of the following
  std::vector<Ref<Material>> playerMats;   // how it may look; it begins with the first one
  Ref<Material> playerCurrentMat;          // how it looks
  Ref<Material> playerRefSuper;            // how it glows
  BallSquashStretchSettings squashStretch;

  // ---- when it plays by itself ----
  float maxSpeed = 60;
  float startDrag = 1.7f, finalDrag = 1.4f;  // air damping at the top and at the bottom of a chunk
  void SetAutoPlay(bool val);
  void ToggleAutoPlay(bool val) { SetAutoPlay(val); }
  bool IsAutoPlay() const { return isAutoPlay_; }
  bool GetAutoPlay() const { return IsAutoPlay(); }
  void KeepAutoPlay();  // it breaks a disk on its way
  void SetMaxSpeed(float val, float dragAtStart, float dragAtStop);

  void Pause();
  void Play();
  void ResetPosition();               // over the first disk
  void SetDragValue(float progress);  // how far it has come in its chunk, 0 to 1

  // What a contact does to it.
  void OnNormalHit();
  void OnGlowHit();
  void OnDeath();
  void PlaySplash();
  void PlayBigSplash();

  // Glowing, its next contact breaks the disk.
  bool IsGlowing = false;
  void GlowOn();
  void GlowOff();
  void SetFever(bool on);  // the fire behind it

  void SetFeverColor();
  void ShowColors();  // again after the looks have changed
  Color GetSplashColor() const;
  Transform& GetSkinRoot() const { return *skinRoot; }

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
  Vec3 rotDirection_;                                       // of its spin
  bool setUpVelocity_ = false, setUpVelocityDown_ = false;  // kicks that the end of the frame gives
  bool isAutoPlay_ = false;
  std::optional<Vec3> sizeInLife_;  // of a dead one
};

}  // namespace game
