#include "game/home/sagamap/SagaMapButton.h"

#include "engine/scene/GameObject.h"
#include "game/common/config/FeatureManager.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/home/tabs/NavBarLegacyGenericButton.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/run/flow/SceneLoader.h"

namespace game {

void SagaMapButton::OnStart() {
  if (!Config<KWZRemoteConfig>().SagaMap || FeatureManager::Config().SkipSagaMap) return Object().SetActive(false);
  const Ref<NavBarLegacyGenericButton> tab = Get<NavBarLegacyGenericButton>();
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  if (staysOnMap || !tab || tab->buttonType != NavBarButtonType::Map || !scenes) return;
  scenes->OnSagaMapActiveChanged.Add(this, &SagaMapButton::OnSagaMapActiveChanged);
  OnSagaMapActiveChanged(scenes->IsInHomeView());
}

void SagaMapButton::OnSagaMapActiveChanged(bool isActive) {
  Object().SetActive(!isActive && !SceneLoader::IsWithinSkipSagaMapLevels());
}

void SagaMapButton::Leave(bool toWorldMap) {
  VortelAnalyticsManager::Track("SagaMapButtonVisit");
  if (const Ref<SceneLoader> scenes = Expected<SceneLoader>()) scenes->LevelOver(true, toWorldMap, true);
}

}  // namespace game
