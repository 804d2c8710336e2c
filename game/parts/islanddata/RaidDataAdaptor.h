#pragma once
#include <string>
#include <vector>

namespace game {
class RaidData;

// Holds all tables of raids (RaidData), and selects the table in use. PreloadAction selects the table that the tuning
// names.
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
