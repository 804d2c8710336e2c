/*
 * Lights a shop tab's badge by scanning the SkinDatabase for a ball of the tab's kind that is
 * unlocked but has not been selected since, and puts the badge out when the widget is disabled.
 */
#include "game/meta/rewards/skins/SkinShopTabNotificationWidget.h"

#include <algorithm>

#include "engine/scene/GameObject.h"
#include "game/meta/rewards/skins/SkinDatabase.h"

namespace game {

void SkinShopTabNotificationWidget::RefreshNotification() {
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  // Without a database or a badge to switch, whatever is shown stays as it was.
  if (!skins || !notificationObject) return;
  const bool hasNew = std::ranges::any_of(skins->Skins(), [this](const SkinData* skin) {
    const bool isThere =  // those of a season lie beside those for feats
        skin->m_SkinType == skinType || (skinType == ESkinType::ACHIEVEMENT && skin->m_SkinType == ESkinType::EVENT);
    return isThere && skin->isUnlocked && !skin->hasBeenSelectedSinceUnlock;
  });
  notificationObject->SetActive(hasNew);
}

void SkinShopTabNotificationWidget::OnDisabled() {
  if (notificationObject) notificationObject->SetActive(false);
}

}  // namespace game
