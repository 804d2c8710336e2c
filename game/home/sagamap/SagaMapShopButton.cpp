#include "game/home/sagamap/SagaMapShopButton.h"

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/navbarandclouds/NavBarManager.h"

namespace game {

void SagaMapShopButton::OnStart() {
  UpdateShopButtonVisuals();
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  if (isOnNavBar && bar) {
    bar->onNavBarShowed.Add(this, &SagaMapShopButton::UpdateShopButtonVisuals);
    bar->onNavBarManualRefresh.Add(this, &SagaMapShopButton::UpdateShopButtonVisuals);
  } else if (!isOnNavBar && scenes) {
    scenes->sagaMapShowed.Add(this, &SagaMapShopButton::UpdateShopButtonVisuals);
  }
}

void SagaMapShopButton::UpdateShopButtonVisuals() {
  if (doNotification) UpdateNotification();
}
void SagaMapShopButton::UpdateNotification() {
  if (!newSkinNotification) return;
  const bool hasNew = Preferences::GetInt(PlayerPrefsKeys::VORTEL_SKIN_NEW_UNLOCKED) == 1;
  const Ref<SkinDatabase> skins = clearsWhenSeen ? SkinDatabase::Instance() : nullptr;
  newSkinNotification->SetActive(hasNew && (!skins || skins->HasUnseenSkin()));
}

void SagaMapShopButton::OpenShopMenu() {
  const Ref<SceneLoader> scenes = Expected<SceneLoader>();
  if (!scenes) return;
  scenes->shouldAutoOpenShop = Config<KWZCasualUIConfig>().SkinShop;
  scenes->LoadSelectedLevel();
}

}  // namespace game
