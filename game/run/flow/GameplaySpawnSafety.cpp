#include "game/run/flow/GameplaySpawnSafety.h"

#include <algorithm>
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

bool IsSolid(const Collider& collider) { return collider.IsAwake() && !collider.IsTrigger(); }

bool CanLand(const Ref<Body>& player) {
  return std::ranges::any_of(player->Object().FindAllBelow<Collider>(), [&](const Ref<Collider>& collider) {
    return IsSolid(*collider) && collider->MovedBy() == player;
  });
}

// True if the platform has a solid collider below `from`. Ignores other objects between them.
bool Carries(GameObject& platform, Vec3 from) {
  constexpr float spare = 0.1f;
  return std::ranges::any_of(platform.FindAllBelow<Collider>(), [&](const Ref<Collider>& collider) {
    const float reach = from.y - collider->WorldBounds().low.y + spare;
    return IsSolid(*collider) && std::isfinite(reach) && reach > 0 && CastRay(from, -Vec3::Up, reach, *collider);
  });
}
}  // namespace

bool GameplaySpawnSafety::IsFinite(Vec3 vector) {
  return std::isfinite(vector.x) && std::isfinite(vector.y) && std::isfinite(vector.z);
}

void GameplaySpawnSafety::Validate(Ref<Body> player, Vec3 expectedPosition, Ref<GameObject> startingPlatform,
                                   Ref<Camera> camera) {
  if (!player || !camera || &player->Object().HomeScene() != &camera->Object().HomeScene()) {
    Fail("Gameplay spawn has no scene-local gameplay camera.");
  }
  if (!player->IsKinematic() || player->DetectsCollisions()) {
    Fail("Gameplay spawn validation requires suspended player physics.");
  }
  const Vec3 position = player->Place().Position();
  const bool isFinite = IsFinite(position) && IsFinite(expectedPosition);
  if (!isFinite || (position - expectedPosition).Length() > tolerance) {
    Fail("Gameplay spawn position was not restored: " + ToText(position) + ", expected " + ToText(expectedPosition) +
         ".");
  }
  if (!startingPlatform || !startingPlatform->IsActiveInScene() ||
      &startingPlatform->HomeScene() != &player->Object().HomeScene()) {
    Fail("Gameplay starting platform is missing or inactive.");
  }
  if (!CanLand(player) || !Carries(*startingPlatform, position)) {
    Fail("Gameplay spawn has no enabled starting-platform collision beneath the player.");
  }
}

}  // namespace game
