#pragma once
#include <string>
#include <vector>

namespace game {
class Economy;

// All tables of prices and rewards that there are, and the one in use. The start chooses it.
class EconomyAdaptor {
 public:
  static EconomyAdaptor& Instance();

  std::vector<Economy*> economies;
  std::string defaultEconomy = "Economy_default";
  Economy* economy = nullptr;  // never none

  // The table of that name, or the default one; without either the one in use stays. A name that ends with "_no" may
  // also mean the table without that ending, with cash in place of tokens, which nobody needs while automatic play is
  // free.
  void SetCurrentEconomy(const std::string& key);

 private:
  EconomyAdaptor();
};

}  // namespace game
