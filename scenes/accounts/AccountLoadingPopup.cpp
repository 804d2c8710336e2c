#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "engine/ui/Mask.h"
#include "game/accounts/cloudsave/AccountLoadingPopupView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/texts/LocalizationManager.h"
#include "scenes/PopupTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

// A light that moves along a groove, since the duration is unknown.
static void AddTrack(Rect& panel, AccountLoadingPopupView& view) {
  constexpr Vec2 size = {660, 56};
  constexpr float inset = 8;
  Rect& bar = panel.AddPanel("Bar", Layout::Bottom(size, 120));
  Rect& track = bar.AddPanel("Track", Layout::Center(size));
  track.AddChild<Drawing>("Groove", Layout::Fill()).SetPainter([](Brush& brush, Vec2 area) {
    Moulded(brush).Bar({}, area, 0);
  });
  Mask& inside = track.AddChild<Mask>("Inside", Layout::Fill(inset));
  Picture& light = inside.Area().AddChild<Picture>("Light", Layout::Center({220, size.y - 2 * inset}));
  light.SetColor(Hue::Mango.top);
  light.SetRounding(20);
  view.track = track;
  view.fill = light.Area();
}

// A cloud with relief, like other pictures.
static void AddCloud(Rect& stage) {
  const auto add = [&](float height, Color color) {
    Picture& cloud = kit::AddPicture(stage, "Cloud", Layout::Center({260, 260}, {0, height}), "glyphs/cloud-check");
    cloud.SetTint(color);
  };
  add(-12, Hue::Lagoon.lip);
  add(0, Color::White);
}

static void Build(GameObject& object) {
  Rect& screen = object.Add<Group>().Area();
  const std::string title = LocalizationManager::Capitals(Say("LOADING"));
  Rect& panel = kit::AddPanel(screen, "Panel", Layout::Center({900, 850}), title, Hue::Lagoon);
  Rect& stage = kit::AddShowcase(panel, Layout::Top({784, 340}, 104), Hue::Lagoon);
  AddCloud(stage);
  AccountLoadingPopupView& view = object.Add<AccountLoadingPopupView>();
  view.message =
      kit::AddText(panel, "Message", Layout::Top({760, 140}, 480), kit::Lines(50), Say("ACCOUNT_LOADING"), kit::Soft);
  view.title = panel.FindBelow<Label>();
  view.ribbon = view.title->Place().Parent()->Get<Rect>();
  view.timeoutSeconds = 60;  // seconds; a slow synchronization needs about half
  AddTrack(panel, view);
}

void AddAccountLoadingPopup(Templates& templates) { templates.Add(GamePopupRequests::AccountLoading, Build); }

}  // namespace scenes
