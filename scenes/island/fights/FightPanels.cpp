// Attack and steal: targets, safes, and the video offers afterwards.
#include <algorithm>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/ui/Canvas.h"
#include "game/island/fights/PanelAttackController.h"
#include "game/island/fights/PanelStealController.h"
#include "game/island/fights/VideoOffer.h"
#include "game/island/panels/GSUIWorldFollow.h"
#include "game/island/panels/RaidNotificationPopup.h"
#include "game/parts/islandcommands/GSUITutorialTag.h"
#include "scenes/island/IslandTemplates.h"
#include "scenes/island/buildings/IslandPanels.h"
#include "scenes/island/panels/MasterPanels.h"
#include "scenes/island/panels/Paint.h"
#include "scenes/kit/Cover.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

// ---- attack ----

static TextStyle ArchedGold() {
  TextStyle style = kit::Gold(170);
  style.arch = 2100;
  return style;
}

// Paints a target of coral and white rings with four ticks.
static void PaintTarget(Brush& brush, Vec2 size) {
  const Color white = Color::White, coral = Hue::Coral.bottom;
  const Vec2 middle = size * 0.5f;
  const float radius = size.x * 0.39f;
  const auto disc = [&](float part, Color top, Color bottom, float down = 0) {
    const Vec2 reach = Vec2{radius, radius} * part, place = middle - Vec2{0, down * radius};
    brush.Box(place - reach, place + reach, {.top = top, .bottom = bottom, .rounding = reach.x});
  };
  const Vec2 corner = middle - Vec2{radius - 4, radius + 14};
  Moulded(brush).Shadow(corner, {2 * radius - 8, 2 * radius}, radius, 16, kit::Ink.WithAlpha(0.45f));
  disc(1, Hue::Coral.lip, Hue::Coral.lip, 0.12f);
  disc(1, white, Color::Hex("F4EEFF"));
  disc(0.84f, Hue::Coral.top, coral);
  disc(0.6f, white, Color::Hex("F1ECFF"));
  disc(0.38f, Hue::Coral.top, Color::Hex("E92B57"));
  const Vec2 along = {radius * 0.2f, radius * 0.08f}, upright = {along.y, along.x};
  for (const float side : {-1.06f, 1.06f}) {
    const Vec2 beside = middle + Vec2{radius * side, 0}, above = middle + Vec2{0, radius * side};
    brush.Box(beside - along, beside + along, {.top = white, .bottom = white, .rounding = along.y});
    brush.Box(above - upright, above + upright, {.top = white, .bottom = white, .rounding = along.y});
  }
}

void AddAttackPanel(Rect& panels) {
  auto& panel = AddPanelOf<PanelAttackController>(panels, "PanelAttack");
  Rect& whole = panel.Object().Add<Canvas>().SafeArea();
  // Scales with the island, which is smaller on tablets.
  const float targetSize = 160 * std::min(Canvas::ScreenSize().y / 1920, 1.0f);
  for (int i = 0; i < 5; ++i) {
    Button& target = whole.AddChild<Button>("Target", Layout::Center({targetSize, targetSize}));
    Drawing& rings = target.Area().AddChild<Drawing>("Rings", Layout::Fill());
    rings.SetPainter(PaintTarget);
    kit::Breathe(rings, 1.08f, 0.4f);
    target.Clicked.Add(&panel, [&panel, i] { panel.OnButton(i); });
    GSUIWorldFollow& follow = target.Object().Add<GSUIWorldFollow>();
    follow.tag = "building" + std::to_string(i);
    target.Object().Add<GSUITutorialTag>().tag = "target_" + std::to_string(i);
    panel.targetPrefab.emplace_back(follow);
  }
  Rect& screen = AddTallScreen(whole);
  panel.imageAttack =
      kit::AddText(screen, "Title", Layout::Top({1000, 220}, 230), ArchedGold(), Say("ATTACK"), kit::GoldTop).Object();
  panel.enemyProfile = AddRivalCard(screen, "Rival", Layout::TopRight({440, 150}, {40, 50}), Hue::Coral);
  TextStyle hint = kit::Title(70, Hue::Coral);
  hint.smallestSize = 40;
  Rect& guide = screen.AddPanel("Hint", Layout::Center({860, 110}, {0, -320}));
  kit::AddText(guide, "Text", Layout::Fill(), hint, Say("ATTACK_TARGET"));
  panel.textGuide = guide.Object();
}

