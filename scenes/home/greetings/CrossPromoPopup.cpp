/*
 * Builds the cross-promotion popup and registers it under its request. The builder lays out the
 * panel, then hands the address and the two buttons to an ArcadeCrossPromoView, so what a press
 * does is decided there and not here.
 */
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "game/home/greetings/ArcadeCrossPromoView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupTransition.h"
#include "scenes/PopupTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

static void Build(GameObject& object) {
  Rect& screen = object.Add<Group>().Area();
  Rect& panel = kit::AddPanel(screen, "Panel", Layout::Center({900, 960}), Say("CROSS_PROMO"), Hue::Grape);
  Rect& stage = kit::AddShowcase(panel, Layout::Top({784, 440}, 104), Hue::Grape);
  kit::AddPicture(stage, "Picture", Layout::Center({330, 330}), "icons/rocket!");
  kit::AddText(panel, "Text", Layout::Top({760, 110}, 576), kit::Lines(54, 38), Say("CROSS_PROMO_TEXT"), kit::Soft);

  ArcadeCrossPromoView& view = object.Add<ArcadeCrossPromoView>();
  view.urlToShow = "https://example.com/games";
  view.playButton = kit::AddButton(panel, "Play", Layout::Bottom({520, 156}, 76), Hue::Mango, Say("PLAY"));
  view.closeButton = kit::AddCloseButton(panel);
  // The transition gets the panel alone as its target, not the whole screen area, so the panel has
  // to be built before this.
  object.Add<PopupTransition>().target = panel.Place();
}

void AddCrossPromoPopup(Templates& templates) { templates.Add(GamePopupRequests::ArcadeCrossPromo, Build); }

}  // namespace scenes
