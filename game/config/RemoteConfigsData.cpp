#include "game/config/RemoteConfigsData.h"

#include "game/config/BallConfigs.h"
#include "game/config/CollectionConfigs.h"
#include "game/config/EconomyConfig.h"
#include "game/config/LeagueConfigs.h"
#include "game/config/LevelConfigs.h"
#include "game/config/LevelEndConfigs.h"
#include "game/config/LookConfigs.h"
#include "game/config/MapConfigs.h"
#include "game/config/MasterConfigs.h"
#include "game/config/MissionConfigs.h"
#include "game/config/ModeConfigs.h"
#include "game/config/RaceConfigs.h"
#include "game/config/ServiceConfigs.h"
#include "game/config/SkinConfigs.h"
#include "game/config/SoundConfigs.h"
#include "game/config/TowerConfigs.h"
#include "game/config/VTL_SeasonalSkinEvents.h"
#include "game/config/WorldConfigs.h"

namespace game {

RemoteConfigsData::RemoteConfigsData(){
#define CREATE(Type, name) name = std::make_shared<const game::Type>();
    ALL_CONFIGS(CREATE)
#undef CREATE
}

RemoteConfigsData& RemoteConfigsData::Live() {
  static RemoteConfigsData live;
  return live;
}

// ---- the functions of Config.h ----

template <class T>
constexpr std::shared_ptr<const T> RemoteConfigsData::* Field = nullptr;  // the member that holds the record of a class

template <class T>
const T& Config() {
  return *(RemoteConfigsData::Live().*Field<T>);
}
template <class T>
void SetConfig(T record) {
  RemoteConfigsData::Live().*Field<T> = std::make_shared<const T>(std::move(record));
}

#define DEFINE(Type, name)                                      \
  template <>                                                   \
  inline constexpr auto Field<Type> = &RemoteConfigsData::name; \
  template const Type& Config<Type>();                          \
  template void SetConfig<Type>(Type);
ALL_CONFIGS(DEFINE)
#undef DEFINE

}  // namespace game
