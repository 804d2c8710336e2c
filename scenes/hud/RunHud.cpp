/*
 * Builds what lies over a run: score, progress bar, hearts, coins, settings, banner, extra life
 * and the parts taken from other HUD files. AddRunHud puts the Canvas and the controllers on one
 * object, then hands the safe area to helpers that each add a subtree and store references to its
 * labels and pictures in game components; those components fill in the values during play. The
 * helpers run in a fixed order, because later ones write into components or use parts that earlier
 * ones made. AddHudTemplates registers the texts that pop up, under the names that AddRunHud gives
 * to its pool.
 */
#include "scenes/hud/RunHud.h"

#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/flow/MainMenuView.h"
#include "game/kits/PoolManager.h"
#include "game/meta/saga/LifeSystemView.h"
#include "game/ui/AudioRvButton.h"
#include "game/ui/CoinView.h"
#include "game/ui/FeedbackUI.h"
#include "game/ui/FeedbackUIManager.h"
#include "game/ui/GamePopupRequests.h"
#include "game/ui/GameplayHudController.h"
#include "game/ui/GameplayProgressBar.h"
#include "game/ui/GameplayScoreWidget.h"
#include "game/ui/LifeReviveCountdown.h"
#include "game/ui/LocalizationManager.h"
#include "game/ui/LocalizedText.h"
#include "game/ui/NotificationBanner.h"
#include "game/ui/PopupLauncher.h"
#include "game/ui/PreStartScreen.h"
#include "game/ui/UI.h"
#include "scenes/bonusend/LevelEndHud.h"
#include "scenes/hud/ComboPraise.h"
#include "scenes/hud/MissionWidget.h"
#include "scenes/hud/Purse.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;

