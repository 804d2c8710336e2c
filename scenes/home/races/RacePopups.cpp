/*
 * Builds the popups of a race: the offer before it, the podium, and the consolation for those who
 * miss it. Each builder gets a screen from AddScreen, adds a window and texts, and stores the
 * references in a RaceModePopupStart or RaceModePopupEnd. Both results share AddPrizeAndButtons.
 * ComeInTurn lets the players of a popup appear one by one, if the builder gives it a list. The
 * bind functions connect the popups to whichever RaceHost runs the race.
 */
#include "base/Text.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/home/races/Race.h"
#include "game/home/races/RaceHost.h"
#include "game/home/races/RaceModePopupEnd.h"
#include "game/home/races/RaceModePopupStart.h"
#include "game/levels/Prizes.h"
#include "game/parts/namesandphotos/PlayerProfileView.h"
#include "game/parts/popups/BoundPopupView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/parts/widgets/Confetti.h"
#include "scenes/PopupTemplates.h"
#include "scenes/home/races/RaceFaces.h"
#include "scenes/home/races/RaceTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/hud/Purse.h"

namespace scenes {
using namespace game;

namespace {
// Shows the players of a popup one after another.
class ComeInTurn : public Component {
 public:
  // In the order of appearance. Left empty, as in the consolation, nothing is animated.
  std::vector<Ref<Rect>> players;
  float distance = 0.05f;  // seconds between two players

 private:
  void OnEnabled() override {
    float delay = 0.15f;
    // The delay grows before it is used, so the first player comes after 0.15 + `distance`: with
    // 0.05 at 0.2, 0.25, 0.3 and 0.35 seconds.
    for (const Ref<Rect>& player : players) kit::PopIn(*player, delay += distance);
  }
};

// The component goes on the popup's own object and not on the returned content, so the builders
// must fetch it from `object`.
Rect& AddScreen(GameObject& object) {
  Rect& content = kit::AddShrinking(kit::AddPopup(object), 0.5f);
  object.Add<ComeInTurn>();
  return content;
}

Rect& AddWindow(Rect& panel, float height) { return kit::AddStage(panel, Layout::Top({852, height}, 96)); }

// ---- the offer ----

void AddPrize(Rect& panel) {
  Rect& window = AddWindow(panel, 470);
  for (const float side : {-1.0f, 1.0f}) {
    const Layout place = Layout::Center({236, 236}, {side * 285, 0});
    // The sign mirrors the tilt: the left flag turns by 7 degrees, the right one by -7.
    kit::AddPicture(window, "Flag", place, "icons/chequered-flag!")
        .Place()
        .SetLocalRotation(Rotation::Euler(0, 0, side * -7));
  }
  kit::AddSpark(window, {-344, 132}, 64);
  kit::AddSpark(window, {350, 132}, 74);
  kit::AddSpark(window, {-180, 172}, 44);
  kit::AddSpark(window, {202, 182}, 50);
  kit::AddPicture(window, "Prize", Layout::Center({392, 414}, {0, 12}), "sprites/large/chest-epic-open");
  // The prize of the first rank, so `coinPerRank` must not be empty. It is worked out once, while
  // the popup is built.
  const int prize = Prizes::Grown(RaceRules::Get().coinPerRank.front());
  const std::string coins = Format("{}<sprite name=\"icons/coin!\">", prize);
  kit::AddText(window, "Coins", Layout::Center({360, 120}, {0, -104}), kit::Gold(96), coins, kit::GoldTop);
  const Vec2 bottom{0.5f, 0};
  Rect& ribbon =
      kit::AddRibbon(window, "Ribbon", {bottom, bottom, {0.5f, 0.5f}, {0, 6}, {}}, Say("EPIC_PRIZE"), Hue::Coral, 860);
  // Shrinks the ribbon as a whole, words included: of 860 units about 619 remain.
  ribbon.Place().SetScale(0.72f);
}

void AddRacers(RaceModePopupStart& offer, Rect& panel, ComeInTurn& appearing) {
  Rect& row = panel.AddPanel("Racers", Layout::Top({852, 270}, 846));
  kit::AddGround(row, [](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = Color::Hex("F4EEFF"), .bottom = Color::Hex("E6DCFB"), .rounding = 52});
  });
  // AddRival and AddRacingPlayer leave `name` unset, so the label is made here, `below` units
  // under the face's middle. Its height of 1.3 times the text size leaves room around the letters.
  const auto addName = [](PlayerProfileView& racer, float width, float size, float below, Color color) {
    racer.name = kit::AddText(*racer.Get<Rect>(), "Name", Layout::Center({width, size * 1.3f}, {0, -below}),
                              kit::Plain(size), "", color);
  };
  // Two rivals at each side of the player. The inner ones end 196 - 68 = 128 from the middle and
  // the player's panel at 108, which leaves 20 between. There must be at least as many places as
  // Race::RacerCount.
  constexpr float places[] = {-344, -196, 196, 344};
  for (int i = 0; i < Race::RacerCount; ++i) {
    PlayerProfileView& rival = AddRival(row, "Rival", Layout::Center({136, 136}, {places[i], 33}), i);
    addName(rival, 124, 37, 118, kit::Ink);
    offer.racers.push_back(rival);
    appearing.players.push_back(*rival.Get<Rect>());
  }
  // Higher than the row, 330 to 270, so the player's panel stands out by 30 above and below. It is
  // not in the list of ComeInTurn, so the player is there from the start while the rivals pop in.
  Rect& middle = row.AddPanel("Middle", Layout::Center({216, 330}));
  kit::AddGround(middle, [](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = Color::Hex("FFE9A8"), .bottom = Color::Hex("FFC94F"), .rounding = 60, .edge = 8});
  });
  offer.player = AddRacingPlayer(middle, "You", Layout::Center({178, 178}, {0, 36}));
  addName(*offer.player, 190, 52, 138, Color::Hex("9A4300"));
}

