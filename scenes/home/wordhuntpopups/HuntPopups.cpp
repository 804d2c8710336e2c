// The season's word hunt: its button on the map, and its two popups.
#include "base/Letters.h"
#include "base/Text.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Group.h"
#include "engine/ui/Stack.h"
#include "game/home/wordhuntpopups/SeasonalEventButton.h"
#include "game/home/wordhuntpopups/SeasonalWordHuntPopupView.h"
#include "game/home/wordhuntpopups/SeasonalWordHuntTutorialView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/run/ballskins/SeasonalSkinPreview.h"
#include "game/run/lettersandwords/SeasonalWordHunt.h"
#include "game/run/lettersandwords/SeasonalWordHuntData.h"
#include "scenes/PopupTemplates.h"
#include "scenes/home/wordhuntpopups/HuntTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/ballskins/BallPictures.h"

namespace scenes {
using namespace game;

namespace {
// The word to spell: a tile for each letter. Found letters look raised.
class WordTiles : public Component {
 public:
  Ref<Label> coins;  // the reward for a word that a video has completed; shown briefly

 private:
  struct Tile {
    Ref<Drawing> ground;
    Ref<Label> letter;
  };

  // Clearing the shown word makes it count as new, so the tiles pop in again whenever the popup
  // opens. Taking the present number of completed words keeps earlier ones from showing their
  // coins now. The tweens stop before the scale is set, or a running one would overwrite the zero.
  void OnEnabled() override {
    SeasonalWordHunt::Changed.Add(this, &WordTiles::Show);
    shown_.clear();
    done_ = SeasonalWordHunt::CompletedWords();
    StopTweens(coins);
    coins->Place().SetScale(0);
    Show();
  }
  void OnDisabled() override { SeasonalWordHunt::Changed.Remove(this, &WordTiles::Show); }

  // Runs when the component is enabled and at each change of the hunt, so it must cope with the
  // same word many times over.
  void Show() {
    const auto current = SeasonalWordHunt::TryGetCurrentWord();
    // The season is over: keeps the word until the popup is closed.
    if (!current && !SeasonalWordHunt::IsCompleted()) return;
    // Once the hunt is completed there is no word. The empty one has no letters, so the loop below
    // hides each tile.
    const std::string word = current ? current->word : "";
    // Stores the new word and compares the one it replaces, in one step.
    const bool isNew = std::exchange(shown_, word) != word;
    const std::vector<std::string> letters = base::SplitLetters(word);
    while (tiles_.size() < letters.size()) AddTile();
    constexpr float gap = 14, widest = 144;
    const auto count = static_cast<float>(letters.size()), room = Get<Rect>()->GetLayout().size.x;
    // In a room of 760 five letters get (760 + 14) / 5 - 14 = 140.8 each, while four would get
    // 179.5 and are held at 144. The room is widened by one gap because the last tile has none
    // after it. The lower limit of 1 avoids a division by zero for an empty word.
    const float width = std::min(widest, (room + gap) / std::max(count, 1.0f) - gap);
    for (std::size_t i = 0; i < tiles_.size(); ++i) {
      Rect& area = tiles_[i].ground->Area();
      // Tiles are kept and reused, so those left over from a longer word are switched off.
      area.Object().SetActive(i < letters.size());
      if (i >= letters.size()) continue;
      // Centres the row: of five tiles the first is at -2 * (width + gap) and the third at 0.
      area.SetLayout(Layout::Center({width, width}, {(static_cast<float>(i) - (count - 1) / 2) * (width + gap), 0}));
      // Letters are found from left to right, so with two collected the tiles 0 and 1 are raised.
      Fill(tiles_[i], letters[i], static_cast<int>(i) < SeasonalWordHunt::CollectedLetters(), width);
      // Only a new word pops in. When a letter is found, its tile is just filled again.
      if (isNew) kit::PopIn(area, 0.15f + 0.05f * static_cast<float>(i));
    }
    const int done = SeasonalWordHunt::CompletedWords();
    // The exchange comes first in the condition, so the count is brought up to date even if there
    // is no current word and no coins are shown.
    if (done > std::exchange(done_, done) && current) ShowCoins();
  }

