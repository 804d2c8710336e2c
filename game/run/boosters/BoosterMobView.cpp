#include "game/run/boosters/BoosterMobView.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/Expected.h"
#include "game/run/boosters/BoostersManager.h"

namespace game {

void BoosterMobView::OnCreated() {
  const auto close = [] {
    if (const Ref<BoostersManager> boosters = Expected<BoostersManager>()) boosters->CloseBoosterMobView();
  };
  for (const Ref<Button>& button : {noThanksButton, closeButton}) {
    if (button) button->Clicked.Add(this, close);
  }
}

void BoosterMobView::Show(bool skippable) {
  const float shade = skippable ? shadeToSkip : shadeToAnswer;
  if (backgroundGradient) {
    backgroundGradient->SetColor(Color::Black.WithAlpha(shade));
    backgroundGradient->SetTakesTouches(!skippable);
    backgroundGradient->Object().SetActive(!skippable || shade > 0);
  }
  const Ref<Button> way = skippable ? closeButton : noThanksButton;
  for (const Ref<Button>& button : {noThanksButton, closeButton}) {
    if (button) button->Object().SetActive(button == way);
  }
}

}  // namespace game
