/*
 * Sets up two collections for the run: letters that make up a word, shown in a banner that pays
 * coins, and keys, shown in a strip of three slots. AddCollections() puts the controllers of both
 * on one scene object and their pictures into the HUD. Words and payments come from one table.
 * AllWords() and CoinsForWord() flatten its chapters in the same order, so the word and the amount
 * at one index belong together.
 */
#include "engine/platform/Preferences.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/Table.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/run/chestroom/ChestRoomABManager.h"
#include "game/run/chestroom/ChestRoomAdapter.h"
#include "game/run/chestroom/ChestRoomKeysManager.h"
#include "game/run/chestroom/KeyCanvas.h"
#include "game/run/hud/CoinView.h"
#include "game/run/hud/UI.h"
#include "game/run/lettersandwords/LetterCollectionBannerUI.h"
#include "game/run/lettersandwords/LetterCollectionController.h"
#include "game/run/lettersandwords/LetterCollectionManager.h"
#include "scenes/kit/Kit.h"
#include "scenes/run/hud/Purse.h"
#include "scenes/run/lettersandwords/LetterTemplates.h"

namespace scenes {
using namespace game;

namespace {
// The player spells the words of one chapter after another. After the last chapter, the first one begins again.
struct WordChapter {
  int coins = 0;  // the coins for each word
  std::vector<std::string> words;
  static const base::Record& Fields();
};
struct WordsTable {
  std::vector<std::string> formerWords;  // see LetterCollectionController
  std::vector<WordChapter> chapters;
  static const base::Record& Fields();
};
RECORD_FIELDS(WordChapter, coins, words)
RECORD_FIELDS(WordsTable, formerWords, chapters)

const WordsTable& Words() {
  // Read on the first call, not at program start. Later calls share the same table.
  static const WordsTable& table = ReadTable<WordsTable>("tables/words.json");
  return table;
}

// Joins the chapters in table order: {A, B} and {C} give A, B, C. Repeated words stay in, since
// dropping one would shift the later words against the amounts in CoinsForWord().
std::vector<std::string> AllWords() {
  std::vector<std::string> all;
  for (const WordChapter& chapter : Words().chapters) {
    all.insert(all.end(), chapter.words.begin(), chapter.words.end());
  }
  return all;
}

// Returns the coins for the word after so many completed words. When the chapters begin again, each word pays as much
// as the last one.
int CoinsForWord(int completed) {
  // One entry for each word. With three words at 20 and two at 50, the list is 20, 20, 20, 50, 50:
  // after 3 completed words the next pays 50, and after 9 the index stops at 4, which pays 50 as
  // well.
  std::vector<int> coins;  // the coins for each word
  for (const WordChapter& chapter : Words().chapters) coins.insert(coins.end(), chapter.words.size(), chapter.coins);
  // The empty list is handled first because size() - 1 would wrap around. A negative count is
  // raised to 0 before the cast, or it would turn into a huge index and pick the last amount.
  return coins.empty() ? 0 : coins[std::min(static_cast<std::size_t>(std::max(completed, 0)), coins.size() - 1)];
}

// Sets the coins that the banner pays for the word of this level.
class WordReward : public Component, public SurvivesLevelChange {
 public:
  Ref<Label> amount;
  // Reads the count again for each level, since a word may have been completed in between. The
  // banner's quantity and the label are set from one value, so the player sees what is paid.
  // OnStart() calls this too, as no level change comes before the first level.
  void PrepareForNewLevel() override {
    const int coins = CoinsForWord(Preferences::GetInt(PlayerPrefsKeys::LETTERS_WORD));
    Get<LetterCollectionBannerUI>()->m_Quantity = coins;
    amount->SetText("+" + std::to_string(coins));
  }

