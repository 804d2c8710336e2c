#pragma once
#include "base/Log.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// The skin shop over a level, and coins that fly from the tower to the purse.
class CasualUIManager : public SingletonMB<CasualUIManager> {
 public:
  void OpenSkinShop() { NotBuilt("the skin shop"); }
  void CloseSkinShop() {}
  void CoinCollectAnimation(int) { NotBuilt("coins that fly from the tower to the purse"); }
};

}  // namespace game
