/*
 * Builds the survey popup and registers it under its request. The builder lays out a panel, then
 * gives SurveyPopupView that panel, both buttons and a group round the second one; no press is
 * handled here.
 */
#include "engine/scene/Template.h"
#include "engine/ui/Group.h"
#include "game/home/greetings/SurveyPopupView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "scenes/PopupTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

static void Build(GameObject& object) {
  Rect& screen = object.Add<Group>().Area();
  Rect& panel = kit::AddPanel(screen, "Panel", Layout::Center({900, 1120}), Say("SURVEY"), Hue::Lagoon);
  Rect& stage = kit::AddShowcase(panel, Layout::Top({784, 440}, 104), Hue::Lagoon);
  kit::AddPicture(stage, "Picture", Layout::Center({330, 330}), "icons/red-heart!");
  kit::AddText(panel, "Text", Layout::Top({760, 150}, 576), kit::Lines(54, 38), Say("SURVEY_TEXT"), kit::Soft);

  SurveyPopupView& view = object.Add<SurveyPopupView>();
  view.panel = panel;
  view.okButton = kit::AddButton(panel, "OK", Layout::Bottom({560, 156}, 208), Hue::Mango, Say("OK"));
  kit::Breathe(*view.okButton);
  // The group has the button's own size, 460 by 112, so the view can treat the later choice as a
  // unit apart from OK. It must come before the button, which is built inside its area.
  view.maybeLaterGroup = panel.AddChild<Group>("Later", Layout::Bottom({460, 112}, 66));
  view.maybeLaterButton = kit::AddButton(view.maybeLaterGroup->Area(), "Maybe later", Layout::Center({460, 112}),
                                         Hue::Milk, LocalizationManager::Capitals(Say("LATER")));
}

void AddSurveyPopup(Templates& templates) { templates.Add(GamePopupRequests::Survey, Build); }

}  // namespace scenes
