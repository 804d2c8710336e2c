// The rival before a steal, and the cloud that hides what changes.
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "game/master/panels/PanelCloudController.h"
#include "game/master/panels/PanelOpponentController.h"
#include "game/master/panels/RaidNotificationPopup.h"
#include "game/ui/LocalizationManager.h"
#include "scenes/kit/Kit.h"
#include "scenes/master/panels/MasterPanels.h"
#include "scenes/master/panels/RivalCard.h"
#include "scenes/navbar/Cloud.h"

namespace scenes {
using namespace game;

void AddOpponentPanel(Rect& panels) {
  auto& panel = AddPanelOf<PanelOpponentController>(panels, "PanelOpponent");
  Rect& screen = panel.Object().Add<Canvas>().SafeArea();
  panel._imageAttack =
      kit::AddPicture(screen, "Swords", Layout::TopLeft({170, 170}, {60, 180}), "icons/money-bag!").Object();
  panel._enemyProfile = AddRivalCard(screen, "Rival", Layout::TopRight({560, 170}, {34, 180}), Hue::Grape);
  const std::string hint = LocalizationManager::GetString("STEAL_SAFES");
  panel._textGuide = kit::AddText(screen, "Hint", Layout::Bottom({900, 110}, 90), kit::Title(58), hint).Object();
}

void AddCloudPanel(Rect& panels) {
  auto& panel = AddPanelOf<PanelCloudController>(panels, "PanelCloud");
  Drawing& bank = panel.Object().Get<Rect>()->AddChild<Drawing>("Bank", Layout::Fill());
  bank.SetPainter(PaintCloud);
  bank.SetTakesTouches(true);
}

}  // namespace scenes
