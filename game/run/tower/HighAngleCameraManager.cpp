#include "game/run/tower/HighAngleCameraManager.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/LookConfigs.h"

namespace game {

void HighAngleCameraManager::ApplyConfiguration() {
  const KWZHighAngleCameraConfig& config = Config<KWZHighAngleCameraConfig>();
  if (!config.HighAngleCamera || !mainCameraObject) return;
  mainCameraObject->Place().SetLocalRotation(Rotation::Euler(static_cast<float>(config.Angle), 0, 0));
  mainCameraObject->Place().SetLocalPosition({0, static_cast<float>(config.VerticalOffset), 0});
}

}  // namespace game
