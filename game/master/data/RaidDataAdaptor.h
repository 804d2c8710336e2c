#pragma once
#include <string>
#include <vector>

namespace game {
class RaidData;

// All tables of raids that there are, and the one in use. The start chooses it.
class RaidDataAdaptor {
 public:
  static RaidDataAdaptor& Instance();

  std::vector<RaidData*> raidDatas;
  std::string defaultRaidData = "Raid_default";
  RaidData* raidData = nullptr;  // never none

  // The table of that name, or the default one; without either the one in use stays.
  void SetCurrentRaidData(const std::string& key);

 private:
  RaidDataAdaptor();
};

}  // namespace game
