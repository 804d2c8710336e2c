#include "game/meta/rewards/CasualUIManager.h"

#include "engine/scene/Transform.h"

namespace game {

void CasualUIManager::CoinCollectAnimation(int quantity) {
  if (!coinPickupFly || !rewardAnimationData2.m_OriginPosition) return;
  coinPickupFly->Play(rewardAnimationData2.m_OriginPosition, rewardAnimationData2.m_DestinationPosition, quantity,
                      {.config = &coinPickupFlyConfig});
}

}  // namespace game
