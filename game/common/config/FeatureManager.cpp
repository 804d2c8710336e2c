/*
 * Connects feature switches to the configuration records. Each switch holds a function that reads
 * its record when asked, so a changed configuration takes effect without rebuilding the switches.
 */
#include "game/common/config/FeatureManager.h"

#include "base/Log.h"
#include "game/common/config/CollectionConfigs.h"
#include "game/common/config/LeagueConfigs.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/config/MapConfigs.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/KeepFirst.h"

namespace game {

// Lets a failing lookup count as switched off, so a plain `if` on a feature does not throw.
Feature::operator bool() const {
  try {
    return IsEnabled();
  } catch (...) {
    base::LogException("feature");
    return false;
  }
}

// The lambdas must call Config themselves: a value read here would stay fixed. BonusEnd reads no
// record and is on.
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

// Without a manager, returns a static set that outlives the call. Otherwise the reference points
// into the manager and is valid only as long as it.
const FeatureConfiguration& FeatureManager::Config() {
  static const FeatureConfiguration usual;
  const Ref<FeatureManager> manager = Instance();
  return manager ? manager->configuration : usual;
}

}  // namespace game