// ---- steal ----

// Three safes in a row; four on wide screens.
static Layout SafeAt(int index) {
  const bool isWide = Canvas::ScreenSize().y < 1500;
  const int columns = isWide ? 4 : 3;
  const Vec2 step = isWide ? Vec2{340, 370} : Vec2{330, 310}, first = isWide ? Vec2{-510, 167} : Vec2{-330, 262};
  const auto column = static_cast<float>(index % columns), row = static_cast<float>(index / columns);
  return Layout::Center({310, 300}, {first.x + column * step.x, first.y - row * step.y});
}

static Safe& AddSafe(Rect& screen, int index) {
  Button& button = screen.AddChild<Button>("Safe", SafeAt(index));
  Safe& safe = button.Object().Add<Safe>();
  AnimatorStates states;
  states.Add("Base Layer.idle", [](Animator& box) { return box.Place().TurnTo({}, 0); });
  states.Add("Base Layer.SafeOpen", [](Animator& box) {
    return Sequence()
        .Then(box.Place().TurnTo(Rotation::Around(Vec3::Forward, 4), 0.2f).Shake(16, false))
        .Then(box.Place().ScaleTo(1.14f, 0.25f).Punch(6));
  });
  Animator& animator = button.Object().Add<Animator>();
  animator.SetStates(states);
  safe.animator = animator;
  safe.index = index;
  safe.button = button;
  safe.glow = kit::AddPicture(button.Area(), "Glow", Layout::Center({690, 690}), "sprites/glow");
  safe.glow->SetGlows(true);
  safe.glow->SetTint(Color::Hex("FFD45A"));
  safe.image = kit::AddPicture(button.Area(), "Picture", Layout::Center({330, 330}), "sprites/moulded/safe");
  safe.bombInit = kit::AddPicture(button.Area(), "Bomb", Layout::Center({130, 130}), "icons/bomb!");
  button.Object().Add<GSUITutorialTag>().tag = "safe";
  TextStyle amount = kit::Gold(62);
  safe.amount = kit::AddText(button.Area(), "Amount", Layout::Bottom({300, 80}, -20), amount, "", kit::GoldTop);
  return safe;
}

template <class Offer>
static Offer& AddOffer(Rect& panels, const char* name, const char* title, const char* text, const char* sprite) {
  Offer& offer = AddPanelOf<Offer>(panels, name);
  const Ref<GSUIPanel> panel = offer.template Get<GSUIPanel>();
  panel->HasBack = true;
  panel->containerType = GSUIPanel::PanelType::PopupModal;
  Rect& screen = offer.Object().template Add<Canvas>().SafeArea();
  Rect& window = kit::AddPanel(screen, "Window", Layout::Center({860, 900}), Say(title), Hue::Coral);
  ComeAndGo(window);
  // The ring round the picture empties while the offer lasts.
  Rect& stage = kit::AddShowcase(window, Layout::Top({760, 430}, 90));
  Rect& clock = stage.AddPanel("Clock", Layout::Center({340, 340}));
  const auto addDisc = [&](const char* disc, float size, Color color) -> Picture& {
    Picture& picture = clock.AddChild<Picture>(disc, Layout::Center({size, size}));
    picture.SetRounding(size / 2);
    picture.SetColor(color);
    return picture;
  };
  addDisc("Track", 340, Color::Hex("4A1FB8").WithAlpha(0.45f));
  Picture& ring = addDisc("Ring", 340, Color::Hex("FFC22E"));
  ring.SetFilling(Picture::Filling::Clockwise);
  offer.countdown = ring;
  addDisc("Ground", 284, Color::White);
  kit::AddPicture(clock, "Picture", Layout::Center({210, 210}), sprite);
  offer.countdownText = kit::AddBadge(clock, "Seconds", Layout::At({1, 0}, {96, 96}, {0, 6}));
  kit::AddText(window, "Text", Layout::Top({760, 150}, 536), kit::Lines(60, 36), Say(text), kit::Ink);
  offer.button =
      kit::AddButton(window, "Watch", Layout::Bottom({470, 150}, 50), Hue::Grape, Say("FREE"), "icons/clapper-board!");
  offer.refuseButton = kit::AddCloseButton(window);
  return offer;
}

