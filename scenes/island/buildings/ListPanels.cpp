// The lists of raids and of islands.
#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollList.h"
#include "game/island/buildings/PanelSagaController.h"
#include "game/island/buildings/SagaItem.h"
#include "game/island/fights/PanelTimelineController.h"
#include "game/island/fights/TimelineEntry.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islanddata/Economy.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/widgets/Confetti.h"
#include "scenes/home/leagues/LeagueSky.h"
#include "scenes/island/buildings/IslandPanels.h"
#include "scenes/island/panels/MasterPanels.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

static void CloseOnClick(Button& button, const char* panel) {
  button.Clicked.Add(&button, [panel] { GSEvents::Tower().TriggerEvent("UI", "CLOSE", panel); });
}

// ---- raids ----

static void BuildEntry(GameObject& object) {
  Picture& frame = object.Add<Picture>();
  frame.Area().SetLayout(Layout::Top({920, 190}, 0));
  frame.SetRounding(44);
  Rect& area = frame.Area();
  TimelineEntry& entry = object.Add<TimelineEntry>();
  entry.frame = frame;
  entry.receivedAttackColor = Color::Hex("FFDDE4");
  entry.receivedBlockedAttackColor = Color::Hex("D8F5E4");
  entry.playerIcon = kit::AddAvatar(area, "Rival", Layout::At({0, 0.5f}, {140, 140}, {24, 0}), "avatars/fox");
  TextStyle name = kit::Left(kit::Plain(48)), note = kit::Left(kit::Note(36)), time = kit::Note(36);
  name.smallestSize = note.smallestSize = 22;
  note.wraps = true;
  time.align.x = 1;
  entry.title = kit::AddText(area, "Name", Layout::TopLeft({300, 60}, {190, 22}), name, "", kit::Ink);
  entry.description = kit::AddText(area, "Text", Layout::TopLeft({420, 90}, {190, 84}), note, "", kit::Soft);
  entry.timeElapsed = kit::AddText(area, "Time", Layout::TopRight({170, 50}, {24, 20}), time, "", kit::Muted);
  entry.newIcon = kit::AddPicture(area, "New", Layout::TopLeft({54, 54}, {-12, -12}), "icons/glowing-star").Object();
  const Layout right = Layout::At({1, 0}, {290, 100}, {18, 14});
  entry.revengeButton = kit::AddButton(area, "Revenge", right, Hue::Grape, Say("REVENGE"), "icons/clapper-board!");
  TextStyle done = kit::Plain(38);
  done.smallestSize = 24;
  entry.revenged = kit::AddText(area, "Revenged", right, done, Say("REVENGED"), Hue::Leaf.lip).Object();
}

namespace {
// Makes the window smaller while this object is shown.
class QuietLog : public Component {
 public:
  Ref<Rect> window;

 private:
  void OnEnabled() override {
    usual_ = window->GetLayout();
    window->SetLayout(Layout::Center({usual_.size.x, 1140}));
  }
  void OnDisabled() override { window->SetLayout(usual_); }
  Layout usual_;
};
}  // namespace

void AddTimelinePanel(Rect& panels) {
  auto& panel = AddPanelOf<PanelTimelineController>(panels, "PanelTimeline");
  panel.Get<GSUIPanel>()->HasBack = true;
  Rect& screen = panel.Object().Add<Canvas>().SafeArea();
  constexpr float above = 210, below = 390;  // room for the buttons of the bet and of automatic play
  const Layout between = {{0.5f, 0}, {0.5f, 1}, {0.5f, 0.5f}, {0, (below - above) / 2}, {1000, -above - below}};
  Rect& window = kit::AddPanel(screen, "Window", between, Say("ACTIVITY_LOG"));
  ComeAndGo(window);
  CloseOnClick(kit::AddCloseButton(window), "PanelTimeline");
  ScrollArea& list = window.AddChild<ScrollArea>("List", {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, -30}, {-40, -130}});
  panel.scrollviewContent = list;
  panel.timelineEntryPrefab = Template::Named("TimelineEntry");
  panel.waitsForVideo = true;
  Rect& empty = window.AddPanel("Empty", Layout::Center({880, 980}, {0, 20}));
  Rect& stage = kit::AddShowcase(empty, Layout::Top({880, 780}, 0), Hue::Lagoon);
  kit::AddPicture(stage, "Island", Layout::Center({700, 622}, {0, -10}), "sprites/islands/island-a");
  kit::AddPicture(stage, "Bubble", Layout::Center({740, 740}), "sprites/dome");
  kit::AddPicture(stage, "Shield", Layout::Bottom({210, 210}, 20), "icons/shield!");
  kit::AddText(empty, "Text", Layout::Bottom({860, 100}, 30), kit::Plain(64), Say("RAIDS_NONE"), kit::Ink);
  empty.Object().Add<QuietLog>().window = window;
  panel.emptyLog = empty.Object();
}

