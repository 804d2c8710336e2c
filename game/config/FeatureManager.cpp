#include "game/config/FeatureManager.h"

#include "base/Log.h"
#include "game/config/CollectionConfigs.h"
#include "game/config/LeagueConfigs.h"
#include "game/config/LookConfigs.h"
#include "game/config/MapConfigs.h"
#include "game/config/MissionConfigs.h"
#include "game/config/ServiceConfigs.h"
#include "game/kits/KeepFirst.h"

namespace game {

Feature::operator bool() const {
  try {
    return IsEnabled();
  } catch (...) {
    base::LogException("feature");
    return false;
  }
}

FeatureConfiguration::FeatureConfiguration()
    : LetterCollection([] { return Config<KWZLetterCollectionConfig>().LetterCollection; }),
      BonusEnd([] { return true; }),
      SingularMissions([] { return Config<SingularMissionsConfig>().IsEnabled; }),
      WorldLeaderboard([] { return Config<WorldLeaderboardConfig>().IsEnabled; }),
      Notifications([] { return Config<NotificationsConfig>().IsEnabled; }),
      ImprovedGraphics([] { return Config<ImprovedGraphicsConfig>().IsEnabled; }),
      ImprovedGraphicsv2([] { return Config<ImprovedGraphicsConfig>().ImprovedGameplayGraphicsV2Enabled; }),
      SagaMapRework([] { return Config<SagaMapReworkConfig>().IsEnabled; }),
      SkipSagaMap([] { return Config<SkipSagaMapConfig>().IsEnabled; }),
      SkipSagaMapOnFirstLevels([] { return Config<VTL_SkipSagaMapOnFirstLevels>().isEnabled; }) {}

void FeatureManager::OnCreated() {
  if (KeepFirst(instance_, *this)) Object().KeepBetweenScenes();
}

const FeatureConfiguration& FeatureManager::Config() {
  static const FeatureConfiguration usual;
  const Ref<FeatureManager> manager = Instance();
  return manager ? manager->configuration : usual;
}

}  // namespace game
