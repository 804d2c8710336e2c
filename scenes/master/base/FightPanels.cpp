// Attack and steal: targets, safes, and what a video can still save.
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "game/master/base/PanelAttackController.h"
#include "game/master/base/PanelStealController.h"
#include "game/master/base/VideoOffer.h"
#include "game/master/panels/RaidNotificationPopup.h"
#include "game/master/ui/GSUITutorialTag.h"
#include "game/master/ui/GSUIWorldFollow.h"
#include "game/ui/LocalizationManager.h"
#include "scenes/kit/Kit.h"
#include "scenes/master/base/IslandPanels.h"
#include "scenes/master/panels/MasterPanels.h"
#include "scenes/master/panels/RivalCard.h"

namespace scenes {
using namespace game;

static std::string Text(const char* key) { return LocalizationManager::GetString(key); }

// ---- attack ----

// Coral and white rings with four ticks.
static void PaintTarget(Brush& brush, Vec2 size) {
  const Color coral = Color::Hex("FF5D7E"), white = Color::White;
  const Vec2 middle = size * 0.5f;
  const auto disc = [&](float radius, Color color) {
    const Vec2 reach = {radius, radius};
    brush.Box(middle - reach, middle + reach, {.top = color, .bottom = color, .rounding = radius});
  };
  const float half = size.x / 2;
  for (const Vec2 tick : {Vec2{half, 5}, Vec2{5, half}}) {
    brush.Box(middle - tick, middle + tick, {.top = white, .bottom = white, .rounding = 5});
  }
  disc(half * 0.76f, white);
  disc(half * 0.64f, coral);
  disc(half * 0.42f, white);
  disc(half * 0.27f, coral);
}

void AddAttackPanel(Rect& panels) {
  auto& panel = AddPanelOf<PanelAttackController>(panels, "PanelAttack");
  Rect& screen = panel.Object().Add<Canvas>().SafeArea();
  for (int i = 0; i < 5; ++i) {
    Button& target = screen.AddChild<Button>("Target", Layout::Center({150, 150}));
    target.Area().AddChild<Drawing>("Rings", Layout::Fill()).SetPainter(PaintTarget);
    target.Clicked.Add(&panel, [&panel, i] { panel.OnButton(i); });
    GSUIWorldFollow& follow = target.Object().Add<GSUIWorldFollow>();
    follow._tag = "building" + std::to_string(i);
    target.Object().Add<GSUITutorialTag>()._tag = "target_" + std::to_string(i);
    panel._targetPrefab.emplace_back(follow);
  }
  panel._imageAttack =
      kit::AddText(screen, "Title", Layout::Top({1000, 220}, 230), kit::Gold(170), Text("ATTACK"), kit::GoldTop)
          .Object();
  panel._enemyProfile = AddRivalCard(screen, "Rival", Layout::TopRight({500, 150}, {34, 50}), Hue::Coral);
  TextStyle hint = kit::Title(70, Hue::Coral);
  hint.smallestSize = 40;
  panel._textGuide = kit::AddText(screen, "Hint", {{0.5f, 0.35f}, {0.5f, 0.35f}, {0.5f, 0.5f}, {}, {1000, 110}}, hint,
                                  Text("ATTACK_TARGET"))
                         .Object();
}

// ---- steal ----

static Safe& AddSafe(Rect& screen, int index) {
  const float x = static_cast<float>(index % 3 - 1) * 330, y = static_cast<float>(index / 3) * 300;
  Button& button = screen.AddChild<Button>("Safe", Layout::Center({300, 300}, {x, 330 - y}));
  Safe& safe = button.Object().Add<Safe>();
  safe.index = index;
  safe._button = button;
  safe._image = kit::AddPicture(button.Area(), "Picture", Layout::Fill(), "sprites/moulded/safe");
  safe._bombInit = kit::AddPicture(button.Area(), "Bomb", Layout::Center({130, 130}), "icons/bomb!");
  button.Object().Add<GSUITutorialTag>()._tag = "safe_" + std::to_string(index);
  return safe;
}

template <class Offer>
static Offer& AddOffer(Rect& panels, const char* name, const char* text, const char* sprite) {
  Offer& offer = AddPanelOf<Offer>(panels, name);
  const Ref<GSUIPanel> panel = offer.template Get<GSUIPanel>();
  panel->HasBack = true;
  panel->containerType = GSUIPanel::PanelType::PopupModal;
  Rect& screen = offer.Object().template Add<Canvas>().SafeArea();
  Rect& window = kit::AddPanel(screen, "Window", Layout::Center({860, 820}), "");
  kit::AddPicture(window, "Picture", Layout::Top({230, 230}, 60), sprite);
  TextStyle style = kit::Plain(60);
  style.wraps = true;
  style.smallestSize = 36;
  kit::AddText(window, "Text", Layout::Top({760, 160}, 300), style, Text(text), kit::Ink);
  Rect& clock = window.AddPanel("Clock", Layout::Top({120, 120}, 480));
  Picture& ring = clock.AddChild<Picture>("Ring", Layout::Fill());
  ring.SetRounding(60);
  ring.SetColor(Hue::Grape.top);
  ring.SetFilling(Picture::Filling::Clockwise);
  offer._countdown = ring;
  offer._countdownText = kit::AddText(clock, "Seconds", Layout::Fill(), kit::Title(64), "10");
  offer._button =
      kit::AddButton(window, "Watch", Layout::Bottom({470, 150}, 50), Hue::Grape, Text("FREE"), "icons/television");
  offer._refuseButton = kit::AddCloseButton(window);
  return offer;
}

void AddStealPanel(Rect& panels) {
  auto& panel = AddPanelOf<PanelStealController>(panels, "PanelSteal");
  Canvas& canvas = panel.Object().Add<Canvas>();
  canvas.SetLeastHeight(1920);
  Rect& screen = canvas.SafeArea();
  panel._slider = kit::AddBar(screen, "Jackpot", Layout::Center({880, 110}, {0, 560}), 12);
  Rect& bar = panel._slider->Area();
  kit::AddPicture(bar, "Chest", Layout::At({1, 0.5f}, {180, 190}, {-60, 0}), "sprites/moulded/chest-epic");
  panel._textBar = kit::AddText(bar, "Cash", Layout::Fill(), kit::Title(70), "0");
  for (int i = 0; i < 12; ++i) panel._safes.emplace_back(AddSafe(screen, i));
  panel._prize = kit::AddPicture(canvas.Area(), "Prize", Layout::Center({460, 460}), "icons/bomb!");
  panel._prize->Object().SetActive(false);
  AddOffer<PanelAttackRVController>(panels, "PanelAttackRV", "ATTACK_AGAIN", "icons/shield!");
  panel._offer = AddOffer<PanelStealRVController>(panels, "PanelStealRV", "STEAL_BOMB", "icons/bomb!");
}

}  // namespace scenes
