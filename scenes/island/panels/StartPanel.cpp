// The panel over the tower: free energy, the button to the island, automatic play.
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/island/buildings/BuildNotifier.h"
#include "game/island/panels/PanelStartController.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islandcommands/GSUITutorialTag.h"
#include "game/parts/widgets/RVLoadingSprite.h"
#include "scenes/island/panels/MasterPanels.h"
#include "scenes/island/panels/Paint.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

// ---- automatic play ----

static Toggle& AddAuto(Rect& parent, Ref<Label>& state) {
  // Fills its parent, so the two toggles built with it coincide exactly. The label for the state
  // is handed back through the reference, since the toggle itself is the result.
  Toggle& toggle = parent.AddChild<Toggle>("Auto", Layout::Fill());
  toggle.SetPainter(PaintAutoPlay);
  kit::AddPicture(toggle.Area(), "Icon", Layout::At({0, 0.5f}, {84, 84}, {8, 6}), "icons/rocket!");
  const std::string text = Say("AUTO");
  kit::AddText(toggle.Area(), "Text", Layout::At({1, 0.5f}, {124, 56}, {18, 20}), kit::Plain(40), text,
               Hue::Milk.outline);
  state =
      kit::AddText(toggle.Area(), "State", Layout::At({1, 0.5f}, {124, 40}, {18, -20}), kit::Plain(30), "", kit::Soft);
  toggle.Object().Add<GSUITutorialTag>().tag = "autoplay";
  return toggle;
}

void AddAutoPlay(Rect& bar, PanelStartController& start, ObjectActivator& play) {
  // Offsets from the bottom centre. The lobby position is used twice, for the start and for the
  // state "active", so that both agree.
  constexpr Vec2 inLobby = {-394, 232}, inRun = {-380, 44};
  Rect& place = bar.AddPanel("AutoPlay", Layout::Bottom({236, 124}, 0));
  place.SetPosition(inLobby);
  SpringIn(place, afterSlide);
  IgnoreRepeatedTaps(place);
  // This state only hides the button and gives no position; the two others show it and name the
  // place it moves to in 0.2 seconds.
  play.states.push_back({.name = "normal", .target = place.Object(), .isVisible = false});
  play.states.push_back(
      {.name = "active", .target = place.Object(), .duration = 0.2f, .position = inLobby, .isVisible = true});
  play.states.push_back(
      {.name = "ingame_p", .target = place.Object(), .duration = 0.2f, .position = inRun, .isVisible = true});

  start.btnAutoPlay = AddAuto(place, start.textAutoPlayLabel);
  start.textAutoPlay = kit::AddCount(start.btnAutoPlay->Area(), "Tokens", Layout::TopRight({64, 50}, {-22, -24}));
  // The label's parent is the badge around the number, kept so that the badge can be handled as a
  // whole.
  start.tokenBadge = start.textAutoPlay->Place().Parent()->Object();
  // A second toggle for the case without tokens, added later and thus lying over the first. It
  // sits in a container of its own that starts inactive, so switching on that one object covers
  // the normal toggle.
  Rect& unpaid = place.AddPanel("NoTokens", Layout::Fill());
  start.btnAutoPlay2 = AddAuto(unpaid, start.textAutoPlayLabel2);
  start.btnAutoPlayContainer = unpaid.Object();
  unpaid.Object().SetActive(false);
  // All three kinds lead to the same object, the place that the states move, so the target stays
  // right in the lobby and in a run.
  for (const char* kind : {"TOKEN", "AUTOPLAY", "AUTOPLAY_REWARD"}) {
    start.collectorTargets.push_back({kind, place.Object()});
  }
}

// ---- the panel ----

void AddStartPanel(Rect& panels) {
  auto& panel = AddPanelOf<PanelStartController>(panels, "PanelStart");
  Rect& screen = panel.Object().Add<Canvas>().SafeArea();

  Label& free = kit::AddEventButton(screen, "FreeEnergy", Layout::At({0, 0}, {132, 132}, {40, 430}), Hue::Grape,
                                    "icons/clapper-board!", "+5");
  // AddEventButton returns the label with "+5", so the button has to be found by going up from it.
  const Ref<Button> video = free.FindAbove<Button>();
  video->Clicked.Add(&panel, &PanelStartController::OnRVHammer);
  panel.btnRvHammer = video->Object();
  video->Object().Add<RVLoadingSprite>();

  // The controller gets the group and not the button, so that fading or hiding it takes the badge
  // along.
  auto& build = screen.AddChild<Group>("Build", Layout::At({1, 0}, {132, 132}, {40, 262}));
  Button& hammer = kit::AddRoundButton(build.Area(), "Button", Layout::Center({132, 132}), Hue::Leaf, "icons/hammer");
  // The captured references name objects of the scene and not locals, so they remain valid after
  // this function has returned.
  hammer.Clicked.Add(&panel, [&panel, &hammer] {
    panel.OnBuildButton();
    GSEvents::Tower().TriggerEvent("CORE", "MODE", "build");  // takes effect when the round is over
    // Back to normal size first; otherwise a tap during the punch would start the next one from an
    // enlarged hammer.
    hammer.Place().SetScale(1);
    hammer.Place().ScaleTo(1.25f, 0.4f).Punch(4).Play(hammer);
  });
  panel.btnBuild = build;
  Rect& badge = build.Area().AddPanel("Count", Layout::TopRight({50, 50}, {-8, -8}));
  auto& notifier = badge.Object().Add<BuildNotifier>();
  // The notifier gets the number and the badge around it separately, and the panel gets the
  // notifier, so the count can be refreshed from there.
  notifier.textNotifier = kit::AddBadge(badge, "Badge", Layout::Center({50, 50}));
  notifier.buildNotifier = notifier.textNotifier->Place().Parent()->Object();
  panel.buildNotifier = notifier;
}

}  // namespace scenes
