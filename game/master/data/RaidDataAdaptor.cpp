#include "game/master/data/RaidDataAdaptor.h"

#include <algorithm>

#include "game/kits/Table.h"
#include "game/master/data/RaidData.h"

namespace game {

static constexpr const char* files[] = {"tables/raids.json"};

RaidDataAdaptor& RaidDataAdaptor::Instance() {
  static RaidDataAdaptor& adaptor = *new RaidDataAdaptor;
  return adaptor;
}

RaidDataAdaptor::RaidDataAdaptor() {
  for (const char* file : files) raidDatas.push_back(&ReadTable<RaidData>(file));
  SetCurrentRaidData(defaultRaidData);
}

void RaidDataAdaptor::SetCurrentRaidData(const std::string& key) {
  const auto find = [this](const std::string& name) { return std::ranges::find(raidDatas, name, &RaidData::name); };
  const auto wanted = find(key), usual = find(defaultRaidData);
  raidData = wanted != raidDatas.end() ? *wanted : usual != raidDatas.end() ? *usual : raidDatas.front();
}

}  // namespace game
