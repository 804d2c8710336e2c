#pragma once
#include <string>
#include <vector>

#include "base/Record.h"

namespace game {

struct ShopIAPItemData {  // a pack of the shop
  std::string id, price;  // the store's product id, and its price, which is empty until the store has named it
  int amount = 0;
  static const base::Record& Fields();
};

// The packs of the second mode's shop, from "tables/island/shop.json".
struct ShopPacks {
  std::vector<ShopIAPItemData> _energyIAPDatas, _cashIAPDatas;
  // The energy that the shop pays for a video, and the seconds until it offers the next video.
  int _rewardBannerEnergy = 120, _rewardBannerTime = 3600;

  static ShopPacks& Instance();
  ShopIAPItemData* Find(const std::string& id);  // null if there is none
  static const base::Record& Fields();
};

}  // namespace game
