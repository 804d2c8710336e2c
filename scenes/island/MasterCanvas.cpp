/*
 * Builds the interface of the second mode on a canvas of its own and connects it to the handlers
 * that run it. AddMasterCanvas adds the sounds, then the layers from back to front, and gives
 * GSUIEventHandler the panel container, the covers, the loading ribbon and the effects. The static
 * helpers each add one layer together with its component. The signs above buildings are copies of
 * a template, so AddMasterCanvasTemplates has to register it under the name that AddSigns looks
 * up.
 */
#include "scenes/island/MasterCanvas.h"

#include "engine/audio/Sound.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/island/SystemEventHandler.h"
#include "game/island/buildings/BuildingSign.h"
#include "game/island/panels/GSSound.h"
#include "game/island/panels/GSSoundHandler.h"
#include "game/island/panels/MasterLayout.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islandcommands/GSUIEffectManager.h"
#include "game/parts/islandcommands/GSUIEventHandler.h"
#include "game/parts/islandcommands/GSUITutorialHandler.h"
#include "game/parts/islandcommands/ObjectActivator.h"
#include "game/parts/islandcommands/RewardCounter.h"
#include "game/parts/islandcommands/TutorialTextContainer.h"
#include "scenes/island/panels/MasterPanels.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/hud/Purse.h"

namespace scenes {
using namespace game;

// A cover starts clear and inactive. Both matter: it takes touches even when it can't be seen, so
// an active one with alpha 0 would still block what lies behind it. Whoever shows it must activate
// it and raise its alpha.
static Picture& AddCover(Rect& screen, const std::string& name, Color color) {
  Picture& cover = screen.AddChild<Picture>(name, Layout::Fill());
  cover.SetColor(color.WithAlpha(0));
  cover.SetTakesTouches(true);
  cover.Object().SetActive(false);
  return cover;
}

// ---- rewards ----

static Ref<GameObject> AddBetBadge(Rect& screen, GSUIEffectManager& effects) {
  // Beside the tower. Grows from its middle.
  Rect& badge = screen.AddPanel("BetMultiplier", {{0, 1}, {0, 1}, {0.5f, 0.5f}, {114, -212}, {140, 92}});
  Picture& face = badge.AddChild<Picture>("Face", Layout::Fill());
  face.SetRounding(40);
  face.SetMoulded(true);
  effects.textBetMultiplier = kit::AddText(badge, "Text", Layout::Fill(), kit::Title(54));
  // All three states colour the same face, so a change of state replaces the colour and nothing
  // has to be switched off. States are found by name; keep the names in step with the code that
  // asks for them.
  auto& looks = badge.Object().Add<ObjectActivator>();
  looks.states = {{.name = "color_green", .target = face.Object(), .color = Hue::Leaf.bottom},
                  {.name = "color_purple", .target = face.Object(), .color = Hue::Grape.bottom},
                  {.name = "reward", .target = face.Object(), .color = Hue::Mango.bottom}};
  return badge.Object();
}

// The layer's children lie in the order in which they are added: container, flying pictures,
// total, bet badge.
static GSUIEffectManager& AddEffects(Rect& screen) {
  Rect& layer = screen.AddPanel("Effects", Layout::Fill());
  auto& effects = layer.Object().Add<GSUIEffectManager>();
  effects.container = layer.AddPanel("Container", Layout::Fill()).Place();
  effects.effects = {Template::Named("SegmentUpgrade"), Template::Named("TowerCompleted")};
  using Type = PlayerInfo::ResourceType;
  // Connects the name of a reward with its icon and the resource it belongs to. Several names may
  // share a resource: TOKEN, AUTOPLAY and AUTOPLAY_REWARD all lead to tokens. SYMBOL names no
  // resource, so that field keeps its default.
  effects.collectorItems = {{"ENERGY", "icons/high-voltage", Type::ENERGY},
                            {"CASH", "icons/cash", Type::CASH},
                            {"STAR", "icons/star", Type::STAR},
                            {"SHIELD", "icons/shield", Type::SHIELD},
                            {"TOKEN", "icons/admission-tickets", Type::TOKEN},
                            {"AUTOPLAY", "icons/admission-tickets", Type::TOKEN},
                            {"AUTOPLAY_REWARD", "icons/admission-tickets", Type::TOKEN},
                            {"SYMBOL", "icons/shell"}};
  effects.flights = AddCurrencyFly(layer);          // behind the total
  effects.flights->defaultConfig.hitSound.clear();  // the channel SOUND plays the sounds
  effects.flights->defaultConfig.hapticOnHit = false;
  effects.flights->defaultConfig.visual.trail = Color::White;  // tinted by each symbol's colour
  constexpr Vec2 overBall = {0.5f, 0.79f};
  // With both anchors in one point, the size is absolute. The point is at 79 % of the height from
  // the bottom: on a layer 1920 high, at about 1517.
  const Layout place = {.from = overBall, .to = overBall, .size = {900, 200}};
  Label& amount = kit::AddText(layer, "Counter", place, kit::Gold(120), "", kit::GoldTop);
  RewardCounter& counter = amount.Object().Add<RewardCounter>();
  counter.text = amount;
  counter.secondsWithoutBet = 1.8;
  counter.widest = 780;  // fits between the round buttons of the lobby
  effects.counter = counter;
  effects.betMultiplier = AddBetBadge(layer, effects);
  return effects;
}

// ---- lessons ----

static void AddLessons(Rect& screen) {
  // The order of the children makes a lesson work: the cover is at the back, things moved into
  // "Focused" lie over it and stand out, and the bubble and the hands lie over those.
  Rect& layer = screen.AddPanel("Lessons", Layout::Fill());
  auto& lessons = layer.Object().Add<GSUITutorialHandler>();
  Picture& cover = AddCover(layer, "Cover", Color::Hex("2E1C7A"));
  // Makes the cover itself something to tap, so a touch beside the focused thing can be noticed
  // and not just swallowed.
  cover.Object().Add<Button>();
  lessons.backCover = cover;
  lessons.isGentle = true;
  // Adds to the default height instead of replacing it, so the room for the banner comes on top.
  lessons.bar += RoomForBanner();
  lessons.focusedObjectContainer = layer.AddPanel("Focused", Layout::Fill());
  Rect& bubble = kit::AddPanel(layer, "Bubble", Layout::Center({860, 214}), "");
  auto& speech = bubble.Object().Add<TutorialTextContainer>();
  // The anchors span the bubble, so the size is a difference: 860 by 214 less 90 and 40 leaves 770
  // by 174 for the text, raised by 7.
  speech.text =
      kit::AddText(bubble, "Text", {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 7}, {-90, -40}}, kit::Lines(58), "", kit::Ink);
  lessons.textContainers = {speech};
  // Index 0 is the tapping hand and index 1 the dragging one; code that chooses by index relies on
  // this order.
  lessons.cursors = {kit::AddHand(layer, {}), kit::AddDragHand(layer, Layout::Center({520, 180}))};
}

