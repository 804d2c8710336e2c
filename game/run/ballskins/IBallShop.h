#pragma once
#include "base/Record.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// The screen from which the player opened the shop.
enum class ETrackingEventActionFrom { MAINVIEW = 0, WINVIEW = 1, WHEELOFFORTUNE = 3, SHOPPAGE2 = 4, WINBALL = 5 };
const base::EnumNames& NamesOf(ETrackingEventActionFrom);

// The ball shop as levels use it.
class IBallShop : public SingletonMB<IBallShop> {
 public:
  // True after the level at which the shop introduces itself. The player then knows what coins buy.
  static bool IsShopIntroduced();

  virtual bool AwaitsFirstVisit() const = 0;  // true if the player has never opened the shop, and can buy a ball
  virtual void OpenSkinShop(ETrackingEventActionFrom from) = 0;
  virtual bool IsOpen() const = 0;
};

}  // namespace game