void BuildOffer(GameObject& object) {
  Rect& screen = AddScreen(object);
  Rect& panel = kit::AddPanel(screen, "Race", Layout::Center({940, 1444}), Say("RACE"));
  RaceModePopupStart& offer = screen.Object().Add<RaceModePopupStart>();
  AddPrize(panel);
  kit::AddText(panel, "Word", Layout::Top({840, 56}, 636), kit::Note(42), Say("RACE_FIRST_TO"), kit::Soft);
  offer.ui_raceLevelText =
      kit::AddText(panel, "Goal", Layout::Top({840, 130}, 680), kit::Number(116), "", kit::NumberTop);
  AddRacers(offer, panel, *object.Get<ComeInTurn>());
  // Takes the minutes from the same constant as the race, so the text cannot differ from it.
  const std::string limit = Say("RACE_LIMIT", std::to_string(Race::LongestMinutes));
  kit::AddText(panel, "Limit", Layout::Top({840, 56}, 1152), kit::Note(42),
               "<sprite name=\"icons/stopwatch!\"> " + limit, kit::Soft);

  // Shared by both start buttons, of which only one may be active. The free one is the default.
  const Layout place = Layout::Top({560, 172}, 1222);
  offer.playFree = kit::AddButton(panel, "Start race", place, Hue::Mango, Say("START"));
  offer.playWithVideo =
      kit::AddButton(panel, "Start race with video", place, Hue::Grape, Say("START"), "icons/clapper-board!");
  offer.playWithVideo->Object().SetActive(false);
  for (const Ref<Button>& button : {offer.playFree, offer.playWithVideo}) {
    // AddButton gives no access to its label, so the label is searched for below the button to get
    // larger letters.
    button->Object().FindBelow<Label>()->SetStyle(kit::Title(92, Hue::Mango));
  }
  kit::Breathe(*offer.playFree);
  offer.close = kit::AddCloseButton(panel);
}

// ---- the results ----

struct Stand {
  Vec2 size;
  float x;
  const char *top, *bottom, *medal;
};
// Ordered by rank, not from left to right: AddPodium fills `placeParent` in this order, so index 0
// is the winner's place. The blocks are 264 wide and 272 apart, which leaves gaps of 8.
constexpr Stand stands[] = {{{264, 306}, 0, "FFD84A", "FF9A1A", "icons/1st-place-medal"},
                            {{264, 236}, -272, "EDEBFF", "B4ABE8", "icons/2nd-place-medal"},
                            {{264, 196}, 272, "FFC08F", "E58248", "icons/3rd-place-medal"}};