// ---- islands ----

// The text above the last island. Once everything is built, the text says so, and what the player can still use cash
// for.
class BeyondIslands : public Component {
 public:
  Ref<Label> title, text;
  Ref<Confetti> confetti;

 private:
  void OnEnabled() override {
    const PlayerInfo& player = PlayerInfo::Instance();
    const auto& islands = Economy::Current().towers;
    const auto& buildings = Economy::Current().SegmentsOf(player.currentTowerLevel);
    bool isDone = player.currentTowerLevel + 1 >= std::ssize(islands);
    for (std::size_t i = 0; i < buildings.size(); ++i) {
      isDone = isDone && player.currentTowerSegmentLevels[i] >= std::ssize(buildings[i].costs);
    }
    title->SetText(Say(isDone ? "ISLANDS_BUILT" : "ISLANDS_TO_BUILD"));
    text->SetText(isDone ? Say("ISLANDS_BUILT_TEXT") : "");
    if (isDone) confetti->Play();
  }
};

static void BuildSagaItem(GameObject& object) {
  Button& button = object.Add<Button>();
  SagaItem& item = object.Add<SagaItem>();
  item.button = button;
  Rect& container = button.Area().AddPanel("Container", Layout::Fill());
  item.container = container.Place();
  // The line from the previous island, behind the picture of this island. Not visible below the first island.
  Rect& line = button.Area().AddPanel("Line", Layout::Bottom({20, 120}, -128));
  for (int i = 0; i < 3; ++i) {
    Picture& dot = line.AddChild<Picture>("Dot", Layout::Top({18, 18}, static_cast<float>(i) * 38));
    dot.SetColor(Color::White.WithAlpha(0.75f));
    dot.SetRounding(9);
  }
  line.Place().SetChildIndex(0);
  item.line = line.Object();
  item.image = kit::AddPicture(container, "Island", Layout::Center({706, 628}, {0, 36}), "sprites/islands/island-a");
  item.lockedColor = Color::Hex("6F5AC8");
  Drawing& ground = container.AddChild<Drawing>("Title", Layout::Bottom({480, 92}, 0));
  ground.SetPainter([](Brush& brush, Vec2 size) { Moulded(brush).Button({}, size, Hue::Milk); });
  item.title = ground.Object();
  item.textTitle = kit::AddText(ground.Area(), "Name", {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 4}, {-40, -24}},
                                kit::Plain(48), "", kit::Ink);
  Rect& island = item.image->Area();  // future islands have no padlock
  item.lockOff = kit::AddPicture(island, "Lock", Layout::Center({150, 150}, {0, -16}), "icons/locked!").Object();
  Rect& soon = container.AddPanel("Soon", Layout::Center({500, 500}));
  kit::AddRays(soon, Layout::Center({700, 700}), 0.4f);
  item.logo = kit::AddPicture(soon, "Trophy", Layout::Center({280, 280}, {0, 40}), "icons/trophy!").Object();
  BeyondIslands& beyond = soon.Object().Add<BeyondIslands>();
  TextStyle title = kit::Title(72);
  title.smallestSize = 40;
  beyond.title = kit::AddText(soon, "Text", Layout::Bottom({940, 100}, 30), title);
  TextStyle text = kit::Title(44);
  text.smallestSize = 28;
  beyond.text = kit::AddText(soon, "What remains", Layout::Bottom({940, 120}, -90), text);
  beyond.confetti = soon.AddChild<Confetti>("Confetti", Layout::Center({10, 10}));
  item.comingSoon = soon.Object();
}

void AddSagaPanel(Rect& panels) {
  auto& panel = AddPanelOf<PanelSagaController>(panels, "PanelSaga");
  Rect& screen = panel.Object().Add<Canvas>().Area();
  const auto colors = [] { return SkyColors{Color::Hex("7A4CFF"), Color::Hex("FFD0E6"), Color::Hex("C79BFF")}; };
  AddPrizeSky(screen, colors, 900);
  ScrollList& list = screen.AddChild<ScrollList>("Islands", Layout::Fill());
  list.SetRow(Template::Named("SagaItem"), 740, 60);
  panel.scroll = list;
  panel.unlockScale = 1.25f;  // small enough to keep the neighbouring islands visible
}

// ---- all panels ----

void AddIslandPanels(Rect& panels) {
  AddBasePanel(panels);
  AddAttackPanel(panels);
  AddStealPanel(panels);
  AddTimelinePanel(panels);
  AddSagaPanel(panels);
}

void AddIslandPanelTemplates(Templates& templates) {
  templates.Add("TimelineEntry", BuildEntry);
  templates.Add("SagaItem", BuildSagaItem);
  AddIslandEffects(templates);
}

}  // namespace scenes
