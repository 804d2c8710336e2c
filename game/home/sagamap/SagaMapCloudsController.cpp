#include "game/home/sagamap/SagaMapCloudsController.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/FeatureManager.h"
#include "game/home/sagamap/SagaMapCameraController.h"

namespace game {

static float ZOf(const Ref<GameObject>& cloud) { return cloud->Place().Position().z; }

void SagaMapCloudsController::OnStart() { isEnabled_ = FeatureManager::Config().SagaMapRework; }

void SagaMapCloudsController::OnFrame() {
  const auto camera = SagaMapCameraController::Instance();
  if (!isEnabled_ || !camera) return;
  std::erase(clouds, nullptr);  // destroyed clouds
  const Vec2 seen = camera->VisibleRange();
  for (auto cloud = clouds.begin(); cloud != clouds.end(); ++cloud) {
    if (ZOf(*cloud) < seen.x) {
      MoveTo(**cloud, ZOf(clouds.back()) + spacing);
      std::rotate(cloud, cloud + 1, clouds.end());
      return;
    }
    if (ZOf(*cloud) > seen.y) {
      MoveTo(**cloud, ZOf(clouds.front()) - spacing);
      std::rotate(clouds.begin(), cloud, cloud + 1);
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