  void ShowCoins() {
    constexpr float timeToRead = 2.5f;
    coins->SetText(Format("+{} <sprite name=\"icons/coin!\">", SeasonalWordHuntData::Load().wordCoins));
    SagaMapSoundManager::Play(SagaMapSoundEffectType::BigStar);
    Sequence steps;
    // Grows for 0.3 seconds, stays for 2.5 and shrinks for 0.2, which makes 3 seconds in all.
    steps.Then(coins->Place().ScaleTo(1, 0.3f).Ease(Ease::OutBack)).Pause(timeToRead);
    steps.Then(coins->Place().ScaleTo(0, 0.2f).Ease(Ease::InBack));
    // Ends an earlier run before the new one plays, so that two don't set the scale at once.
    StopTweens(coins);
    steps.InRealTime().Play(coins);
  }

  void AddTile() {
    // Has no size yet; Show lays the new tile out in the same call.
    Drawing& ground = Get<Rect>()->AddChild<Drawing>("Tile", Layout::Center({}));
    tiles_.push_back({ground, kit::AddText(ground.Area(), "Letter", Layout::Fill(), {})});
  }

  static void PaintFound(Brush& brush, Vec2 size) { Moulded(brush).Button({}, size, Hue::Mango); }
  static void PaintMissing(Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = Color::Hex("C9BBEF"), .bottom = Color::Hex("DDD2F8"), .rounding = size.x * 0.26f});
  }

  // Sets painter, style, colour, text and position each time, because a reused tile may have been
  // in the other state before.
  static void Fill(const Tile& tile, const std::string& letter, bool isFound, float width) {
    tile.ground->SetPainter(isFound ? PaintFound : PaintMissing);
    tile.letter->SetStyle(isFound ? kit::Title(width * 0.72f, Hue::Mango) : kit::Plain(width * 0.72f));
    tile.letter->SetColor(isFound ? Color::White : Color::Hex("8F7DCB"));
    tile.letter->SetText(letter);
    const Vec2 size{width, width};
    // The face of a raised button need not be centred in its area. Subtracting half the size turns
    // the centre of the face into an offset from the middle of the tile; a flat tile goes back to
    // zero.
    tile.letter->Area().SetPosition(isFound ? Moulded::FaceCentre(size) - size * 0.5f : Vec2());
  }

  std::vector<Tile> tiles_;
  std::string shown_;
  int done_ = 0;
};

// Asks for the event anew in each call. Any other event, or none, gives Mango, so callers have a
// hue even outside a season.
const Hue& HueOfSeason() {
  switch (SeasonalWordHunt::ActiveEvent()) {
    case VortelEventType::Thanksgiving:
      return Hue::Coral;
    case VortelEventType::Christmas:
      return Hue::Lagoon;
    default:
      return Hue::Mango;
  }
}

// Gives the button the colour of the season, which may begin after the map was created.
class SeasonHue : public Component {
 public:
  Ref<Button> button;

 private:
  // Listens only while enabled, and therefore also shows the hue at once, to catch a change that
  // came while it was disabled.
  void OnEnabled() override {
    SeasonalWordHunt::Changed.Add(this, &SeasonHue::Show);
    Show();
  }
  void OnDisabled() override { SeasonalWordHunt::Changed.Remove(this, &SeasonHue::Show); }
  void Show() { kit::SetHue(*button, HueOfSeason()); }
};

// If the player already has the ball, only the coins are shown, in the middle.
void AddPrize(SeasonalWordHuntPopupView& view, Rect& panel) {
  Rect& window = kit::AddStage(panel, Layout::Top({804, 400}, 502), HueOfSeason());
  Stack& prize = window.AddChild<Stack>("Prize", Layout::Fill());
  prize.direction = Stack::Direction::Right;
  prize.gap = 0;
  // The stack closes up around what is visible, so the coins move to the middle when the skin is
  // hidden. Together the two take 300 + 280 of the 804.
  prize.centered = true;

  constexpr Vec2 middle{0, -34};
  Rect& skin = prize.Area().AddPanel("Skin", Layout::Center({300, 400}));
  view.rewardSkin = skin.Object();
  // Is added before the ball so that the rays lie behind it. The preview then gets their transform
  // as its flare.
  Picture& flare = kit::AddSunRays(skin, Layout::Center({400, 400}, middle), Color::White.WithAlpha(0.5f));
  SeasonalSkinPreview& preview = AddTurningBall(AddBallPicture(skin, 276, middle), "ball of a season", 320);
  preview.bobHeight = 0.25f;
  preview.spinSpeed = 40;
  preview.flare = flare.Place();
  view.rewardSkinPreview = preview;

  Rect& coins = prize.Area().AddPanel("Coins", Layout::Center({280, 400}));
  // The upper coin comes first, so the two lower ones are drawn over it.
  for (const Vec2 place : {Vec2{0, 52}, Vec2{-50, 0}, Vec2{50, 0}}) {
    kit::AddPicture(coins, "Coin", Layout::Center({112, 112}, place), "icons/coin!");
  }
  view.rewardCoinsText =
      kit::AddText(coins, "Amount", Layout::Center({320, 110}, {0, -116}), kit::Gold(96), "", kit::GoldTop);

  kit::AddSpark(window, {-352, 130}, 56);
  kit::AddSpark(window, {352, 120}, 68);
  kit::AddText(window, "Title", Layout::Top({600, 70}, 18), kit::Title(52), Say("HUNT_PRIZE"));
}

