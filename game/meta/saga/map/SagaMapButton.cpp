#include "game/meta/saga/map/SagaMapButton.h"

#include "engine/scene/GameObject.h"
#include "game/config/FeatureManager.h"
#include "game/config/LevelConfigs.h"
#include "game/flow/SceneLoader.h"
#include "game/flow/VortelAnalyticsManager.h"

namespace game {

void SagaMapButton::OnStart() {
  if (!Config<KWZRemoteConfig>().SagaMap || FeatureManager::Config().SkipSagaMap) Object().SetActive(false);
}

void SagaMapButton::Leave(bool toWorldMap) {
  if (const auto analytics = VortelAnalyticsManager::Instance()) analytics->SendCustomEvent("SagaMapButtonVisit");
  if (const Ref<SceneLoader> scenes = SceneLoader::Instance()) scenes->LevelOver(true, toWorldMap, true);
}

}  // namespace game
