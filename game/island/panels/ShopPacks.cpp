/*
 * Loads the packs from their table on first use and finds them by id in both lists. Callers share
 * one object, so a change made through Instance() or Find() is seen by all of them.
 */
#include "game/island/panels/ShopPacks.h"

#include "game/common/helpers/Table.h"

namespace game {

RECORD_FIELDS(ShopIAPItemData, id, price, amount)
RECORD_FIELDS(ShopPacks, _energyIAPDatas, _cashIAPDatas, _rewardBannerEnergy, _rewardBannerTime)

ShopPacks& ShopPacks::Instance() {
  static ShopPacks& packs = ReadTable<ShopPacks>("tables/island/shop.json");
  return packs;
}

ShopIAPItemData* ShopPacks::Find(const std::string& id) {
  for (auto* packs : {&_energyIAPDatas, &_cashIAPDatas}) {
    for (ShopIAPItemData& pack : *packs) {
      if (pack.id == id) return &pack;
    }
  }
  return nullptr;
}

}  // namespace game
