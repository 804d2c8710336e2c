#pragma once
#include <string>
#include <vector>

namespace game {
class Economy;

// All economy tables, and the selected one. Selected at the program start.
class EconomyAdaptor {
 public:
  static EconomyAdaptor& Instance();

  std::vector<Economy*> economies;
  std::string defaultEconomy = "Economy_default";
  Economy* economy = nullptr;  // never null

  // Selects the table with this name, or the default table. Without either, the selection does not change.
  // If no table has the name and it ends in "_no", selects a copy of the table whose name lacks this ending. In the
  // copy, disks give cash in place of tokens: tokens only pay for automatic play, which may be free.
  void SetCurrentEconomy(const std::string& key);

 private:
  EconomyAdaptor();
};

}  // namespace game
