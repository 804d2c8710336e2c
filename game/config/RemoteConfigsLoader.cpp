#include "game/config/RemoteConfigsLoader.h"

#include "engine/scene/GameObject.h"
#include "game/config/BallConfigs.h"
#include "game/config/CollectionConfigs.h"
#include "game/config/EconomyConfig.h"
#include "game/config/LeagueConfigs.h"
#include "game/config/LevelConfigs.h"
#include "game/config/LevelEndConfigs.h"
#include "game/config/Limits.h"
#include "game/config/LookConfigs.h"
#include "game/config/MapConfigs.h"
#include "game/config/MasterConfigs.h"
#include "game/config/MissionConfigs.h"
#include "game/config/ModeConfigs.h"
#include "game/config/RaceConfigs.h"
#include "game/config/RemoteConfigsData.h"
#include "game/config/ServiceConfigs.h"
#include "game/config/SkinConfigs.h"
#include "game/config/SoundConfigs.h"
#include "game/config/TowerConfigs.h"
#include "game/config/VTL_SeasonalSkinEvents.h"
#include "game/config/WorldConfigs.h"
#include "game/kits/KeepFirst.h"
#include "game/kits/Table.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

namespace {
// The numbers of the world map. The tuning does not change them.
struct WorldNumbers {
  WorldV3Config WorldConfig;
  WorldV3ContinentSegmentationConfig ContinentSegmentationConfig;
  game::CountryMilestonesConfig CountryMilestonesConfig;
  PaintBucketInMainMenuConfig PaintBucketInMainMenu;
  GoldenShieldConfig GoldenShield;
  static const base::Record& Fields();
};
RECORD_FIELDS(WorldNumbers, WorldConfig, ContinentSegmentationConfig, CountryMilestonesConfig, PaintBucketInMainMenu,
              GoldenShield)
}  // namespace

const RemoteConfigsData& RemoteConfigsLoader::Data() { return RemoteConfigsData::Live(); }
bool RemoteConfigsLoader::IsInitialized() { return instance_ && instance_->initialized_; }

void RemoteConfigsLoader::OnCreated() {
  if (!KeepFirst(instance_, *this)) return;
  Object().KeepBetweenScenes();
  WorldNumbers world = ReadTable<WorldNumbers>(WorldTable);
  SetConfig(std::move(world.WorldConfig));
  SetConfig(std::move(world.ContinentSegmentationConfig));
  SetConfig(std::move(world.CountryMilestonesConfig));
  SetConfig(std::move(world.PaintBucketInMainMenu));
  SetConfig(std::move(world.GoldenShield));
  sdk::MorvikTevla::SubscribeOnInitFinishedEvent(this, &RemoteConfigsLoader::OnMorvikTevlaInitFinished);
}

// Also called if the SDK failed to start: the tuning then has defaults for all records.
void RemoteConfigsLoader::OnMorvikTevlaInitFinished(const sdk::MorvikTevlaInitCallbackResult&) {
  const auto load = []<class T>(T record) {
    Limits::Apply(record);
    SetConfig(std::move(record));
  };
#define LOAD(Type, name) load(sdk::MorvikTevla::GetItemOrDefault<Type>());
  REMOTE_CONFIGS(LOAD)
#undef LOAD
  initialized_ = true;
  OnInitialized.Raise();
}

void RemoteConfigsLoader::OnDestroyed() {
  if (instance_ == this) RemoteConfigsData::Live() = RemoteConfigsData();
}

}  // namespace game
