/*
 * Fills the shared configuration in two steps. On creation the loader stores the records of the
 * world map from WorldTable and subscribes to the end of the SDK's start. When that event arrives,
 * it fetches a record for each type in REMOTE_CONFIGS, limits it and stores it. Data gives access
 * to the live records at any time, but the tuned values are in them only once IsInitialized is
 * true.
 */
#include "game/common/config/RemoteConfigsLoader.h"

#include "engine/scene/GameObject.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/config/CollectionConfigs.h"
#include "game/common/config/EconomyConfig.h"
#include "game/common/config/LeagueConfigs.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/config/LevelEndConfigs.h"
#include "game/common/config/Limits.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/config/MapConfigs.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/config/RaceConfigs.h"
#include "game/common/config/RemoteConfigsData.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/config/SkinConfigs.h"
#include "game/common/config/SoundConfigs.h"
#include "game/common/config/TowerConfigs.h"
#include "game/common/config/VTL_SeasonalSkinEvents.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/KeepFirst.h"
#include "game/common/helpers/Table.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

namespace {
// The numbers of the world map. The tuning does not change them.
struct WorldNumbers {
  WorldV3Config WorldConfig;
  WorldV3ContinentSegmentationConfig ContinentSegmentationConfig;
  // Qualified because the member has the same name as its type and would otherwise change what
  // that name means within the struct.
  game::CountryMilestonesConfig CountryMilestonesConfig;
  PaintBucketInMainMenuConfig PaintBucketInMainMenu;
  GoldenShieldConfig GoldenShield;
  game::EconomyConfig EconomyConfig;
  static const base::Record& Fields();
};
RECORD_FIELDS(WorldNumbers, WorldConfig, ContinentSegmentationConfig, CountryMilestonesConfig, PaintBucketInMainMenu,
              GoldenShield, EconomyConfig)
}  // namespace

const RemoteConfigsData& RemoteConfigsLoader::Data() { return RemoteConfigsData::Live(); }
bool RemoteConfigsLoader::IsInitialized() { return instance_ && instance_->initialized_; }

void RemoteConfigsLoader::OnCreated() {
  // A second loader stops here, so it neither reads the table again nor subscribes to the SDK.
  if (!KeepFirst(instance_, *this)) return;
  Object().KeepBetweenScenes();
  WorldNumbers world = ReadTable<WorldNumbers>(WorldTable);
  SetConfig(std::move(world.WorldConfig));
  SetConfig(std::move(world.ContinentSegmentationConfig));
  SetConfig(std::move(world.CountryMilestonesConfig));
  SetConfig(std::move(world.PaintBucketInMainMenu));
  SetConfig(std::move(world.GoldenShield));
  SetConfig(std::move(world.EconomyConfig));
  sdk::MorvikTevla::SubscribeOnInitFinishedEvent(this, &RemoteConfigsLoader::OnMorvikTevlaInitFinished);
}

// Also called if the SDK failed to start: the tuning then has defaults for all records.
void RemoteConfigsLoader::OnMorvikTevlaInitFinished(const sdk::MorvikTevlaInitCallbackResult&) {
  const auto load = []<class T>(T record) {
    // Limits are applied before storing, so that readers get the limited values.
    Limits::Apply(record);
    SetConfig(std::move(record));
  };
#define LOAD(Type, name) load(sdk::MorvikTevla::GetItemOrDefault<Type>());
  REMOTE_CONFIGS(LOAD)
#undef LOAD
  initialized_ = true;
  // The flag is set before the event is raised, so that a handler that asks IsInitialized gets
  // true.
  OnInitialized.Raise();
}

void RemoteConfigsLoader::OnDestroyed() {
  // Only the loader held in instance_ puts the defaults back; a refused duplicate must leave the
  // loaded records alone when it is destroyed.
  if (instance_ == this) RemoteConfigsData::Live() = RemoteConfigsData();
}

}  // namespace game
