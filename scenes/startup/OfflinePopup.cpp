#include "scenes/startup/OfflinePopup.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Canvas.h"
#include "game/kits/Orders.h"
#include "game/services/PlaneModeController.h"
#include "scenes/kit/Cover.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

void AddOfflinePopup(GameObject& popup, PlaneModeController& gate) {
  gate.popUpBlocker = popup;
  Canvas& canvas = popup.Add<Canvas>();
  canvas.SetOrder(CanvasOrder::Offline);
  AddCover(canvas.Area(), "Cover");
  Rect& panel = kit::AddPanel(canvas.SafeArea(), "Panel", Layout::Center({900, 1060}), Say("OFFLINE"), Hue::Coral);
  Rect& stage = kit::AddShowcase(panel, Layout::Top({784, 390}, 104));
  kit::AddPicture(stage, "Icon", Layout::Center({310, 310}), "icons/globe-showing-americas!");
  gate.topText = kit::AddText(panel, "Top", Layout::Top({780, 150}, 526), kit::Lines(54), "", kit::Ink);
  gate.bottomText = kit::AddText(panel, "Bottom", Layout::Top({780, 80}, 684), kit::Note(38), "", kit::Soft);
  Button& again = kit::AddButton(panel, "TryAgain", Layout::Bottom({640, 156}, 72), Hue::Mango, Say("TRY_AGAIN"),
                                 "glyphs/arrows-clockwise");
  again.Clicked.Add(&gate, &PlaneModeController::ManualRetryConnection);
  gate.popupTryAgainButton = again.Area();
}

}  // namespace scenes
