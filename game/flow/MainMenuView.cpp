#include "game/flow/MainMenuView.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "game/flow/SceneLoader.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/kits/PlayerPrefsLong.h"
#include "game/levels/LevelChoice.h"
#include "game/levels/LevelTitle.h"
#include "game/meta/rewards/skins/CasualUIManager.h"
#include "game/tower/ball/mc.h"
#include "game/ui/hud/DragHint.h"
#include "game/ui/hud/GameplayHudController.h"
#include "game/ui/hud/PreStartScreen.h"
#include "game/ui/hud/UI.h"

namespace game {

// Returns true if the menu need not show the level's title. In the first levels, the drag hint takes the place of the
// number, which the progress bar shows as well. The choice of modes names the level, and so does the screen of a
// mission. Bonus and boss levels have a ribbon, but not once the world map is the home screen, see ThemeManager.
static bool IsKnown(int level) {
  const Ref<UI> ui = UI::Instance();
  if (level <= DragHint::LastLevel || (ui && ui->IsPreStartScreenAvailable())) return true;
  if (LevelChoice::Type() == LevelType::NORMAL) return false;
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  return LevelChoice::Type() == LevelType::MISSION || !scenes || scenes->IsSagaMap();
}

void MainMenuView::Show(int level) {
  View::Show();
  const Ref<UI> ui = UI::Instance();
  if (levelText) {
    levelText->SetText(LevelTitle(LevelChoice::Type(), level));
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