// A block, seen slightly from above.
void PaintStand(Brush& brush, Vec2 size, Color top, Color bottom) {
  // The uppermost 50 units are painted over in a lighter colour as the top face. Its rounding of
  // half that height gives it round ends.
  constexpr float depth = 50;
  brush.Box({}, size, {.top = top, .bottom = bottom, .rounding = 34, .shade = 0.1f});
  const Color light = Mix(top, Color::White, 0.45f);
  brush.Box({0, size.y - depth}, size, {.top = light, .bottom = light, .rounding = depth / 2, .light = 0.6f});
}

void AddPodium(RaceModePopupEnd& end, Rect& panel) {
  Rect& window = AddWindow(panel, 640);
  kit::AddSunRays(window, Layout::Center({640, 640}), Color::White.WithAlpha(0.25f));
  kit::AddSpark(window, {-344, 240}, 64);
  kit::AddSpark(window, {350, 210}, 74);
  constexpr float floor = 26;
  const Vec2 ground{0.5f, 0};
  // The floor is 52 high and starts at floor - 26 = 0, so its middle is at 26, just where the
  // blocks stand.
  window.AddChild<Drawing>("Floor", Layout::Bottom({826, 52}, floor - 26)).SetPainter([](Brush& brush, Vec2 size) {
    const Color color = Color::Hex("4A22B8").WithAlpha(0.45f);
    brush.Box({}, size, {.top = color, .bottom = color, .rounding = size.y / 2, .softness = 8});
  });
  for (const Stand& stand : stands) {
    Rect& block = window.AddPanel("Stand", {ground, ground, ground, {stand.x, floor}, stand.size});
    // Keeping a reference to the stand is possible because `stands` is a constant that outlives
    // each popup.
    kit::AddGround(block, [&stand](Brush& brush, Vec2 size) {
      PaintStand(brush, size, Color::Hex(stand.top), Color::Hex(stand.bottom));
    });
    kit::AddPicture(block, "Medal", Layout::Top({136, 136}, 54), stand.medal);
    const Vec2 top{0.5f, 1};
    // Sits on the block: its lower edge is 13 above the block's upper edge, and it follows if the
    // block's height changes.
    end.placeParent.push_back(block.AddPanel("Place", {top, top, ground, {0, 13}, {250, 250}}));
  }
  const auto addName = [](PlayerProfileView& racer, const Color& color) {
    TextStyle style = kit::Outlined(44, "3B1FA0", "3B1FA0");
    racer.name = kit::AddText(*racer.Get<Rect>(), "Name", Layout::Center({250, 60}, {0, 120}), style, "", color);
  };
  for (int i = 0; i < Race::RacerCount; ++i) {
    // The racers start at the middle of the window's lower edge, without a place of their own,
    // since the ranks are not known here. Where they can stand is given by `placeParent`.
    PlayerProfileView& rival = AddRival(window, "Rival", {ground, ground, ground, {}, {164, 164}}, i);
    addName(rival, Color::White);
    end.racersView.push_back(rival);
  }
  end.playerView = AddRacingPlayer(window, "You", {ground, ground, ground, {}, {176, 176}});
  addName(*end.playerView, Color::Hex("FFD33D"));
}

// Needs a BoundPopupView above `panel`, as it makes the claim button the one for going back. The
// buttons are connected to the popup's own methods here, which is why BindRaceResults binds no
// clicks.
void AddPrizeAndButtons(RaceModePopupEnd& end, Rect& screen, Rect& panel) {
  end.coinText = kit::AddCoinPrize(panel, Layout::Bottom({720, 180}, 388));
  end.multiplyButton =
      kit::AddButton(panel, "Double", Layout::Bottom({560, 140}, 214), Hue::Grape, "x2", "icons/clapper-board!");
  end.multiplyButton->Clicked.Add(&end, &RaceModePopupEnd::DoubleRewardClicked);
  end.continueButton = kit::AddButton(panel, "Claim", Layout::Bottom({470, 132}, 56), Hue::Mango, Say("CLAIM"));
  end.continueButton->Clicked.Add(&end, &RaceModePopupEnd::ContinueClicked);
  panel.FindAbove<BoundPopupView>()->backButton = end.continueButton;
  end.moneyFX = panel.AddChild<Confetti>("Confetti", Layout::Center({10, 10}));
  // Covers heights from 160 to 264, across both buttons, so it must not be shown together with
  // them.
  end.purse = kit::AddPurse(panel, "Purse", Layout::Bottom({420, 104}, 160), "icons/coin");  // replaces the buttons
  end.coinFly = AddCurrencyFly(screen);
  end.alwaysFlies = true;
}