namespace {
// Takes all measures from kit::Title and replaces just the two colours, so a change to the title
// style reaches these texts too.
TextStyle Outlined(float size, const char* outline, const char* drop) {
  TextStyle style = kit::Title(size);
  style.outlineColor = Color::Hex(outline);
  style.dropColor = Color::Hex(drop);
  return style;
}

// ---- progress ----

Picture& AddDisc(Rect& parent, const char* name, const Layout& layout, Color color) {
  // Half the width as rounding gives a circle only for a square layout: 100 wide is rounded by 50,
  // 86 wide by 43.
  Picture& disc = parent.AddChild<Picture>(name, layout);
  disc.SetRounding(layout.size.x / 2);
  disc.SetColor(color);
  return disc;
}

// Puts a numbered disc at one end of the bar: side 0 is the left end, 1 the right. The disc is
// centred on that end, so half of its 100 units stick out beyond the bar. The coloured ground of
// 86 leaves a white ring 7 wide. The number starts empty; the progress component gets the returned
// label.
Label& AddLevel(Rect& bar, const char* name, float side, const Hue& hue, Ref<Picture>* ground) {
  const Vec2 end{side, 0.5f};
  Picture& edge = AddDisc(bar, name, {end, end, {0.5f, 0.5f}, {}, {100, 100}}, Color::White);
  Picture& disc = AddDisc(edge.Area(), "Ground", Layout::Center({86, 86}), hue.bottom);
  // Callers that need to reach the ground later pass a reference to receive it; nullptr means that
  // nobody does.
  if (ground) *ground = disc;
  TextStyle style = kit::Title(44, hue);
  // This compares addresses, not colours: pass Hue::Milk itself, since a copy of it would get the
  // white, outlined number. On the pale ground the number goes without outline and drop, and takes
  // the hue's outline colour instead of white.
  if (&hue == &Hue::Milk) style.outline = style.drop = 0;
  return kit::AddText(edge.Area(), "Number", Layout::Center({78, 60}), style, "",
                      &hue == &Hue::Milk ? hue.outline : Color::White);
}

// The discs are added after the track and so cover its ends: the bar is 760 wide and the track
// 720, so the track starts at 20, while the left disc reaches to 50 and hides 30 of it.
GameplayProgressBar& AddProgress(Rect& screen) {
  Rect& bar = screen.AddPanel("Progress", Layout::Top({760, 100}, 66));
  Picture& track = bar.AddChild<Picture>("Track", Layout::Center({720, 42}));
  track.SetColor(kit::Ink.WithAlpha(0.5f));
  // The margin of 6 on each side leaves a fill 30 high in the track of 42.
  Picture& fill = track.Area().AddChild<Picture>("Fill", Layout::Fill(6));
  fill.SetColor(Color::Hex("FFB21E"));
  fill.SetFill(0);
  GameplayProgressBar& progress = bar.Object().Add<GameplayProgressBar>();
  progress._progressionImage = fill;
  progress._fromLevelLabel = AddLevel(bar, "Level", 0, Hue::Mango, &progress._fromLevelBackground);
  progress._toLevelLabel = AddLevel(bar, "Next level", 1, Hue::Milk, nullptr);
  return progress;
}

// ---- texts ----

Rect& AddScore(Rect& screen) {
  // Returns the panel and not the widget, because AddRunHud needs both: it gets the widget from
  // the panel's object and passes the panel on to the level end.
  Rect& score = screen.AddPanel("Score", Layout::Top({800, 150}, 176));
  GameplayScoreWidget& widget = score.Object().Add<GameplayScoreWidget>();
  TextStyle digits = Outlined(140, "2A1B5E", "2A1B5E59");
  digits.bottomColor = Color::Hex("EAF0FF");
  widget._currentScoreLabel = kit::AddText(score, "Digits", Layout::Fill(), digits);
  widget._endlessLevelScoreLabel =
      kit::AddText(score, "Endless level", Layout::At({0, 0.5f}, {150, 70}, {20, -6}), kit::Gold(54), "", kit::GoldTop);
  widget._topScoreLabel = kit::AddText(score, "High score", Layout::Fill(), Outlined(58, "2A1B5E", "2A1B5E59"));
  return score;
}

// Paints a band along the upper and the lower edge, densest at the edge and clear towards the
// middle. The depth comes from the width, so it stays the same on taller screens: a width of 1000
// gives bands of 220. Here y grows upwards.
void PaintDanger(Brush& brush, Vec2 size) {
  const Color red = Color::Hex("F8436F").WithAlpha(0.75f);
  const float reach = size.x * 0.22f;
  brush.Box({0, size.y - reach}, size, {.top = red, .bottom = red.WithAlpha(0)});
  brush.Box({0, 0}, {size.x, reach}, {.top = red.WithAlpha(0), .bottom = red});
}

// Needs both areas: the red edges belong to the whole canvas, outside the safe area too, while the
// hearts must stay inside it.
void AddLives(Rect& canvas, Rect& screen) {
  Group& vignette = canvas.AddChild<Group>("Danger", Layout::Fill());
  // The group covers the whole canvas, so without this it would take the touches meant for the
  // game and the buttons.
  vignette.SetBlocksTouches(false);
  vignette.Area().AddChild<Drawing>("Edges", Layout::Fill()).SetPainter(PaintDanger);

  Rect& area = screen.AddPanel("Lives", Layout::TopRight({264, 84}, {36, 300}));
  LifeSystemView& view = area.Object().Add<LifeSystemView>();
  view.hitVignette = vignette;
  Rect& row = area.AddPanel("Hearts", Layout::Fill());
  view.groupUI = row.Object();
  for (int i = 0; i < 3; ++i) {
    // The offset counts from the right edge inwards, so hearts[0] is the rightmost. The places
    // start at 0, 90 and 180; the last one ends at 180 + 84 = 264, which is the width of the
    // panel. Change the count, the step and that width together.
    const Layout place = Layout::At({1, 0.5f}, {84, 84}, {static_cast<float>(i) * 90, 0});
    view.hearts.push_back(kit::AddPicture(row, "Heart", place, "icons/red-heart!").Place());
  }
  // A child of the screen and not of the row, so it appears in the middle of the screen and
  // doesn't depend on whether the row shows.
  view.heartBreakFX =
      kit::AddPicture(screen, "Broken heart", Layout::Center({260, 260}), "icons/broken-heart!").Place();
}

void AddCoins(UI& ui, Rect& screen) {
  Group& group = screen.AddChild<Group>("Coins", Layout::TopRight({290, 72}, {40, 208}));
  CoinView& view = group.Object().Add<CoinView>();
  view.m_CurrencyText = kit::AddPurse(group.Area(), "Purse", Layout::Center({290, 72}), "icons/coin");
  // The search goes by type, not by name, so the result depends on the pictures that AddPurse
  // makes below this group.
  ui.currencyBlock = group.Object().FindBelow<Picture>()->Area();
}

// Over a level that waits for the first touch. Gives the label of the best score, whose place others take in the run.
Label& AddMainMenu(Rect& screen) {
  // StartMenu.cpp defines functions with the same names and parameters in scenes. These two are
  // local to this file through the unnamed namespace; including StartMenu.h here would make the
  // calls ambiguous.
  Group& group = screen.AddChild<Group>("Main menu", Layout::Fill());
  MainMenuView& menu = group.Object().Add<MainMenuView>();
  menu.m_LevelText = kit::AddText(group.Area(), "Level", Layout::Top({900, 84}, 372), kit::Title(70));
  Rect& hint = group.Area().AddPanel("Hint", Layout::Bottom({900, 240}, 230));
  Picture& hand = kit::AddPicture(hint, "Hand", Layout::Top({130, 130}, 0), "glyphs/hand-swipe-right");
  hand.SetTints(true);
  hand.SetColor(Hue::Grape.outline);
  // The start of the swipe. The tween goes from here to 90 in 0.9 seconds and then back, so a full
  // cycle takes 1.8 seconds.
  hand.Area().SetPosition({-90, 0});
  const Tween swipe = hand.Area().MoveTo({90, 0}, 0.9f).Ease(Ease::InOutSine);
  swipe.BackAndForth(Tween::Forever).Play(&hand);
  kit::AddText(hint, "Text", Layout::Bottom({900, 80}, 0), kit::Title(58)).Object().Add<LocalizedText>().textID =
      "DRAG";
  return kit::AddText(group.Area(), "Best", Layout::Top({600, 44}, 324), Outlined(34, "2A1B5E", "2A1B5E59"));
}

PreStartScreen& AddPreStartScreen(Rect& screen) {
  Group& group = screen.AddChild<Group>("Mode", Layout::Bottom({640, 144}, 480));
  PreStartScreen& mode = group.Object().Add<PreStartScreen>();
  mode.m_canvasGroup = group;
  Rect& row = kit::AddRow(group.Area(), "Row", Layout::Fill());
  // Both tiles share this place, so the row keeps its shape whichever of the two modes is shown.
  const Layout left = Layout::At({0, 0.5f}, {100, 100}, {24, 0});
  mode.m_normalImage = kit::AddTile(row, "Level", left, Hue::Mango, "glyphs/flag").Object();
  mode.m_endlessImage = kit::AddTile(row, "Endless", left, Hue::Grape, "glyphs/fire").Object();
  kit::AddText(row, "Text", Layout::Center({290, 80}, {-40, 0}), kit::Left(kit::Plain(50)), "", kit::Ink)
      .Object()
      .Add<LocalizedText>()
      .textID = "ENDLESS";
  mode.m_slider = row.AddChild<Toggle>("Endless mode", Layout::At({1, 0.5f}, {152, 84}, {24, 0}));
  return mode;
}

// ---- settings ----

void AddSettings(UI& ui, Rect& screen) {
  // Rows are 112 apart and buttons 96 high, which leaves gaps of 16: the offsets from the top are
  // 196, 308, 420 and 532.
  const auto add = [&screen](const char* name, int row, const char* glyph) -> Button& {
    const Layout place = Layout::TopLeft({96, 96}, {40, 196 + 112 * static_cast<float>(row)});
    return kit::AddRoundButton(screen, name, place, Hue::Milk, glyph);
  };
  add("Settings", 0, "glyphs/gear-six").Clicked.Add(&ui, &UI::SettingsClicked);
  ui.soundButton = add("Sound", 1, "glyphs/speaker-high");
  ui.moreButton = add("More settings", 2, "glyphs/vibrate");
  // This button needs no method of UI: the launcher on its object holds the id of the popup.
  ui.moreButton->Object().Add<PopupLauncher>().popupId = GamePopupRequests::Settings;
  ui.gdprButton = add("Privacy", 3, "glyphs/shield");
}

// Slides in from below the screen.
void AddBanner(Rect& screen) {
  constexpr Vec2 size = {860, 130};
  // The lower edge waits 130 + 400 = 530 below the safe area, so the upper edge is 400 below it.
  // The extra distance keeps the banner out of sight where the canvas goes on below the safe area.
  Rect& banner = screen.AddPanel("Notification", Layout::Bottom(size, -size.y - 400));
  banner.AddChild<Drawing>("Ground", Layout::Fill()).SetPainter([](Brush& brush, Vec2 area) {
    Moulded(brush).Button({}, area, Hue::Milk);
  });
  NotificationBanner& notification = banner.Object().Add<NotificationBanner>();
  notification.m_NotificationImage =
      kit::AddPicture(banner, "Picture", Layout::At({0, 0.5f}, {96, 96}, {34, 0}), "icons/bell");
  notification.m_NotificationText =
      kit::AddText(banner, "Text", Layout::At({1, 0.5f}, {660, 90}, {40, 0}), kit::Plain(44), "", kit::Ink);
  // The text is looked up once, while the HUD is built. The offset is 130 + 640 = 770; counted
  // from the hidden place at -530, that brings the lower edge to 240 above the bottom of the safe
  // area.
  notification.m_NotificationData = {
      .m_NotificationBaseText = LocalizationManager::GetString("NEW_SKIN"),
      .m_ApparitionData = {.m_Offset = size.y + 640, .m_Duration = 0.35f, .m_DissapearDelay = 2.5f}};
}

// ---- the extra life ----

void AddExtraLife(Rect& screen) {
  Rect& area = screen.AddPanel("Extra life", Layout::Fill());
  AudioRvButton& offer = area.Object().Add<AudioRvButton>();
  Button& button = kit::AddButton(area, "Extra life", Layout::Bottom({430, 150}, 670), Hue::Grape,
                                  "+1 <sprite name=\"icons/red-heart!\">", "glyphs/monitor-play");
  offer.button = button;
  offer.buttonObject = button.Object();
  // Hangs below the button as its child, so it moves and hides with it: the lower edge is 30 under
  // the button, the upper one 12.
  Picture& track = button.Area().AddChild<Picture>("Time", Layout::Bottom({370, 18}, -30));
  track.SetColor(kit::Ink.WithAlpha(0.5f));
  track.SetRounding(9);
  Picture& left = track.Area().AddChild<Picture>("Left", Layout::Fill(3));
  left.SetColor(kit::GoldTop);
  // Half the height again, as for the track: 18 less a margin of 3 on both sides is 12.
  left.SetRounding(6);
  offer.timerImage = left;
  offer.reviveInfo = kit::AddPicture(area, "Life", Layout::TopRight({92, 92}, {40, 300}), "icons/red-heart!").Object();

  // A sibling of the offer and not a part of it, so the countdown can show while the offer is
  // hidden.
  Rect& countdown = screen.AddPanel("Revive countdown", Layout::Center({420, 420}, {0, 160}));
  kit::AddPicture(countdown, "Heart", Layout::Fill(), "icons/red-heart!");
  countdown.Object().Add<LifeReviveCountdown>().countdownText =
      kit::AddText(countdown, "Seconds", Layout::Center({300, 220}, {0, 10}), kit::Title(170, Hue::Coral));
}
}  // namespace

