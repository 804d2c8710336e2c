#pragma once
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// The shop for skins.
class SkinShopView : public SingletonMB<SkinShopView> {
 public:
  bool IsOpen() const { return false; }
};

}  // namespace game
