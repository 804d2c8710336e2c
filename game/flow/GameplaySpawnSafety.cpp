#include "game/flow/GameplaySpawnSafety.h"

#include <cmath>
#include <stdexcept>

#include "base/Text.h"
#include "engine/physics/Body.h"
#include "engine/physics/Casts.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"

namespace game {
namespace {
constexpr float tolerance = 0.05f;

[[noreturn]] void Fail(const std::string& reason) { throw std::logic_error(reason); }
std::string ToText(Vec3 v) { return Format("({:.2f}, {:.2f}, {:.2f})", v.x, v.y, v.z); }

bool HasSolidCollider(GameObject& object) {
  for (const Ref<Collider>& collider : object.FindAllBelow<Collider>()) {
    if (collider->IsAwake() && !collider->IsTrigger()) return true;
  }
  return false;
}

bool Carries(GameObject& platform, Vec3 from) {
  const float reach = 1000;
  const Hit hit = CastRay(from, -Vec3::Up, reach, Layer::Platform);
  if (!hit) return false;
  for (Ref<Transform> place = hit.collider->Place(); place; place = place->Parent()) {
    if (place == Ref<Transform>(platform.Place())) return true;
  }
  return false;
}
}  // namespace

void GameplaySpawnSafety::Validate(Ref<Body> player, Vec3 expectedPosition, Ref<GameObject> startingPlatform,
                                   Ref<Camera> camera) {
  if (!player || !camera || &player->Object().HomeScene() != &camera->Object().HomeScene()) {
    Fail("Gameplay spawn has no scene-local gameplay camera.");
  }
  if (!player->IsKinematic() || player->DetectsCollisions()) {
    Fail("Gameplay spawn validation requires suspended player physics.");
  }
  const Vec3 position = player->Place().Position();
  const float away = (position - expectedPosition).Length();
  if (!std::isfinite(away) || away > tolerance) {
    Fail("Gameplay spawn position was not restored: " + ToText(position) + ", expected " + ToText(expectedPosition) +
         ".");
  }
  if (!startingPlatform || !startingPlatform->IsActiveInScene() ||
      &startingPlatform->HomeScene() != &player->Object().HomeScene()) {
    Fail("Gameplay starting platform is missing or inactive.");
  }
  if (!HasSolidCollider(player->Object()) || !Carries(*startingPlatform, position)) {
    Fail("Gameplay spawn has no enabled starting-platform collision beneath the player.");
  }
}

}  // namespace game
