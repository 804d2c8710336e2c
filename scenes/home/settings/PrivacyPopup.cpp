/*
 * Builds the privacy popup and registers it under its request. Build makes the panel with two
 * switches, a note and the buttons, and hands these controls to PrivacyPopupView; what they do is
 * left to that view. PopupTransition gets the panel and not the whole screen as its target.
 */
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "game/home/settings/PrivacyPopupView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupTransition.h"
#include "scenes/PopupTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

static void Build(GameObject& object) {
  Rect& screen = object.Add<Group>().Area();
  kit::AddBackground(screen);
  Rect& panel = kit::AddPanel(screen, "Panel", Layout::Center({900, 836}), Say("PRIVACY_TITLE"));
  PrivacyPopupView& view = object.Add<PrivacyPopupView>();
  view.ads = kit::AddSwitch(panel, "Personal ads", Layout::Top({792, 144}, 118), Hue::Lagoon, "glyphs/monitor-play",
                            Say("PRIVACY_ADS"));
  // The first row ends at 118 + 144 = 262, so this one leaves a gap of 24. A taller row must push
  // down everything below it.
  view.analytics = kit::AddSwitch(panel, "Usage data", Layout::Top({792, 144}, 286), Hue::Mango, "glyphs/ranking",
                                  Say("PRIVACY_ANALYTICS"));
  kit::AddText(panel, "Note", Layout::Top({760, 170}, 462), kit::Note(38), Say("PRIVACY_NOTE"), kit::Soft);
  view.policy = kit::AddButton(panel, "Policy", Layout::Bottom({786, 118}, 58), Hue::Milk, Say("PRIVACY_POLICY"));
  view.close = kit::AddCloseButton(panel);
  object.Add<PopupTransition>().target = panel.Place();
}

void AddPrivacyPopup(Templates& templates) { templates.Add(GamePopupRequests::Privacy, Build); }

}  // namespace scenes