// The order of the calls matters twice. Children added later lie over earlier ones, and several
// steps use results of earlier ones: the score panel and the progress bar must exist before the
// level end is added, and UI before the coins and the settings.
void AddRunHud(GameObject& object, Ref<colorSchemen> colours) {
  Canvas& canvas = object.Add<Canvas>();
  Rect& screen = canvas.SafeArea();
  Rect& score = AddScore(screen);
  GameplayHudController& hud = object.Add<GameplayHudController>();
  hud.scoreWidget = score.Get<GameplayScoreWidget>();
  hud.progressBar = AddProgress(screen);
  hud.comboFeedbackData = &ComboPraise();
  // Only a point to which the texts that pop up can be attached; they bring their own sizes, so 10
  // by 10 is enough.
  hud.feedbackRoot = screen.AddPanel("Feedback", Layout::Top({10, 10}, 430));
  hud.restartPercentage = kit::AddText(screen, "Percentage", Layout::Top({900, 90}, 380), kit::Title(58));
  hud.newRecord = kit::AddText(screen, "New record", Layout::Top({900, 150}, 460), kit::Gold(60), "", kit::GoldTop);
  AddLives(canvas.Area(), screen);
  AddMissionWidget(screen, Layout::Bottom({900, 150}, 40)).coinFly = AddCurrencyFly(screen);

  // Created before the helpers below, which store the coin picture and the buttons in it and
  // connect a click to it.
  UI& ui = object.Add<UI>();
  ui.safeArea = screen;
  ui.m_BestText = AddMainMenu(screen);
  ui.preStartScreen = AddPreStartScreen(screen);
  AddCoins(ui, screen);
  AddSettings(ui, screen);
  AddExtraLife(screen);
  AddBanner(screen);
  AddLevelEndHud(screen, score, hud.progressBar, colours);
  // These names must match the ones registered in AddHudTemplates, letter by letter.
  object.Add<PoolGenerator>().m_PoolingObjects = {{"Plus", 4, Template::Named("Plus")},
                                                  {"PlusAwesome", 1, Template::Named("PlusAwesome")},
                                                  {"levelUpFeedback", 1, Template::Named("levelUpFeedback")}};
  object.Add<FeedbackUIManager>().levelUpPosition = {0, -660};
}

