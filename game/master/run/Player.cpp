#include "game/master/run/Player.h"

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
#include "game/config/BallConfigs.h"
#include "game/master/run/CollectibleItem.h"

namespace game {
namespace {
constexpr Vec3 restingPlace = {0.3688307f, 25, -8.6f};
constexpr Vec3 crushed = {1, 0.74f, 1};  // by what kills it
constexpr float kick = 60;
constexpr float topDrag = 1.7f, bottomDrag = 1.4f;

void Play(const Ref<Particles>& particles) {
  if (particles) particles->Play();
}
void Show(const Ref<Particles>& particles, bool on) {
  if (particles) particles->Object().SetActive(on);
}
void TakeColors(Material& material, const Material& from) {
  for (const char* part : {"_MidColor", "_ColorMain", "_SpecColor"}) material.SetColor(part, from.Color(part));
}
}  // namespace

void Player::OnCreated() {
  squash = std::make_unique<BallSquashStretch>(static_cast<IBallSquashStretchContext&>(*this));
  Body::SetGravity({0, -std::abs(static_cast<float>(Config<KWGameplayTweaksConfig>().Gravity)), 0});
}

// ---- where it is ----

void Player::Pause() { _rigidBody->SetKinematic(true); }
void Player::Play() { _rigidBody->SetKinematic(false); }

void Player::ResetPosition() {
  _trail->Object().SetActive(false);
  _trail->Clear();
  Place().SetPosition(restingPlace);
  Place().SetScale(1);
  _rigidBody->SetKinematic(false);
  _trail->Object().SetActive(true);
}

void Player::SetDragValue(float progress) {
  const float start = IsAutoPlay ? _startDrag : topDrag, end = IsAutoPlay ? _finalDrag : bottomDrag;
  _rigidBody->SetDamping(Mix(start, end, progress));
}

// ---- contacts ----

void Player::OnContactBegin(const Contact& contact) {
  Spin();
  const Vec3 place = Place().Position();
  if (onHitDisk) onHitDisk(contact, place.x, place.z, GetSplashColor());
}

void Player::OnTriggerEnter(Collider& collider) {
  if (collider.Object().Tag() != "Collectible" || !onCollectible) return;
  if (const Ref<CollectibleItem> item = collider.FindAbove<CollectibleItem>()) onCollectible(*item);
}

void Player::Bounce(const Ref<Particles>& splash) {
  if (_setUpVelocity) return;
  _setUpVelocity = true;
  if (!IsAutoPlay) GlowOff();
  game::Play(splash);
}
void Player::OnNormalHit() { Bounce(_psSplash); }
void Player::OnGlowHit() { Bounce(_extraSplash); }

void Player::OnDeath() {
  Pause();
  _rotDirection = {};
  Place().SetScale(crushed);
  if (_psSplash) _psSplash->Stop();
  if (_psGlow) _psGlow->Stop();
  game::Play(_psShieldBreak);
  game::Play(_extraSplashDeath);
}

// ---- in every frame ----

void Player::Spin() {
  Random& random = Random::OfDecoration();
  _rotDirection.x = random.Between(-1.0f, 1.0f);
  _rotDirection.y = random.Between(-1.0f, 1.0f);
  _rotDirection.z = random.Between(-1.0f, 1.0f);
  if (!Config<VTL_BallAnimation>().BallSquashAnimationEnabled) _anim->Play("Base Layer.Splash");
}

void Player::OnFrame() {
  squash->UpdateBallStretch();
  if (Dot(_rotDirection, _rotDirection) < 0.0001f) {
    _rotDirection = {};
    return;
  }
  const float seconds = Clock::SmoothedFrameTime();
  const Vec3 degrees = _rotDirection * (1000 * seconds);
  Transform& visual = _anim->Place();
  visual.SetLocalRotation(visual.LocalRotation() * Rotation::Euler(degrees.x, degrees.y, degrees.z));
  _rotDirection = Mix(_rotDirection, {}, 2 * seconds);
}

void Player::OnLateFrame() {
  const bool up = std::exchange(_setUpVelocity, false);
  if (!up && !std::exchange(_setUpVelocityDown, false)) return;
  if (_rigidBody->IsKinematic()) return;
  _rigidBody->SetVelocity({0, up ? kick : -kick, 0});
  if (up) squash->PlayBounceSquash();
}

void Player::OnPhysicsStep() {
  if (IsAutoPlay && !_rigidBody->IsKinematic() && _rigidBody->Velocity().Length() > _maxSpeed && _maxSpeed > 0) {
    _rigidBody->SetVelocity({0, -_maxSpeed, 0});
  }
  squash->TrackFallSpeed();
}

Ref<Collider> Player::bounceSphereCollider() const { return foot; }

// ---- by itself ----

void Player::SetAutoPlay(bool val) {
  if (val && !IsAutoPlay) {
    _setUpVelocityDown = true;
    KeepAutoPlay();
    GlowOn();
  } else if (!val && IsAutoPlay) {
    GlowOff();
  }
  IsAutoPlay = val;
}

void Player::KeepAutoPlay() {
  Spin();
  game::Play(_psSplash);
}

// ---- how it looks ----

void Player::GlowOn() {
  if (IsGlowing) return;
  IsGlowing = true;
  Show(_psGlow, true);
  SetFever(true);
  ShowColors();
}

void Player::GlowOff() {
  const bool wasGlowing = std::exchange(IsGlowing, false);
  Show(_psGlow, false);
  SetFever(false);
  if (wasGlowing) ShowColors();
}

void Player::SetFever(bool on) {
  Show(_psBurn, on);
  Show(_psBurn1, on);
}

void Player::ShowColors() {
  const Ref<Material> look = IsGlowing ? _playerRefSuper : _playerMats.empty() ? nullptr : _playerMats.front();
  if (!look || !_playerRef) return;
  TakeColors(*_playerRef, *look);
  const Color color = look->Color("_MidColor");
  _trail->SetColor(color);
  for (const Ref<Particles>& drops : {_psSplash, _extraSplashDeath}) {
    if (!drops) continue;
    ParticleStyle style = drops->Style();
    style.color = style.endColor = color;
    drops->SetStyle(std::move(style));
  }
}

Color Player::GetSplashColor() const { return _playerRef->Color("_MidColor"); }

}  // namespace game
