/*
 * Makes the choice of boosters either binding or optional. A binding one catches touches behind it
 * and shows the button that closes the view; an optional one lets touches through.
 */
#include "game/meta/saga/run/BoosterMobView.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Picture.h"
#include "game/meta/saga/run/BoostersManager.h"

namespace game {

void BoosterMobView::OnCreated() {
  noThanksButton->Clicked.Add(this, [] {
    if (const Ref<BoostersManager> boosters = BoostersManager::Instance()) boosters->CloseBoosterMobView();
  });
}

void BoosterMobView::Show(bool skippable) {
  const float shade = skippable ? shadeToSkip : shadeToAnswer;
  backgroundGradient->SetColor(Color::Black.WithAlpha(shade));
  backgroundGradient->SetTakesTouches(!skippable);
  // An optional choice without any shade needs no background at all.
  backgroundGradient->Object().SetActive(!skippable || shade > 0);
  noThanksButton->Object().SetActive(!skippable || keepsNoThanks);
}

}  // namespace game
