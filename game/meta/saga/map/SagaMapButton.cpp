#include "game/meta/saga/map/SagaMapButton.h"

#include "engine/scene/GameObject.h"
#include "game/config/FeatureManager.h"
#include "game/config/LevelConfigs.h"
#include "game/flow/SceneLoader.h"
#include "game/services/VortelAnalyticsManager.h"
#include "game/ui/navbar/NavBarLegacyGenericButton.h"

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
  if (const Ref<SceneLoader> scenes = SceneLoader::Instance()) scenes->LevelOver(true, toWorldMap, true);
}

}  // namespace game
