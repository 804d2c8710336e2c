#include "game/home/ballshop/SkinShopTabNotificationWidget.h"

#include "engine/scene/GameObject.h"
#include "game/run/ballskins/SkinDatabase.h"

namespace game {

void SkinShopTabNotificationWidget::RefreshNotification() {
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  if (!skins || !notificationObject) return;
  bool hasPage = false, hasNew = false;
  for (const SkinData* skin : skins->Skins()) {
    const bool isThere =  // the page for achievements also has the balls of seasons
        skin->m_SkinType == skinType || (skinType == ESkinType::ACHIEVEMENT && skin->m_SkinType == ESkinType::EVENT);
    hasPage |= isThere;
    hasNew |= isThere && skin->isUnlocked && !skin->hasBeenSelectedSinceUnlock;
  }
  if (hasPage) notificationObject->SetActive(hasNew);
}

void SkinShopTabNotificationWidget::OnDisabled() {
  if (notificationObject) notificationObject->SetActive(false);
}

}  // namespace game