// ---- above the buildings ----

static void BuildSign(GameObject& object) {
  auto& sign = object.Add<BuildingSign>();
  Rect& area = object.Add<Rect>();
  area.SetLayout(Layout::Center({150, 150}));
  // The button is larger than its picture, 150 against 112, so touches count up to 19 units beside
  // the hammer.
  Button& hammer = area.AddChild<Button>("Build here", Layout::Center({150, 150}, {14, 4}));
  kit::AddPicture(hammer.Area(), "Hammer", Layout::Center({112, 112}), "icons/hammer!");
  kit::Breathe(hammer);
  sign.hammer = hammer;
}

void AddMasterCanvasTemplates(Templates& templates) { templates.Add("Building sign", BuildSign); }

static void AddSigns(Rect& screen) {
  Rect& signs = screen.AddPanel("Signs", Layout::Fill());
  // The handler sits on the screen's object, while the signs go into a container of their own;
  // that keeps them behind all layers added later.
  auto& handler = screen.Object().Add<GSUIWorldHandler>();
  handler.container = signs.Object();
  handler.prefabWorldPanel = Template::Named("Building sign");
}

// ---- everything ----

static void AddSounds(Scene& scene) {
  GameObject& object = scene.AddObject("Sounds");
  auto& sound = object.Add<GSSound>();
  // A child object, so this source has a Sound of its own that can be tuned without changing
  // others.
  Sound& passing = object.AddChild("Passing").Add<Sound>();
  passing.TuneToScale();  // one note higher with each disk
  sound.audioSources = {passing};
  sound.musicVolume = 0.7f;
  object.Add<GSSoundHandler>().sound = sound;
}

void AddMasterCanvas(Scene& scene) {
  AddSounds(scene);
  GameObject& object = scene.AddObject("MasterCanvas");
  Rect& screen = object.Add<Canvas>().Area();
  AddSigns(screen);
  Rect& panels = screen.AddPanel("Panels", Layout::Fill());
  auto& handler = object.Add<GSUIEventHandler>();
  object.Add<SystemEventHandler>();
  handler.panelContainer = panels.Place();
  AddMasterPanels(panels);
  // A child of the panels' container, added after the panels. Being their sibling, it can be
  // ordered between them, which a cover on the screen could not.
  handler.backCover = AddCover(panels, "BackCover", Color::Hex("2E1C7A")).Object();
  handler.effectManager = AddEffects(screen);
  // Added after the effects so that it hides them too, and before the ribbon, which has to be
  // readable on it.
  handler.frontCover = AddCover(screen, "FrontCover", Color::Hex("E6E0FC")).Object();  // the colour of the clouds
  Rect& loading = kit::AddRibbon(screen, "Loading", Layout::Center({0, 120}), Say("LOADING"), Hue::Grape, 900);
  handler.coverLoading = loading.Object();
  // Last, so that a lesson can cover and explain everything else.
  AddLessons(screen);
}

}  // namespace scenes
