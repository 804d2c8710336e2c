#include "game/home/settings/SettingsMainGameplayUI.h"

#include "engine/ui/Button.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

void SettingsMainGameplayUI::OnCreated() {
  if (button) button->Clicked.Add(this, &SettingsMainGameplayUI::OnClick);
}
void SettingsMainGameplayUI::OnClick() {
  GamePopupRequests::ShowAbove(GamePopupRequests::Settings);  // above the choice of boosters, which stays open
}
void SettingsMainGameplayUI::OnShowGDPRClick() { sdk::MorvikTevla::ShowGDPRSettings(); }

}  // namespace game
