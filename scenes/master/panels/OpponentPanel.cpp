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

// Round heaps along both edges, so that it comes and goes like a bank of clouds.
static void PaintBank(Brush& brush, Vec2 size) {
  const Color top = Color::White, bottom = Color::Hex("EADFFF");
  brush.Box({}, size, {.top = top, .bottom = bottom});
  for (float y = -80; y < size.y + 80; y += 190) {
    for (const float x : {0.0f, size.x}) {
      brush.Box({x - 190, y}, {x + 190, y + 380}, {.top = top, .bottom = bottom, .rounding = 190});
    }
  }
}

void AddCloudPanel(Rect& panels) {
  auto& panel = AddPanelOf<PanelCloudController>(panels, "PanelCloud");
  Drawing& bank = panel.Object().Get<Rect>()->AddChild<Drawing>("Bank", Layout::Fill(-240));
  bank.SetPainter(PaintBank);
  bank.SetTakesTouches(true);
}

}  // namespace scenes