void BuildHunt(GameObject& object) {
  Rect& screen = kit::AddShrinking(object.Add<Group>().Area(), 0.5f);
  kit::AddBackground(screen);
  Rect& panel =
      kit::AddPanel(screen, "Hunt", Layout::Center({940, 1250}), SeasonalWordHuntPopupView::Title(), HueOfSeason());
  SeasonalWordHuntPopupView& view = object.Add<SeasonalWordHuntPopupView>();
  // Taken right after the panel is made, while its title is the only label that this function has
  // put there.
  view.titleText = panel.Object().FindBelow<Label>();
  view.instructionsText =
      kit::AddText(panel, "Text", Layout::Top({780, 110}, 96), kit::Note(40), Say("HUNT_TEXT"), kit::Soft);

  Rect& row = panel.AddPanel("Word", Layout::Top({804, 240}, 226));
  kit::AddGround(row, [](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = Color::Hex("F4EEFF"), .bottom = Color::Hex("E6DCFB"), .rounding = 52});
  });
  // The popup's view isn't given the tiles: they follow the hunt by themselves through its Changed
  // event.
  WordTiles& tiles = row.AddPanel("Letters", Layout::Center({760, 150}, {0, 30})).Object().Add<WordTiles>();
  tiles.coins = kit::AddText(row, "Coins", Layout::At({1, 0}, {240, 80}, {16, 6}), kit::Gold(60), "", kit::GoldTop);
  // Takes the same place as the letters. The two don't collide because the tiles are hidden when
  // no word is left.
  view.completedLabel = kit::AddText(row, "All words", Layout::Center({760, 160}, {0, 26}), kit::Plain(76),
                                     Say("HUNT_COMPLETED"), Hue::Leaf.bottom)
                            .Object();
  view.counterText = kit::AddText(row, "Words", Layout::Bottom({300, 56}, 16), kit::Note(42), "", kit::Muted);
  AddPrize(view, panel);

  view.skipButton = kit::AddButton(panel, "Skip word", Layout::Top({640, 150}, 938), Hue::Grape, Say("HUNT_SKIP"),
                                   "icons/clapper-board!");
  Rect& time = panel.AddPanel("Time", Layout::At({0.5f, 0}, {270, 64}, {88, 50}));
  kit::AddPicture(time, "Clock", Layout::At({0, 0.5f}, {56, 56}, {6, 0}), "icons/stopwatch");
  view.countdownText =
      kit::AddText(time, "Left", Layout::At({1, 0.5f}, {196, 60}, {0, 0}), kit::Left(kit::Note(42)), "", kit::Soft);
  view.artImage = kit::AddPicture(panel, "Season", Layout::At({0.5f, 0}, {104, 104}, {-105, 30}), "icons/puzzle-piece");
  view.closeButton = kit::AddCloseButton(panel);
  // The centre is 26 inside the upper left corner and the radius is 56, so the button overhangs
  // the panel by 30 on both sides.
  view.infoButton = kit::AddRoundButton(panel, "How it works", {{0, 1}, {0, 1}, {0.5f, 0.5f}, {26, -26}, {112, 112}},
                                        Hue::Lagoon, "glyphs/question");
}

