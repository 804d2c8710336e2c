#include "game/meta/saga/map/SagaMapCloudsController.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/config/FeatureManager.h"
#include "game/meta/saga/map/SagaMapCameraController.h"

namespace game {

static float ZOf(const Ref<GameObject>& cloud) { return cloud->Place().Position().z; }

void SagaMapCloudsController::OnStart() { _isEnabled = FeatureManager::Config().SagaMapRework; }

void SagaMapCloudsController::OnFrame() {
  const auto camera = SagaMapCameraController::Instance();
  if (!_isEnabled || !camera) return;
  const Vec2 seen = camera->VisibleRange();
  for (const Ref<GameObject>& cloud : _clouds) {
    if (ZOf(cloud) < seen.x) {
      MoveTo(*_clouds.front(), ZOf(_clouds.back()) + _spacing);
      std::rotate(_clouds.begin(), _clouds.begin() + 1, _clouds.end());
      return;
    }
    if (ZOf(cloud) > seen.y) {
      MoveTo(*_clouds.back(), ZOf(_clouds.front()) - _spacing);
      std::rotate(_clouds.begin(), _clouds.end() - 1, _clouds.end());
      return;
    }
  }
}

void SagaMapCloudsController::MoveTo(GameObject& cloud, float z) {
  Vec3 place = cloud.Place().Position();
  place.z = z;
  cloud.Place().SetPosition(place);
}

}  // namespace game
