/*
 * Wires the close button to the BoostersManager, which is looked up at each click, and shows the
 * shade only when the view cannot be skipped.
 */
#include "game/meta/saga/BoosterMobView.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "game/meta/saga/BoostersManager.h"

namespace game {

void BoosterMobView::OnCreated() {
  closeButton->Clicked.Add(this, [] {
    if (const Ref<BoostersManager> boosters = BoostersManager::Instance()) boosters->CloseBoosterMobView();
  });
}

void BoosterMobView::Show(bool skippable) { shade->SetActive(!skippable); }

}  // namespace game