// Shows a letter tile as in the tower, if there is no picture.
Rect& AddToldPicture(Rect& screen, const Layout& layout, const char* picture) {
  if (*picture) return kit::AddPicture(screen, "Picture", layout, picture).Area();
  Rect& tile = kit::AddTile(screen, "Letter", layout, Hue::Mango, "");
  kit::AddText(tile, "Text", Layout::Center(layout.size, {0, 4}), kit::Title(150, Hue::Mango), "A");
  return tile;
}

void BuildTutorial(GameObject& object) {
  Rect& area = object.Add<Group>().Area();
  SeasonalWordHuntTutorialView& view = object.Add<SeasonalWordHuntTutorialView>();
  // Is added to the whole area, before the shrinking screen, so a tap anywhere goes on and the
  // steps are drawn above it.
  view.closeButton = area.AddChild<Button>("Go on", Layout::Fill());
  Rect& screen = kit::AddShrinking(area);
  view.title = screen.AddChild<Group>("Title", Layout::Center({960, 150}, {0, 620}));
  kit::AddText(view.title->Area(), "Text", Layout::Fill(), kit::Title(96), Say("HUNT_HOW"));
  struct Told {
    const char *picture, *text;
  };
  // The steps are 340 apart, at 350, 10 and -330. With a height of 270 they leave gaps of 70 for
  // the arrows.
  float y = 350;
  for (const Told& told :
       {Told{"", "HUNT_STEP_1"}, Told{"icons/coin!", "HUNT_STEP_2"}, Told{"icons/wrapped-gift!", "HUNT_STEP_3"}}) {
    Group& group = screen.AddChild<Group>("Step", Layout::Center({920, 270}, {0, y}));
    kit::AddGround(group.Area(), [](Brush& brush, Vec2 size) { Moulded(brush).Panel({}, size); });
    kit::AddText(group.Area(), "Text", Layout::At({1, 0.5f}, {560, 200}, {50, 0}), kit::Left(kit::Lines(54)),
                 Say(told.text), kit::Ink);
    const float width = *told.picture ? 220 : 176;
    // The picture is a child of the screen and not of the group, so the view can move it apart
    // from the text. It is added after the ground and so lies above it.
    view.steps.push_back(
        {AddToldPicture(screen, Layout::Center({width, width}, {-300, y}), told.picture).Place(), group});
    y -= 340;
  }
  // Three steps get two arrows, at 180 and -160, each halfway between two steps. Adding 1 on the
  // left instead of subtracting on the right keeps an empty list from wrapping around.
  for (std::size_t step = 0; step + 1 < view.steps.size(); ++step) {
    Group& arrow = screen.AddChild<Group>("Arrow", Layout::Center({64, 64}, {0, 180 - 340 * static_cast<float>(step)}));
    // The glyph points to the left, and a quarter turn makes it point down to the next step.
    kit::AddPicture(arrow.Area(), "Picture", Layout::Fill(), "glyphs/caret-left")
        .Place()
        .SetLocalRotation(Rotation::Euler(0, 0, 90));
    view.steps[step].arrow = arrow;
  }
  view.continuePrompt = screen.AddChild<Group>("Prompt", Layout::Center({900, 80}, {0, -600}));
  kit::AddText(view.continuePrompt->Area(), "Text", Layout::Fill(), kit::Title(46), Say("TAP_TO_CONTINUE"));
}
}  // namespace

void AddHuntPopups(Templates& templates) {
  templates.Add(GamePopupRequests::SeasonalWordHunt, BuildHunt);
  templates.Add(GamePopupRequests::SeasonalWordHuntTutorial, BuildTutorial);
}

void AddHuntButton(Rect& column) {
  // Sits on the column like SeasonHue below, while the view gets only the content, so hiding the
  // content doesn't disable either of them.
  SeasonalEventButton& event = column.Object().Add<SeasonalEventButton>();
  Rect& content = column.AddPanel("Season", Layout::Center({132, 160}));
  event.content = content.Object();
  event.countdownText =
      kit::AddEventButton(content, "Word hunt", Layout::Top({132, 132}, 0), HueOfSeason(), "icons/puzzle-piece", "");
  // AddEventButton returns the countdown's label. The button is found above that label and the
  // icon below the button, so the order of these lines matters.
  event.button = event.countdownText->FindAbove<Button>();
  event.icon = event.button->Object().FindBelow<Picture>();
  // Needs the button found above, and from then on keeps its hue up to date.
  column.Object().Add<SeasonHue>().button = event.button;
}

}  // namespace scenes
