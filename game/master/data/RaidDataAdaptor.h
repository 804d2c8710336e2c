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

  void SetCurrentRaidData(const std::string& key);  // the table of that name, or the default one

 private:
  RaidDataAdaptor();
};

}  // namespace game
