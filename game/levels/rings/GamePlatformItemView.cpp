#include "game/levels/rings/GamePlatformItemView.h"

#include "engine/scene/GameObject.h"
#include "game/common/config/TowerConfigs.h"
#include "game/common/helpers/Objects.h"

namespace game {

void GamePlatformItemView::SetVersus(bool toggle) { SetActiveAll(Versus, toggle); }

void GamePlatformItemView::TrySwitchBoostPowerUpModel() {
  if (Type != GamePlatformItemType::BoostPowerup) return;
  const bool fresh = Config<BoostPowerUpNewModelConfig>().IsEnabled;
  if (newModel) newModel->SetActive(fresh);
  if (oldModel) oldModel->SetActive(!fresh);
}

}  // namespace game