void AddStealPanel(Rect& panels) {
  auto& panel = AddPanelOf<PanelStealController>(panels, "PanelSteal");
  panel.secondsToOpen = 0.2f;
  panel.fillsWithCoins = true;
  Canvas& canvas = panel.Object().Add<Canvas>();
  Drawing& backdrop = AddCover(canvas.Area(), "Backdrop");
  backdrop.SetPainter([](Brush& brush, Vec2 size) {  // cool colours, whatever colour the rival's sky has
    const Color top = Color::Hex("2F45BE"), bottom = Color::Hex("8478E4");
    brush.Box({}, size, {.top = top.WithAlpha(0.72f), .bottom = bottom.WithAlpha(0.72f), .blurs = true});
  });
  panel.backdrop = backdrop.Object();
  Rect& safeArea = canvas.SafeArea();
  Rect& screen = AddTallScreen(safeArea);
  for (int i = 0; i < 12; ++i) panel.safes.emplace_back(AddSafe(screen, i));
  Picture& shine = safeArea.AddChild<Picture>("Shine", Layout::Fill(-400));
  shine.SetColor(Color::Hex("2E1C7A").WithAlpha(0.6f));
  kit::AddRays(shine.Area(), Layout::Center({1900, 1900}, {0, 200}), 0.4f);
  kit::AddText(shine.Area(), "Title", Layout::Center({1000, 220}, {0, 240}), ArchedGold(), Say("JACKPOT"),
               kit::GoldTop);
  panel.jackpot = shine.Object();
  // In front of the shine, so that the filling of the jackpot stays visible.
  panel.slider =
      kit::AddBar(AddTallScreen(safeArea), "Jackpot", {{0, 0.5f}, {1, 0.5f}, {0.5f, 0.5f}, {0, 548}, {-140, 128}});
  panel.slider->SetPainter(PaintJackpotBar);
  Rect& bar = panel.slider->Area();
  panel.textBar = kit::AddText(bar, "Cash", Layout::Fill(), kit::Title(68, Hue::Leaf), "0");
  kit::AddPicture(bar, "Chest", Layout::At({1, 0.5f}, {236, 249}, {-44, 24}), "icons/cash3!");
  Drawing& plate = bar.AddChild<Drawing>("Plate", Layout::At({1, 0}, {210, 64}, {-32, -34}));
  plate.SetPainter([](Brush& brush, Vec2 size) {
    Moulded(brush).Shadow({0, -6}, size, size.y / 2, 8, kit::Ink.WithAlpha(0.35f));
    brush.Box({}, size, {.top = Hue::Coral.top, .bottom = Hue::Coral.bottom, .rounding = size.y / 2, .edge = 6});
  });
  panel.textJackpot = kit::AddText(plate.Area(), "Most", Layout::Fill(10), kit::Title(42, Hue::Coral), "");
  panel.prize = kit::AddPicture(canvas.Area(), "Prize", Layout::Center({460, 460}), "icons/bomb!");
  panel.prize->Object().SetActive(false);
  AddOffer<PanelAttackRVController>(panels, "PanelAttackRV", "ATTACK_BLOCKED", "ATTACK_AGAIN", "icons/shield!");
  AddOffer<PanelStealRVController>(panels, "PanelStealRV", "STEAL", "STEAL_BOMB", "icons/bomb!");
}

}  // namespace scenes