 private:
  void OnStart() override { PrepareForNewLevel(); }
};

// ---- letters ----

constexpr Vec2 bannerSize{890, 124};

// Builds the banner in its hidden place and fills in the references of its component. Later
// children lie over earlier ones, so the order of the calls decides what covers what.
void AddBanner(Rect& screen) {
  constexpr float shownAt = 54;     // covers the progress bar and its two level numbers
  constexpr float hiddenAt = -400;  // hidden even if the screen extends far above a notch
  Rect& banner = screen.AddPanel("Word", Layout::Top(bannerSize, hiddenAt));
  kit::AddGround(banner, [](Brush& brush, Vec2 size) { Moulded(brush).Button({}, size, Hue::Milk); });
  LetterCollectionBannerUI& ui = banner.Object().Add<LetterCollectionBannerUI>();
  // 454, the way from the hidden place down to the shown one. While hidden, the lower edge of the
  // 124 high banner is still 276 above the top of the screen rectangle.
  ui.distance = shownAt - hiddenAt;
  // Stretched with the banner, but 36 narrower and 42 lower: 854 x 82. The picture for the
  // completed word uses the same layout and so covers the drawn field exactly.
  const Layout field{{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 5}, {-36, -42}};
  banner.AddChild<Drawing>("Field", field).SetPainter([](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = Color::Hex("DDD2F8"), .bottom = Color::Hex("EAE2FC"), .rounding = 30, .shade = 0.05f});
  });
  ui.backgroundComplete = banner.AddChild<Picture>("Complete", field);
  ui.backgroundComplete->SetRounding(30);
  ui.backgroundComplete->SetColor(Color::Hex("FFE08A"));

  // Leaves 150 units free on either side, so that the word stays centred and the chest has room at
  // the right end.
  const Layout place{{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 7}, {-300, -10}};
  const float letters = 86;
  // Both texts share size and place, so the found letters lie over the pale whole word. Changing
  // only one of them would move the letters apart.
  TextStyle missing = kit::Outlined(letters, "A493DC", "A493DC"), found = kit::Title(letters, Hue::Coral);
  found.bottomColor = Color::Hex("FFD3DF");
  ui.wordBg = kit::AddText(banner, "Whole word", place, missing, "", Color::Hex("E6DEFA"));
  ui.word = kit::AddText(banner, "Letters", place, found);
  // One layout for both chests, so nothing jumps when the open one replaces the closed one.
  const Layout end = Layout::At({1, 0.5f}, {158, 167}, {2, 8});
  ui.closedChest = kit::AddPicture(banner, "Chest", end, "sprites/moulded/chest").Object();
  ui.openChest = kit::AddPicture(banner, "Open chest", end, "sprites/moulded/chest-open").Object();
  ui.currency = banner.AddChild<Group>("Coins", Layout::At({1, 0}, {180, 70}, {0, -6}));
  // Must go on the object that already has LetterCollectionBannerUI, because WordReward fetches it
  // there without a check.
  banner.Object().Add<WordReward>().amount =
      kit::AddText(ui.currency->Area(), "Amount", Layout::Fill(), kit::Gold(62), "", kit::GoldTop);
  ui.coinFly = AddCurrencyFly(screen);
  // Finds the purse only if it was added below this screen beforehand. Otherwise the destination
  // stays unset here.
  if (const Ref<CoinView> purse = screen.Object().FindBelow<CoinView>()) {
    ui.destinationPosition = purse->Object().FindBelow<Picture>();
  }
}

void AddLetters(GameObject& object, Rect& screen) {
  LetterCollectionController& controller = object.Add<LetterCollectionController>();
  controller.words = AllWords();
  controller.formerWords = Words().formerWords;
  object.Add<LetterCollectionManager>().letter = Template::Named("Letter");
  AddBanner(screen);
}

// ---- keys ----

// After a key in the level has shown its round sign and check mark, the strip grows out of the sign, and fades later.
class GrowsOutOfSign : public Component {
 public:
  Ref<Group> strip;

