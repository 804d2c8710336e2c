#include "game/run/obstacles/PlatformGlassReaction.h"

#include "base/Random.h"
#include "engine/audio/Sound.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/common/helpers/Expected.h"
#include "game/levels/rings/Tags.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/ball/mc.h"
#include "game/run/effects/PlayerDecalController.h"
#include "game/run/tower/Base.h"

namespace game {

void PlatformGlassReaction::OnContactBegin(const Contact& contact) {
  if (!contact.other) return;
  if (contact.other->FindAbove<mc>() || contact.other->Object().Tag() == tags::Bot) BreakGlass(true);
}

void PlatformGlassReaction::BreakGlass(bool withSound) {
  if (std::exchange(isBroken_, true)) return;
  if (const Ref<Collider> surface = Get<Collider>()) surface->SetEnabled(false);
  const Ref<Sound> sound = Get<Sound>();
  if (withSound && sound) sound->Play();
  HapticController::Play(HapticPreset::Medium);
  StartRoutine(Shatter());
}

static void Vanish(Transform& piece) {
  if (const Ref<mc> ball = Expected<mc>()) ball->PlayerDecalControllerSystem().RemoveDecalsOn(piece);
  piece.Object().Destroy();
}

// Lets the pieces fly. They leave the ring first, since the ring may break or be destroyed during the flight. Each
// piece is destroyed by its own delayed call.
Routine PlatformGlassReaction::Shatter() {
  constexpr float pushPerSecond = 30, spinPerSecond = 1000;
  co_await NextFrame();  // a ball in fever still needs the parent to find the ring of the glass
  std::vector<Ref<Transform>> pieces;
  for (Transform* piece : Place().Children()) pieces.push_back(piece);
  const Ref<Base> tower = Base::Instance();
  for (const Ref<Transform>& piece : pieces) {
    piece->SetParent(nullptr, Transform::Keep::World);
    if (tower) tower->RegisterDetachedLevelObject(piece->Object());
  }
  Place().SetParent(nullptr, Transform::Keep::World);
  if (tower) tower->RegisterDetachedLevelObject(Object());
  pieces.push_back(Place());  // the glass itself, with the splat of the ball on it
  for (const Ref<Transform>& piece : pieces) CallAfter(piece, Seconds(1), [&place = *piece] { Vanish(place); });

  float speed = 0;
  for (float time = 0; time < 1; time += Clock::SmoothedFrameTime()) {
    const float step = Clock::SmoothedFrameTime();
    speed += Body::Gravity().y * 0.6f * step;
    for (std::size_t i = 0; i < pieces.size(); ++i) {
      if (!pieces[i]) continue;
      Transform& piece = *pieces[i];
      const Vec3 up = piece.Up();
      const float push = pushPerSecond * std::sin(20 * std::cos(static_cast<float>(i)) + time);
      piece.SetPosition(piece.Position() + Vec3{push - up.x, 5 * speed, -up.z} * step);
      for (const Vec3 axis : {Vec3{1, 0, 0}, Vec3{0, 1, 0}, Vec3{0, 0, 1}}) {
        piece.Turn(axis, Random::OfDecoration().Between(0.0f, spinPerSecond) * step);
      }
    }
    co_await NextFrame();
  }
}

void PlatformGlassReactionTrigger::OnTriggerEnter(Collider& other) {
  const Ref<mc> ball = other.FindAbove<mc>();
  const Ref<PlatformGlassReaction> glass = FindAbove<PlatformGlassReaction>();
  if (ball && glass && (ball->onFever || ball->isInBoost)) glass->BreakGlass(true);
}

}  // namespace game
