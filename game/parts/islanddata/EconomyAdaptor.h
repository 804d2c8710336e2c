#pragma once
#include <string>
#include <vector>

namespace game {
class Economy;

// All economy tables, and the selected table. The game selects a table when it starts.
class EconomyAdaptor {
 public:
  static EconomyAdaptor& Instance();

  std::vector<Economy*> economies;
  std::string defaultEconomy = "Economy_default";
  Economy* economy = nullptr;  // never null

  // Selects the table with this name, or the default table. Without either, the selection does not change.
  // The name of a table with "_no" added selects a copy of this table in which disks give cash in place of tokens. It
  // is for games with free automatic play, since tokens pay for nothing else.
  void SetCurrentEconomy(const std::string& key);

 private:
  EconomyAdaptor();
};

}  // namespace game
