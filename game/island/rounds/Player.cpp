/*
 * Moves and dresses the ball, while the meaning of a contact is left to subscribers.
 * OnContactBegin spins the ball and calls onHitDisk, whose receiver can answer with OnNormalHit,
 * OnGlowHit or OnDeath. A bounce only sets a flag, and OnLateFrame turns it into a velocity, so
 * several contacts in one frame give one kick. Colours are copied from the current look into the
 * one material playerRef, which trail and splashes then follow. A kinematic body marks the ball as
 * paused or dead.
 */
#include "game/island/rounds/Player.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "engine/render/Trail.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "game/common/config/BallConfigs.h"
#include "game/island/rounds/CollectibleItem.h"
#include "game/run/effects/ParticleEffects.h"

namespace game {
namespace {
constexpr Vec3 restingPlace = {0.3688307f, 25, -8.6f};
constexpr float crushed = 0.74f;  // scale of the height after a deadly contact
constexpr float kick = 60;
constexpr float topDrag = 1.7f, bottomDrag = 1.4f;

// Player::Play hides this function inside the class, so the members call it as game::Play.
void Play(const Ref<Particles>& particles) {
  if (particles) particles->Play();
}
void Show(const Ref<Component>& effect, bool on) {
  if (effect) SetActive(effect->Object(), on);
}
void TakeColors(Material& material, const Material& from) {
  for (const char* part : {"_MidColor", "_ColorMain", "_SpecColor"}) material.SetColor(part, from.Color(part));
}
}  // namespace

void Player::OnCreated() {
  // Must exist before the first frame, since the frame and physics callbacks use it without a
  // test.
  squash_ = std::make_unique<BallSquashStretch>(static_cast<IBallSquashStretchContext&>(*this));
  // The absolute value makes gravity pull down whichever sign the configured number has.
  Body::SetGravity({0, -std::abs(static_cast<float>(Config<KWGameplayTweaksConfig>().Gravity)), 0});
}

void Player::OnStart() {
  if (!playerMats.empty()) playerCurrentMat = playerMats.front();
  ShowColors();
}

// ---- position ----

void Player::Pause() { rigidBody->SetKinematic(true); }
void Player::Play() { rigidBody->SetKinematic(false); }

void Player::ResetPosition() {
  Show(trail, false);  // also clears the trail
  Place().SetPosition(restingPlace);
  // The exchange also empties sizeInLife_, so the next death records the scale afresh.
  if (sizeInLife_) Place().SetScale(*std::exchange(sizeInLife_, std::nullopt));
  rigidBody->SetKinematic(false);
  Show(trail, true);
}

void Player::SetDragValue(float progress) {
  // The damping falls on the way down: without automatic play, it is 1.7 at the start, 1.55
  // halfway and 1.4 at the end.
  const float start = isAutoPlay_ ? startDrag : topDrag, end = isAutoPlay_ ? finalDrag : bottomDrag;
  rigidBody->SetDamping(Mix(start, end, std::clamp(progress, 0.0f, 1.0f)));
}

// ---- contacts ----

void Player::OnContactBegin(const Contact& contact) {
  if (!rigidBody->IsKinematic()) Spin();  // a second contact in the same step must not turn a dead ball
  const Vec3 place = Place().Position();
  // Also called for a kinematic ball, so the subscriber has to cope with contacts after a death or
  // during a pause.
  if (onHitDisk) onHitDisk(contact, place.x, place.z, GetSplashColor());
}

void Player::OnTriggerEnter(Collider& collider) {
  if (collider.Object().Tag() != "Collectible" || !onCollectible) return;
  if (const Ref<CollectibleItem> item = collider.FindAbove<CollectibleItem>()) onCollectible(*item);
}

void Player::Bounce(const Ref<Particles>& splash) {
  // The flag stays set until the late frame, so a second contact in between neither splashes again
  // nor ends a glow that began after the first.
  if (setUpVelocity_) return;
  setUpVelocity_ = true;
  // In automatic play the glow lasts until SetAutoPlay(false), otherwise one bounce uses it up.
  if (!isAutoPlay_) GlowOff();
  game::Play(splash);
}
void Player::PlaySplash() { game::Play(psSplash); }
void Player::PlayBigSplash() { game::Play(extraSplash); }
void Player::OnNormalHit() { Bounce(psSplash); }
void Player::OnGlowHit() { Bounce(extraSplash); }

void Player::OnDeath() {
  Pause();
  rotDirection_ = {};
  // Keeps the first recorded scale, so a second call does not crush the ball further: the height
  // stays at 0.74 and does not drop to 0.55.
  if (!sizeInLife_) sizeInLife_ = Place().Scale();
  Place().SetScale({sizeInLife_->x, sizeInLife_->y * crushed, sizeInLife_->z});
  if (psSplash) psSplash->Stop();
  GlowOff();  // the fever may have begun even if the ball does not glow yet
  game::Play(psShieldBreak);
  game::Play(extraSplashDeath);
}

// ---- every frame ----

void Player::Spin() {
  Random& random = Random::OfDecoration();
  rotDirection_.x = random.Between(-1.0f, 1.0f);
  rotDirection_.y = random.Between(-1.0f, 1.0f);
  rotDirection_.z = random.Between(-1.0f, 1.0f);
  if (!Config<VTL_BallAnimation>().BallSquashAnimationEnabled) anim->Play("Base Layer.Splash");
}

void Player::OnFrame() {
  squash_->UpdateBallStretch();
  // Compares the squared length, so the spin ends below a length of 0.01; the fading alone would
  // only approach zero.
  if (Dot(rotDirection_, rotDirection_) < 0.0001f) {
    rotDirection_ = {};
    return;
  }
  const float seconds = Clock::SmoothedFrameTime();
  const Vec3 degrees = rotDirection_ * (1000 * seconds);
  // Only the animated visual turns; the physics body keeps its rotation.
  Transform& visual = anim->Place();
  visual.SetLocalRotation(visual.LocalRotation() * Rotation::Euler(degrees.x, degrees.y, degrees.z));
  // At 1/60 s, the axis loses a thirtieth of its length per frame, and the spin slows down with
  // it.
  rotDirection_ = Mix(rotDirection_, {}, 2 * seconds);
}

void Player::OnLateFrame() {
  const bool up = std::exchange(setUpVelocity_, false);
  // The upward kick goes first. The second exchange is skipped then, so a waiting downward kick
  // stays for the next late frame.
  if (!up && !std::exchange(setUpVelocityDown_, false)) return;
  // The flags are already cleared here, so a kick requested for a paused ball is dropped and does
  // not fire after Play.
  if (rigidBody->IsKinematic()) return;
  rigidBody->SetVelocity({0, up ? kick : -kick, 0});
  if (up) squash_->PlayBounceSquash();
}

void Player::OnPhysicsStep() {
  // Applies to the speed in any direction and replaces it with a straight fall at maxSpeed. A
  // maxSpeed of 0 or less switches the limit off.
  if (isAutoPlay_ && !rigidBody->IsKinematic() && rigidBody->Velocity().Length() > maxSpeed && maxSpeed > 0) {
    rigidBody->SetVelocity({0, -maxSpeed, 0});
  }
  // Comes after the limit, so the tracker sees the speed that the ball really keeps.
  squash_->TrackFallSpeed();
}

Ref<Collider> Player::bounceSphereCollider() const { return foot; }

// ---- automatic play ----

void Player::SetAutoPlay(bool val) {
  // Acts only on a change, so repeating the same value gives no further kick or splash.
  if (val && !isAutoPlay_) {
    setUpVelocityDown_ = true;
    KeepAutoPlay();
    GlowOn();
  } else if (!val && isAutoPlay_) {
    GlowOff();
  }
  isAutoPlay_ = val;
}

void Player::KeepAutoPlay() {
  Spin();
  PlaySplash();
}

void Player::SetMaxSpeed(float val, float dragAtStart, float dragAtStop) {
  maxSpeed = val;
  startDrag = dragAtStart;
  finalDrag = dragAtStop;
}

// ---- look ----

void Player::GlowOn() {
  // Leaves early if already glowing, so the fire and the colours are not set up again.
  if (IsGlowing) return;
  IsGlowing = true;
  Show(psGlow, true);
  SetFever(true);
  ShowColors();
}

void Player::GlowOff() {
  IsGlowing = false;
  Show(psGlow, false);
  SetFever(false);
  ShowColors();
}

void Player::SetFever(bool on) {
  Show(psBurn, on);
  Show(psBurn1, on);
}

void Player::SetFeverColor() { Wear(playerRefSuper); }
void Player::ShowColors() { IsGlowing ? SetFeverColor() : Wear(playerCurrentMat); }

void Player::Wear(const Ref<Material>& look) {
  // Without a look or a material, the previous colours remain.
  if (!look || !playerRef) return;
  TakeColors(*playerRef, *look);
  const Color color = look->Color("_MidColor");
  if (trail) trail->SetColor(color);
  for (const Ref<Particles>& drops : {psSplash, extraSplashDeath}) {
    // Skips an unchanged colour, so a style is only replaced when necessary.
    if (!drops || drops->Style().color == color) continue;
    ParticleStyle style = drops->Style();
    style.color = style.endColor = color;
    drops->SetStyle(std::move(style));
  }
}

// Reads the material and not the current look, so a glowing ball splashes in its fever colour.
Color Player::GetSplashColor() const { return playerRef ? playerRef->Color("_MidColor") : Color::White; }

}  // namespace game
