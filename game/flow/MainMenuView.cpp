#include "game/flow/MainMenuView.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/kits/PlayerPrefsLong.h"
#include "game/levels/LevelChoice.h"
#include "game/meta/rewards/skins/CasualUIManager.h"
#include "game/texts/LocalizationManager.h"
#include "game/tower/ball/mc.h"
#include "game/ui/hud/DragHint.h"
#include "game/ui/hud/GameplayHudController.h"
#include "game/ui/hud/PreStartScreen.h"
#include "game/ui/hud/UI.h"

namespace game {

// Returns true if the menu need not show the level's number. In the first levels, the drag hint takes the place of the
// number, which the progress bar shows as well. The choice of modes names the level, and levels of other kinds have a
// title.
static bool IsKnown(int level) {
  const Ref<UI> ui = UI::Instance();
  return level <= DragHint::LastLevel || (ui && ui->IsPreStartScreenAvailable()) ||
         LevelChoice::Type() != LevelType::NORMAL;
}

void MainMenuView::Show(int level) {
  View::Show();
  const Ref<UI> ui = UI::Instance();
  if (levelText) {
    levelText->SetText(LocalizationManager::GetString("LEVEL", Format("{}", level)));
    if (hidesKnownLevel) levelText->Object().SetActive(!IsKnown(level));
  }
  if (mc::Instance() && ui && ui->Hud()) {
    ui->Hud()->SetTopScore(PlayerPrefsLong::Get(PlayerPrefsKeys::VORTEL_BEST_SCORE, 0));
  }
}

void MainMenuView::Hide() {
  const Ref<UI> ui = UI::Instance();
  if (ui && ui->IsPreStartScreenAvailable()) ui->preStartScreen->Play_OnClick();
  View::Hide();
}

void MainMenuView::ShowNotification(bool show) {
  if (notificationImage) notificationImage->SetActive(show);
}
void MainMenuView::SetTitleColor(Color color) {
  if (title) title->SetColor(color);
}
void MainMenuView::OnSkinButtonClicked() {
  if (const Ref<CasualUIManager> shop = CasualUIManager::Instance()) {
    shop->OpenSkinShop(ETrackingEventActionFrom::MAINVIEW);
  }
}

}  // namespace game
