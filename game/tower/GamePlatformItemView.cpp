#include "game/tower/GamePlatformItemView.h"

#include "engine/scene/GameObject.h"
#include "game/config/TowerConfigs.h"

namespace game {

void GamePlatformItemView::SetVersus(bool toggle) {
  for (const Ref<GameObject>& part : Versus) {
    if (part) part->SetActive(toggle);
  }
}

void GamePlatformItemView::TrySwitchBoostPowerUpModel() {
  if (Type != GamePlatformItemType::BoostPowerup) return;
  const bool fresh = Config<BoostPowerUpNewModelConfig>().IsEnabled;
  if (m_newModel) m_newModel->SetActive(fresh);
  if (m_oldModel) m_oldModel->SetActive(!fresh);
}

}  // namespace game
