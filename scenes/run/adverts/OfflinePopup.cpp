#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "game/common/helpers/Orders.h"
#include "game/parts/widgets/TapGuard.h"
#include "game/run/adverts/PlaneModeController.h"
#include "scenes/kit/Cover.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/adverts/AdvertTemplates.h"

namespace scenes {
using namespace game;

namespace {
// Without the home button the panel is lower.
class FitsButtons : public Element {
 public:
  Ref<Button> home;

 private:
  void Arranges(Vec2) override { Area().SetSize({900, home->Object().IsActive() ? 1242.0f : 1060.0f}); }
};
}  // namespace

void AddOfflinePopup(GameObject& popup, PlaneModeController& gate) {
  gate.popUpBlocker = popup;
  Canvas& canvas = popup.Add<Canvas>();
  canvas.SetOrder(CanvasOrder::Offline);
  AddCover(canvas.Area(), "Cover");
  Rect& controls = canvas.SafeArea().AddChild<GuardedGroup>("Controls", Layout::Fill()).Area();
  Rect& panel = kit::AddPanel(controls, "Panel", Layout::Center({900, 1060}), Say("OFFLINE"), Hue::Coral);
  Rect& stage = kit::AddShowcase(panel, Layout::Top({784, 390}, 104));
  kit::AddPicture(stage, "Icon", Layout::Center({310, 310}), "icons/globe-showing-americas!");
  gate.topText = kit::AddText(panel, "Top", Layout::Top({780, 150}, 526), kit::Lines(54), "", kit::Ink);
  gate.bottomText = kit::AddText(panel, "Bottom", Layout::Top({780, 80}, 684), kit::Note(38), "", kit::Soft);
  Button& again = kit::AddButton(panel, "TryAgain", Layout::Top({640, 156}, 832), Hue::Mango, Say("TRY_AGAIN"),
                                 "glyphs/arrows-clockwise");
  again.Clicked.Add(&gate, &PlaneModeController::ManualRetryConnection);
  gate.popupTryAgainButton = again.Area();
  gate.homeButton =
      kit::AddButton(panel, "Home", Layout::Top({640, 156}, 1014), Hue::Milk, Say("MAP"), "icons/desert-island!");
  gate.homeButton->Clicked.Add(&gate, &PlaneModeController::GoHome);
  panel.Object().Add<FitsButtons>().home = gate.homeButton;
}

}  // namespace scenes
