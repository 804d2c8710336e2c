#include "game/ui/shell/SettingsMainGameplayUI.h"

#include "engine/ui/Button.h"
#include "game/meta/saga/run/BoostersManager.h"
#include "game/ui/popups/GamePopupRequests.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

void SettingsMainGameplayUI::OnCreated() {
  if (button) button->Clicked.Add(this, &SettingsMainGameplayUI::OnClick);
}
void SettingsMainGameplayUI::OnClick() {
  // Behind the choice of boosters they would wait until the ball falls.
  if (const auto boosters = BoostersManager::Instance()) boosters->CloseBoosterMobView();
  GamePopupRequests::Show(GamePopupRequests::Settings);
}
void SettingsMainGameplayUI::OnShowGDPRClick() { sdk::MorvikTevla::ShowGDPRSettings(); }

}  // namespace game
