#pragma once
#include <string>
#include <vector>

namespace game {
class RaidData;

// All raid tables, and the selected one. Selected at the program start.
class RaidDataAdaptor {
 public:
  static RaidDataAdaptor& Instance();

  std::vector<RaidData*> raidDatas;
  std::string defaultRaidData = "Raid_default";
  RaidData* raidData = nullptr;  // never null

  // Selects the table with this name, or the default table. Without either, the selection does not change.
  void SetCurrentRaidData(const std::string& key);

 private:
  RaidDataAdaptor();
};

}  // namespace game
