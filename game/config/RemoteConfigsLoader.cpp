#include "game/config/RemoteConfigsLoader.h"

#include "base/Log.h"
#include "game/config/RemoteConfigsData.h"

namespace game {

RemoteConfigsData& RemoteConfigsLoader::DataToChange() {
  static RemoteConfigsData data;
  return data;
}

const RemoteConfigsData& RemoteConfigsLoader::Data() { return DataToChange(); }

}  // namespace game
