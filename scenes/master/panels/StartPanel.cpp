// What lies over the tower: free energy, the way to the island, automatic play.
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/master/base/BuildNotifier.h"
#include "game/master/bus/GSEvents.h"
#include "game/master/panels/PanelStartController.h"
#include "game/master/ui/GSUITutorialTag.h"
#include "game/ui/LocalizationManager.h"
#include "scenes/kit/Kit.h"
#include "scenes/master/panels/MasterPanels.h"

namespace scenes {
using namespace game;

// Builds one caption with a switch and returns the switch. AddStartPanel calls it twice, once for
// each state of the token count, so two objects in the panel carry the tag "autoplay".
static Toggle& AddAuto(Rect& parent) {
  Rect& field = kit::AddPanel(parent, "Auto", Layout::Fill(), "");
  const std::string text = LocalizationManager::GetString("AUTO");
  kit::AddText(field, "Text", Layout::Top({210, 50}, 14), kit::Plain(40), text, kit::Soft);
  Toggle& toggle = field.AddChild<Toggle>("Switch", Layout::Bottom({152, 84}, 20));
  toggle.Object().Add<GSUITutorialTag>()._tag = "autoplay";
  return toggle;
}

void AddStartPanel(Rect& panels) {
  auto& panel = AddPanelOf<PanelStartController>(panels, "PanelStart");
  Rect& screen = panel.Object().Add<Canvas>().SafeArea();

  Label& free = kit::AddEventButton(screen, "FreeEnergy", Layout::At({0, 0}, {132, 132}, {40, 520}), Hue::Grape,
                                    "icons/television", "+5");
  // AddEventButton returns the label, so the button is looked up among the label's ancestors. The
  // controller gets both its click and its whole object.
  const Ref<Button> video = free.FindAbove<Button>();
  video->Clicked.Add(&panel, &PanelStartController::OnRVHammer);
  panel._btnRVHammer = video->Object();

  auto& build = screen.AddChild<Group>("Build", Layout::At({1, 0}, {132, 132}, {40, 420}));
  Button& hammer = kit::AddRoundButton(build.Area(), "Button", Layout::Center({132, 132}), Hue::Leaf, "icons/hammer");
  hammer.Clicked.Add(&panel, &PanelStartController::OnBuildButton);
  panel._btnBuild = build;
  Rect& badge = build.Area().AddPanel("Count", Layout::TopRight({50, 50}, {-8, -8}));
  auto& notifier = badge.Object().Add<BuildNotifier>();
  notifier._textNotifier = kit::AddBadge(badge, "Badge", Layout::Center({50, 50}));
  // The notifier sits on the "Count" panel, while the object handed to it is the parent of the
  // label that AddBadge made.
  notifier._buildNotifier = notifier._textNotifier->Place().Parent()->Object();
  panel._buildNotifier = notifier;

  // Both versions share this place, so the switch does not jump when one replaces the other. Move
  // them only together. Only the first version has a number.
  const Layout place = Layout::At({0, 0}, {230, 170}, {34, 230});
  Rect& paid = screen.AddPanel("Tokens", place);
  panel._btnAutoPlay = AddAuto(paid);
  panel._textAutoPlay = kit::AddBadge(paid, "Count", Layout::TopRight({64, 50}, {-14, -14}));
  Rect& unpaid = screen.AddPanel("NoTokens", place);
  panel._btnAutoPlay2 = AddAuto(unpaid);
  panel._btnAutoPlayContainer = unpaid.Object();
  // Three names lead to the same object, the version with tokens, so whatever is collected under
  // any of them has one target.
  panel._collectorTargets = {{"TOKEN", paid.Object()}, {"AUTOPLAY", paid.Object()}, {"AUTOPLAY_REWARD", paid.Object()}};
}

}  // namespace scenes
