#include "game/parts/islanddata/RaidDataAdaptor.h"

#include "base/Log.h"
#include "game/common/Game.h"
#include "game/common/helpers/Table.h"
#include "game/parts/islanddata/RaidData.h"

namespace game {

// The default table, and tables that contain only their differences.
static constexpr const char* usualFile = "tables/island/raids.json";
static constexpr const char* files[] = {"tables/island/raids-calm.json"};

RaidDataAdaptor& RaidDataAdaptor::Instance() {
  static RaidDataAdaptor& adaptor = *new RaidDataAdaptor;
  return adaptor;
}

RaidDataAdaptor::RaidDataAdaptor() {
  raidDatas.push_back(&ReadTable<RaidData>(usualFile));
  for (const char* file : files) raidDatas.push_back(&ReadTable(file, *raidDatas.front()));
  raidData = raidDatas.front();
  SetCurrentRaidData(defaultRaidData);
}

void RaidDataAdaptor::SetCurrentRaidData(const std::string& key) {
  RaidData* wanted = FindTable(raidDatas, key);
  if (!wanted) wanted = FindTable(raidDatas, defaultRaidData);
  if (!wanted)
    return LogError("Neither the raid table {} nor {} exists; the present table stays", key, defaultRaidData);
  raidData = wanted;
}

}  // namespace game
