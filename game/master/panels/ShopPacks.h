#pragma once
#include <string>
#include <vector>

#include "base/Record.h"

namespace game {

struct ShopIAPItemData {  // a pack of the shop
  std::string id, price;  // the store's name for it; the price until the store tells its own
  int amount = 0;
  static const base::Record& Fields();
};

// What the second mode's shop sells, from "tables/shop.json".
struct ShopPacks {
  std::vector<ShopIAPItemData> _energyIAPDatas, _cashIAPDatas;
  int _rewardBannerEnergy = 120, _rewardBannerTime = 3600;  // of its video; the latter in seconds

  static ShopPacks& Instance();
  ShopIAPItemData* Find(const std::string& id);  // null when there is none
  static const base::Record& Fields();
};

}  // namespace game
