// The rival before a steal, and the cloud that hides changes of the scene.
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "game/common/helpers/Orders.h"
#include "game/island/panels/PanelCloudController.h"
#include "game/island/panels/PanelOpponentController.h"
#include "game/island/panels/RaidNotificationPopup.h"
#include "scenes/island/IslandTemplates.h"
#include "scenes/island/panels/MasterPanels.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/navbarandclouds/NavBarTemplates.h"

namespace scenes {
using namespace game;

// The controller gets three things to work with: the title's object, the rival's card and the
// object of the hint.
void AddOpponentPanel(Rect& panels) {
  auto& panel = AddPanelOf<PanelOpponentController>(panels, "PanelOpponent");
  Rect& screen = AddTallScreen(panel.Object().Add<Canvas>().SafeArea());
  panel.imageAttack =
      kit::AddText(screen, "Title", Layout::Center({620, 130}, {-64, 680}), kit::Gold(112), Say("STEAL"), kit::GoldTop)
          .Object();
  // AddRivalCard works out its picture and text sizes from this 440 by 150, so a new size here
  // rescales the whole card.
  panel.enemyProfile = AddRivalCard(screen, "Rival", Layout::TopRight({440, 150}, {40, 50}), Hue::Coral);
  Rect& guide = screen.AddPanel("Hint", Layout::Center({900, 90}, {0, -880}));
  kit::AddText(guide, "Text", Layout::Fill(), kit::Title(58), Say("STEAL_SAFES"));
  panel.textGuide = guide.Object();
  panel.titleGoesWithHint = true;
}

void AddCloudPanel(Rect& panels) {
  auto& panel = AddPanelOf<PanelCloudController>(panels, "PanelCloud");
  Canvas& canvas = panel.Object().Add<Canvas>();
  // Two below the navigation bar, so that the bar stays visible over the cloud.
  canvas.SetOrder(CanvasOrder::NavBar - 2);  // above rewards and lessons, too
  // Fills the whole canvas and not its SafeArea(), as the rival's panel does, so that no uncovered
  // margin shows the change behind it.
  Drawing& bank = canvas.Area().AddChild<Drawing>("Bank", Layout::Fill());
  bank.SetPainter(PaintCloud);
  // The bank catches touches itself, so that taps don't reach what lies under it.
  bank.SetTakesTouches(true);
}

}  // namespace scenes
