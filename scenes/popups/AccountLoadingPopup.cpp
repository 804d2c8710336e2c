/*
 * Registers the template of the popup that is shown while an account loads. Build makes a panel
 * with a cloud, a message and a track, and hands these parts to an AccountLoadingPopupView on the
 * popup's root. Nothing moves here: the view only receives the track and the light in it.
 */
#include "scenes/popups/AccountLoadingPopup.h"

#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "engine/ui/Mask.h"
#include "game/accounts/cloud/AccountLoadingPopupView.h"
#include "game/ui/LocalizationManager.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

// A light that runs through a groove, since nobody knows how long it takes.
static void AddTrack(Rect& panel, AccountLoadingPopupView& view) {
  constexpr Vec2 size = {660, 56};
  constexpr float inset = 8;
  Rect& track = panel.AddPanel("Track", Layout::Bottom(size, 120));
  track.AddChild<Drawing>("Groove", Layout::Fill()).SetPainter([](Brush& brush, Vec2 area) {
    Moulded(brush).Bar({}, area, 0);
  });
  // The mask cuts the light off at the groove's inner edge, so it can slide in and out at the
  // ends.
  Mask& inside = track.AddChild<Mask>("Inside", Layout::Fill(inset));
  // The height is that of the masked area, 56 - 2 * 8 = 40, so the rounding of 20 below gives the
  // light fully round ends.
  Picture& light = inside.Area().AddChild<Picture>("Light", Layout::Center({220, size.y - 2 * inset}));
  light.SetColor(Hue::Mango.top);
  light.SetRounding(20);
  view.track = track;
  view.fill = light.Area();
}

static void Build(GameObject& object) {
  Rect& screen = object.Add<Group>().Area();
  const std::string title = LocalizationManager::Capitals(Say("LOADING"));
  Rect& panel = kit::AddPanel(screen, "Panel", Layout::Center({900, 700}), title, Hue::Lagoon);
  Picture& cloud = kit::AddPicture(panel, "Picture", Layout::Top({210, 210}, 110), "glyphs/cloud-check");
  cloud.SetTints(true);
  cloud.SetColor(Hue::Lagoon.bottom);
  TextStyle words = kit::Plain(50);
  words.wraps = true;
  words.smallestSize = 34;
  AccountLoadingPopupView& view = object.Add<AccountLoadingPopupView>();
  view.message = kit::AddText(panel, "Message", Layout::Top({760, 180}, 340), words, Say("ACCOUNT_LOADING"), kit::Soft);
  // The heading was made inside kit::AddPanel, which returns only the panel, so its label is
  // searched for. The label's parent then serves as the ribbon.
  view.title = panel.FindBelow<Label>();
  view.ribbon = view.title->Place().Parent()->Get<Rect>();
  view.timeoutSeconds = 60;  // a slow synchronization takes half of it
  AddTrack(panel, view);
}

void AddAccountLoadingPopup(Templates& templates) { templates.Add("Account loading popup", Build); }

}  // namespace scenes
