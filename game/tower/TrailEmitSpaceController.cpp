#include "game/tower/TrailEmitSpaceController.h"

#include "engine/physics/Body.h"
#include "engine/render/Trail.h"
#include "engine/scene/Transform.h"
#include "game/config/RunConfigs.h"

namespace game {

void TrailEmitSpaceController::OnCreated() {
  const Ref<Body> ball = FindAbove<Body>();
  _legacyParent = ball ? ball->Place() : Place();
}

void TrailEmitSpaceController::OnLateFrame() {
  if (!trail || !trail->IsAwake() || Config<GraphicSettingsConfig>().worldSpacePlayerTrail) return;
  const Vec3 ball = _legacyParent->Position();
  _positions = trail->Points();
  for (Vec3& point : _positions) point = {ball.x, point.y, ball.z};
  trail->SetPoints(_positions);
}

}  // namespace game