void BuildPodium(GameObject& object) {
  Rect& screen = AddScreen(object);
  Rect& panel = kit::AddPanel(screen, "Podium", Layout::Center({940, 1460}), Say("RACE_PODIUM"), Hue::Mango);
  RaceModePopupEnd& end = screen.Object().Add<RaceModePopupEnd>();
  // Taken before anything else is added to the panel, while its title is the label that the search
  // finds.
  end.title = panel.Object().FindBelow<Label>();
  AddPodium(end, panel);
  ComeInTurn& appearing = *object.Get<ComeInTurn>();
  // Reversed, so that the third place comes first and the winner last. AddPodium must have filled
  // the list before.
  appearing.players = {end.placeParent.rbegin(), end.placeParent.rend()};
  // With this distance the places appear at 0.45, 0.75 and 1.05 seconds, so the winner's comes
  // just before `secondsToSeeWinner`.
  appearing.distance = 0.3f;
  end.placeText = kit::AddText(panel, "Rank", Layout::Top({840, 120}, 756), kit::Number(104), "", kit::NumberTop);
  AddPrizeAndButtons(end, screen, panel);
  // One confetti serves for both the win and the money. It exists only after AddPrizeAndButtons.
  end.winFX = end.moneyFX;
  end.secondsToSeeWinner = 1.1f;
}

// Uses the same panel component as the podium but sets no title, places, racers or `winFX`, so
// RaceModePopupEnd has to work without them.
void BuildConsolation(GameObject& object) {
  Rect& screen = AddScreen(object);
  Rect& panel = kit::AddPanel(screen, "Beside", Layout::Center({940, 1220}), Say("RACE_OVER"), Hue::Coral);
  RaceModePopupEnd& end = screen.Object().Add<RaceModePopupEnd>();
  Rect& window = kit::AddShowcase(panel, Layout::Top({852, 400}, 96));
  kit::AddPicture(window, "Prize", Layout::Center({350, 369}), "sprites/large/chest-open");
  end.consolation = kit::AddText(panel, "Text", Layout::Top({800, 124}, 516), kit::Lines(48, 24), "", kit::Soft);
  AddPrizeAndButtons(end, screen, panel);
}
}  // namespace

void AddRacePopups(Templates& templates) {
  templates.Add(GamePopupRequests::RaceStart, BuildOffer);
  templates.Add(GamePopupRequests::RacePodium, BuildPodium);
  templates.Add(GamePopupRequests::RaceNoPodium, BuildConsolation);
}

// Binds by id and member, so it can be called before the popup exists. Both start buttons lead to
// PlayClicked.
void BindRaceOffer(ScenePopupBindings& popups, RaceHost& race) {
  popups.Bind(RaceHost::startPopup, race, &RaceHost::raceStartPopup);
  popups.BindClick(RaceHost::startPopup, &RaceModePopupStart::playFree, race, &RaceHost::PlayClicked);
  popups.BindClick(RaceHost::startPopup, &RaceModePopupStart::playWithVideo, race, &RaceHost::PlayClicked);
  popups.BindClick(RaceHost::startPopup, &RaceModePopupStart::close, race, &RaceHost::CloseStartPopup);
}

void BindRaceResults(ScenePopupBindings& popups, RaceHost& race) {
  popups.Bind(RaceHost::podiumPopup, race, &RaceHost::endPopupPodium);
  popups.Bind(RaceHost::noPodiumPopup, race, &RaceHost::endPopupNoPodium);
}

}  // namespace scenes