// ---- what pops up ----

static FeedbackUI& AddFeedback(GameObject& object, Vec2 size, Vec2 offset, const TextStyle& style, Color color) {
  // Nests three levels: the root, a place that holds the offset, and the panel that the component
  // gets. As the offset isn't on the panel, the panel's own position starts at zero, and moving or
  // scaling it leaves the offset alone.
  FeedbackUI& feedback = object.Add<FeedbackUI>();
  Rect& area = object.Add<Group>().Area();
  area.SetLayout(Layout::Center({10, 10}));
  Group& panel =
      area.AddPanel("Place", Layout::Center({10, 10}, offset)).AddChild<Group>("Panel", Layout::Center(size));
  feedback.m_newPanel = panel;
  feedback.m_newText = kit::AddText(panel.Area(), "Text", Layout::Fill(), style, "", color);
  return feedback;
}

// Each function here fills an object when its template is built, so it must set up everything
// itself and can't rely on the HUD's local variables.
void AddHudTemplates(Templates& templates) {
  templates.Add("Plus", [](GameObject& object) {
    FeedbackUI& plus = AddFeedback(object, {360, 160}, {345, 0}, kit::Gold(120), kit::GoldTop);
    // Tilts the text alone; the panel stays straight.
    plus.m_newText->Place().SetLocalRotation(Rotation::Euler(0, 0, 8));
  });
  templates.Add("levelUpFeedback", [](GameObject& object) {
    TextStyle text = kit::Gold(96);
    text.arch = 1500;
    AddFeedback(object, {900, 140}, {}, text, kit::GoldTop);
    // AddFeedback has just centred the root, so this must come after it: the level-up text hangs
    // from the top of its parent instead.
    object.Get<Rect>()->SetLayout(Layout::Top({10, 10}, 0));
  });
  templates.Add("PlusAwesome", [](GameObject& object) {
    // The style is complete before the call, because AddFeedback passes it straight on to the
    // label.
    TextStyle praise = Outlined(88, "E0287D", "7A0F4C");
    praise.arch = 1500;
    praise.drop = 9;
    praise.bottomColor = Color::Hex("FFE9F4");
    AddFeedback(object, {900, 140}, {}, praise, Color::White);
  });
}

}  // namespace scenes
