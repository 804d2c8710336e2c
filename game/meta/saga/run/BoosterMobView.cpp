#include "game/meta/saga/run/BoosterMobView.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "game/meta/saga/run/BoostersManager.h"

namespace game {

void BoosterMobView::OnCreated() {
  noThanksButton->Clicked.Add(this, [] {
    if (const Ref<BoostersManager> boosters = BoostersManager::Instance()) boosters->CloseBoosterMobView();
  });
}

void BoosterMobView::Show(bool skippable) {
  shade->SetActive(!skippable);
  noThanksButton->Object().SetActive(!skippable || keepsNoThanks);
}

}  // namespace game