 private:
  void OnCreated() override {
    // AddKeys() adds the manager before this component. Without an instance nothing is subscribed,
    // and the strip is never played.
    if (const Ref<ChestRoomKeysManager> keys = ChestRoomKeysManager::Instance()) {
      keys->onKeyCollected.Add(this, &GrowsOutOfSign::Play);
    }
  }
  void Play() {
    // Seconds, with the last one counted from the moment the key is collected: the strip appears
    // at 0.5, is full size at 0.8, starts to fade at 2.8 and is gone at 3.
    constexpr float signGoes = 0.5f, fade = 0.2f, stripGoes = 3;
    constexpr float smallest = 0.4f;
    // A second key may arrive while the strip is still shown. Without this, the fade of the first
    // run would hide the strip in the middle of the second.
    StopTweens(strip);
    strip->SetAlpha(0);
    strip->Place().SetScale(smallest);
    Sequence()
        .Pause(signGoes)
        .Call([this] { strip->SetAlpha(1); })
        .Then(strip->Place().ScaleTo(1, 0.3f).Ease(Ease::OutBack))
        .At(stripGoes - fade, strip->FadeTo(0, fade))
        .Play(strip);
  }
};

void AddKeys(GameObject& object, Rect& screen) {
  constexpr int slots = 3;
  ChestRoomKeysManager& keys = object.Add<ChestRoomKeysManager>();
  keys.chestRoomPanel = Template::Named("Chest room");
  keys.levelsWithoutKey = 1;
  object.Add<ScenePopupBindings>().Bind(ChestRoomKeysManager::popup, keys, &ChestRoomKeysManager::room);

  Rect& found = screen.AddPanel("Keys", Layout::TopLeft({228, 84}, {40, 456}));
  KeyCanvas& canvas = found.Object().Add<KeyCanvas>();
  // The pivot lies at 0.18 * 228 = 41, about the middle of the 84 wide sign that is added below at
  // the same corner. Scaled to 0.4, the strip is 91 wide, nearly the width of the sign, so it
  // seems to grow out of it.
  Group& group = found.AddChild<Group>("Strip", {.from = {0, 0}, .to = {1, 1}, .pivot = {0.18f, 0.5f}});
  Rect& strip = group.Area();
  canvas.root = strip.Object();
  found.Object().Add<GrowsOutOfSign>().strip = group;
  kit::AddGround(strip, [](Brush& brush, Vec2 size) { Moulded(brush).Purse({}, size); });
  for (int i = 0; i < slots; ++i) {
    // Centres at -66, 0 and 66, with gaps of 4 between the keys. The "- 1" centres the row for
    // three slots only, so another number of slots needs a new offset and a wider panel.
    const Layout slot = Layout::Center({62, 62}, {66 * static_cast<float>(i - 1), 0});
    Picture& outline = kit::AddPicture(strip, "No key", slot, "glyphs/key");
    outline.SetTint(Color::White.WithAlpha(0.3f));
    // Both lists get one entry in each round, so the same index means the same slot in both.
    canvas.disabledKeys.push_back(outline.Object());
    canvas.enableKeys.push_back(kit::AddPicture(strip, "Key", slot, "icons/key!").Object());
  }

  ChestRoomABManager& spots = object.Add<ChestRoomABManager>();
  spots.key = Template::Named("Chest room key");
  Rect& ribbon = screen.AddPanel("Key in this level", Layout::TopLeft({84, 84}, {40, 456}));
  spots.ribbon = ribbon.Object();
  kit::AddGround(ribbon, [](Brush& brush, Vec2 size) { Moulded(brush).Purse({}, size); });
  kit::AddPicture(ribbon, "Key", Layout::Center({62, 62}), "icons/key!");
  spots.checkMark =
      kit::AddPicture(ribbon, "Found", Layout::At({1, 0}, {44, 44}, {-8, -8}), "icons/check-mark-button!").Object();
}
}  // namespace

void AddCollections(Scene& scene, GameObject& hud) {
  GameObject& object = scene.AddObject("Collections");
  // The HUD needs its Canvas, and its UI with belowSettings set, before this call. The purse
  // should be there too, since AddBanner() searches for it.
  Rect& screen = hud.Get<Canvas>()->SafeArea();
  AddKeys(object, hud.Get<UI>()->belowSettings->Area());
  AddLetters(object, screen);
}

}  // namespace scenes
