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

  // Selects the table with this name, or the default table. Without either, the selection does not change. The ending
  // "_no" selects a table without tokens, which give cash instead: tokens are useless if automatic play is free.
  void SetCurrentEconomy(const std::string& key);

 private:
  EconomyAdaptor();
};

}  // namespace game
