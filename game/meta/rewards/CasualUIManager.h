#pragma once
#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"
#include "game/ui/CurrencyFlyFx.h"

namespace game {

enum class ETrackingEventActionFrom { MAINVIEW = 0, WINVIEW = 1, WHEELOFFORTUNE = 3, SHOPPAGE2 = 4, WINBALL = 5 };

struct RewardAnimationData {
  Ref<Transform> m_OriginPosition, m_DestinationPosition;
};

// The skin shop over a level, and coins that fly from the tower to the purse.
class CasualUIManager : public SingletonMB<CasualUIManager> {
 public:
  // ---- placed by the author ----
  Ref<CurrencyFlyFx> coinPickupFly;
  CurrencyFlyAnimationConfig coinPickupFlyConfig;
  RewardAnimationData rewardAnimationData2;  // where they fly

  static bool WasSkinShopVisited() { return Preferences::GetInt("WAS_SKINSHOP_VISITED") == 1; }
  void OpenSkinShop(ETrackingEventActionFrom) { NotBuilt("the skin shop"); }
  void CloseSkinShop() {}
  void CoinCollectAnimation(int quantity);
};

}  // namespace game
