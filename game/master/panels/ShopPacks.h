#pragma once
#include <string>
#include <vector>

#include "base/Record.h"

namespace game {

struct ShopIAPItemData {  // a pack of the shop
  std::string id, price;  // the store's product id; a price until the store has sent its own
  int amount = 0;
  static const base::Record& Fields();
};

// The packs of the second mode's shop, from "tables/shop.json".
struct ShopPacks {
  std::vector<ShopIAPItemData> _energyIAPDatas, _cashIAPDatas;
  int _rewardBannerEnergy = 120, _rewardBannerTime = 3600;  // for the shop's video; the time is in seconds

  static ShopPacks& Instance();
  ShopIAPItemData* Find(const std::string& id);  // null if there is none
  static const base::Record& Fields();
};

}  // namespace game
