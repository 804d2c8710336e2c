/*
 * Refreshes a badge one frame after the component is enabled or the main menu phase begins, by
 * asking the skin database.
 */
#include "spare/home/SkinsNotification.h"

#include "engine/scene/GameObject.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/flow/FSMManager.h"

namespace game {

void SkinsNotification::OnCreated() {
  FSMManager::onGamePhaseChanged.Add(this, [this](GamePhase, GamePhase phase) {
    // A change that comes while this object is not awake is made up for by OnEnabled.
    if (phase == GamePhase::MAIN_MENU && IsAwake()) StartRoutine(CheckUnlockedNewSkin());
  });
}

Routine SkinsNotification::CheckUnlockedNewSkin() {
  co_await NextFrame();
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  if (skins && root) root->SetActive(skins->HasUnlockedNewSkin());
}

}  // namespace game
