#include "game/run/hud/MainMenuView.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/PlayerPrefsLong.h"
#include "game/levels/LevelTitle.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/run/ball/mc.h"
#include "game/run/ballskins/IBallShop.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/hud/DragHint.h"
#include "game/run/hud/GameplayHudController.h"
#include "game/run/hud/PreStartScreen.h"
#include "game/run/hud/UI.h"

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
  if (const Ref<IBallShop> shop = Expected<IBallShop>()) {
    shop->OpenSkinShop(ETrackingEventActionFrom::MAINVIEW);
  }
}

}  // namespace game
