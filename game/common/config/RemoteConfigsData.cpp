/*
 * Owns the live set of configuration records and implements reading and replacing them by class.
 * The list ALL_CONFIGS drives the work: the constructor fills each member with a default record,
 * and DEFINE ties each class to its member. Config and SetConfig then use that tie to reach the
 * member in the set that Live() returns. The tie is fixed at compile time, so no search by name
 * takes place.
 */
#include "game/common/config/RemoteConfigsData.h"

#include "game/common/config/BallConfigs.h"
#include "game/common/config/CollectionConfigs.h"
#include "game/common/config/EconomyConfig.h"
#include "game/common/config/LeagueConfigs.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/config/LevelEndConfigs.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/config/MapConfigs.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/config/RaceConfigs.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/config/SkinConfigs.h"
#include "game/common/config/SoundConfigs.h"
#include "game/common/config/TowerConfigs.h"
#include "game/common/config/VTL_SeasonalSkinEvents.h"
#include "game/common/config/WorldConfigs.h"

namespace game {

RemoteConfigsData::RemoteConfigsData(){
#define CREATE(Type, name) name = std::make_shared<const game::Type>();
    // After this, no member is null. Config depends on that, since it dereferences the pointer
    // without a test.
    ALL_CONFIGS(CREATE)
#undef CREATE
}

RemoteConfigsData& RemoteConfigsData::Live() {
  // Built at the first call, so code that runs during static initialization can already read the
  // defaults. The language makes this construction happen once, even if several threads call at
  // the same time.
  static RemoteConfigsData live;
  return live;
}

// ---- the functions of Config.h ----

template <class T>
constexpr std::shared_ptr<const T> RemoteConfigsData::* Field = nullptr;  // the member that holds the record of a class

template <class T>
const T& Config() {
  // The reference points into the record that is live now. SetConfig may destroy that record, so
  // do not keep the reference across a replacement.
  return *(RemoteConfigsData::Live().*Field<T>);
}
template <class T>
void SetConfig(T record) {
  // The new record is complete before the pointer changes, so a failed allocation leaves the old
  // one in place. The old record is destroyed here unless another shared_ptr still holds it. The
  // values are stored as given; Limits is not applied here.
  RemoteConfigsData::Live().*Field<T> = std::make_shared<const T>(std::move(record));
}

// The specialization of Field must stand before the two instantiations, because they use it. For
// the pair WorldV3Config and WorldConfig, Field<WorldV3Config> becomes
// &RemoteConfigsData::WorldConfig, and Config<WorldV3Config>() reads that member.
#define DEFINE(Type, name)                                      \
  template <>                                                   \
  inline constexpr auto Field<Type> = &RemoteConfigsData::name; \
  template const Type& Config<Type>();                          \
  template void SetConfig<Type>(Type);
// The templates are defined in this source file, so other files can link only to the
// instantiations made here. A class that is not in the list has none.
ALL_CONFIGS(DEFINE)
#undef DEFINE

}  // namespace game
