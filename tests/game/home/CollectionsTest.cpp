// Letters, keys and the seasonal hunt, without a tower.
#include <functional>
#include <map>

#include "base/Time.h"
#include "engine/render/LetterMesh.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/CollectionConfigs.h"
#include "game/common/config/VTL_SeasonalSkinEvents.h"
#include "game/home/wordhuntpopups/SeasonalEventButton.h"
#include "game/home/wordhuntpopups/SeasonalWordHuntPopupView.h"
#include "game/home/wordhuntpopups/SeasonalWordHuntTutorialView.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/widgets/CurrencyFlyFx.h"
#include "game/run/ballskins/SeasonalSkinPreview.h"
#include "game/run/chestroom/ChestRoomABManager.h"
#include "game/run/chestroom/ChestRoomCoinRewardEffect.h"
#include "game/run/chestroom/ChestRoomKey.h"
#include "game/run/chestroom/ChestRoomKeysManager.h"
#include "game/run/chestroom/KeyCanvas.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/hud/CoinView.h"
#include "game/run/lettersandwords/LetterCollectionBannerUI.h"
#include "game/run/lettersandwords/LetterCollectionController.h"
#include "game/run/lettersandwords/SeasonalWordHunt.h"
#include "game/save/CurrencyManager.h"
#include "game/save/SaveData.h"
#include "game/save/sections/CollectionsData.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

// Holds the letter controller that the tests of words, keys and hunts share. A letter is first
// collected and stays pending, and then it is committed by a win or discarded by a loss.
class Collections : public KitTest {
 protected:
  // The new list takes effect only with PrepareForNewLevel. The tests therefore start at the H of
  // HI, with YES as the next word.
  Collections() {
    words_.words = {"HI", "YES"};
    words_.PrepareForNewLevel();
  }
  ~Collections() override { Date::Pretend(Date::UtcNow()); }

  // Builds the banner on an inactive object and activates it last, so that it starts with its
  // references in place. A completed word pays 60 coins through it.
  LetterCollectionBannerUI& AddBanner() {
    Rect& place = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Banner", Layout::Fill());
    place.Object().SetActive(false);
    LetterCollectionBannerUI& banner = place.Object().Add<LetterCollectionBannerUI>();
    banner.word = place.AddChild<Label>("Word", Layout::Fill());
    banner.wordBg = place.AddChild<Label>("Whole", Layout::Fill());
    banner.currency = place.AddChild<Group>("Coins", Layout::Fill());
    banner.backgroundComplete = place.AddChild<Picture>("Complete", Layout::Fill());
    banner.coinFly = place.Object().Add<CurrencyFlyFx>();
    banner.m_Quantity = 60;
    place.Object().SetActive(true);
    return banner;
  }

  // Initialised before the constructor body runs, which already uses it.
  LetterCollectionController& words_ = AddObject("Words").Add<LetterCollectionController>();
};

TEST_F(Collections, ALetterCountsOnlyWhenItsLevelIsWon) {
  EXPECT_EQ(words_.CurrentLetter(), "H");
  // The letter is pending after this call. Discarding it leaves H as the letter to find, and
  // committing it the second time moves on to I.
  words_.LetterCollected(4);
  LetterCollectionController::DiscardPendingLetter();  // a lost level
  words_.PrepareForNewLevel();
  EXPECT_EQ(words_.CurrentLetter(), "H");
  words_.LetterCollected(4);
  LetterCollectionController::CommitPendingLetter();
  words_.PrepareForNewLevel();
  EXPECT_EQ(words_.CurrentLetter(), "I");
  EXPECT_FALSE(words_.complete);
  // The last letter was won at level 4, so levels up to there offer no letter again, and 5 does.
  EXPECT_FALSE(words_.IsLetterSpawnLevel(3));  // an older level
  EXPECT_TRUE(words_.IsLetterSpawnLevel(5));
}

// The new list must wait while a word has letters. HI stays because it is stored, a missing stored
// word is looked up in formerWords, and the new list is used once the count is 0.
TEST_F(Collections, AnUpdateDoesNotChangeAWordThatHasLetters) {
  words_.LetterCollected(1);
  LetterCollectionController::CommitPendingLetter();
  words_.words = {"NO"};
  words_.formerWords = {"OLD"};
  words_.PrepareForNewLevel();
  EXPECT_EQ(words_.CurrentWord(), "HI");
  Preferences::Delete("Morvik_Word");  // an earlier release has found the letter, and stores no word
  words_.PrepareForNewLevel();
  EXPECT_EQ(words_.CurrentWord(), "OLD");
  Preferences::Set("Morvik_Total_Collected_Letters", 0);
  words_.PrepareForNewLevel();
  EXPECT_EQ(words_.CurrentWord(), "NO");
}

TEST_F(Collections, ACompleteWordPaysOnceAndStartsTheNext) {
  const int before = CurrencyManager::GetCurrency();
  words_.LetterCollected(1);
  LetterCollectionController::CommitPendingLetter();
  // The first pass loses the level and the second wins it. In the lost pass the commit follows a
  // discard and must pay nothing, so the same last letter can be collected again.
  for (const bool won : {false, true}) {
    words_.PrepareForNewLevel();
    words_.LetterCollected(2);
    EXPECT_TRUE(words_.complete);
    // The coins are attached to the pending letter and share its fate: paid with the commit,
    // dropped with the discard.
    EXPECT_TRUE(LetterCollectionController::TryDeferCoins(60));
    if (!won) LetterCollectionController::DiscardPendingLetter();
    LetterCollectionController::CommitPendingLetter();
    EXPECT_EQ(CurrencyManager::GetCurrency(), won ? before + 60 : before);
  }
  EXPECT_FALSE(LetterCollectionController::TryDeferCoins(60));  // too late for this win: the caller must pay
  words_.PrepareForNewLevel();
  EXPECT_EQ(words_.CurrentWord(), "YES");
}

// Follows one counter through deferred coins. It shows the balance plus the coins that wait for
// the win, so the number does not jump when they are paid.
TEST_F(Collections, TheCoinCounterIncludesAPaidWordWhenOtherCoinsArrive) {
  Rect& place = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Purse", Layout::Fill());
  place.Object().SetActive(false);
  CoinView& purse = place.Object().Add<CoinView>();
  purse.currencyText = place.AddChild<Label>("Coins", Layout::Fill());
  place.Object().SetActive(true);
  Run(0.1);
  CurrencyManager::SetCurrency(100);
  words_.LetterCollected(1);
  // Coins can wait with a pending letter even if it does not complete a word. The counter then
  // shows 100 + 5 + 60 = 165, and the commit leaves that unchanged.
  LetterCollectionController::TryDeferCoins(60);
  CurrencyManager::AddCurrency(5);
  EXPECT_EQ(purse.currencyText->Text(), "165");
  LetterCollectionController::CommitPendingLetter();
  EXPECT_EQ(purse.currencyText->Text(), "165");
  words_.LetterCollected(2);
  // Another 60 wait on top of the 165 now in the purse, which makes 225. After the loss the
  // counter must go back to 165.
  LetterCollectionController::TryDeferCoins(60);
  purse.UpdateCurrency();
  EXPECT_EQ(purse.currencyText->Text(), "225");
  LetterCollectionController::DiscardPendingLetter();  // a lost level, followed by the next one
  // No phase manager exists in this test, so the change of phase is raised by hand.
  FSMManager::onGamePhaseChanged.Raise(GamePhase::END, GamePhase::MAIN_MENU);
  EXPECT_EQ(purse.currencyText->Text(), "165");
}

// Visibility depends on the alpha of the group and on whether the object is active. An alpha of
// 0.02 still counts as visible and 0.01 does not. The plain counter has no group of its own and
// disappears only with its parent.
TEST_F(Collections, ACoinCounterCountsAsVisibleUntilItHasFaded) {
  Rect& screen = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Screen", Layout::Fill());
  const CoinView& plain = screen.AddPanel("Purse", Layout::Fill()).Object().Add<CoinView>();
  Group& group = screen.AddChild<Group>("Other purse", Layout::Fill());
  const CoinView& fading = group.Object().Add<CoinView>();
  Run(0.1);
  group.SetAlpha(0.02f);
  EXPECT_TRUE(LetterCollectionBannerUI::IsVisible(plain));
  EXPECT_TRUE(LetterCollectionBannerUI::IsVisible(fading));
  group.SetAlpha(0.01f);
  EXPECT_FALSE(LetterCollectionBannerUI::IsVisible(fading));
  screen.Object().SetActive(false);
  EXPECT_FALSE(LetterCollectionBannerUI::IsVisible(plain));
}

TEST_F(Collections, AWordIsPaidWhenTheLevelEndsBeforeItsCoinsFly) {
  LetterCollectionBannerUI& banner = AddBanner();
  GameObject& place = banner.Object();
  const int before = CurrencyManager::GetCurrency();
  words_.words = {"HI"};
  // Wins two levels, one for each letter of HI. Each round prepares first, so that the controller
  // knows which letter is next.
  const auto spellWord = [this] {
    for (int level = 1; level <= 2; ++level) {
      words_.PrepareForNewLevel();
      words_.LetterCollected(level);
      LetterCollectionController::CommitPendingLetter();
    }
  };
  spellWord();
  // The banner is switched off in the same moment, before a frame has run. The 60 coins must
  // arrive anyway, and the two seconds afterwards must not add them again.
  place.SetActive(false);
  Run(2);
  EXPECT_EQ(CurrencyManager::GetCurrency(), before + 60);

  place.SetActive(true);
  // Without a flight the banner does not take over the payment, so the balance keeps only the 60
  // coins from before.
  banner.coinFly = nullptr;  // a banner that pays nothing
  spellWord();
  EXPECT_EQ(CurrencyManager::GetCurrency(), before + 60);
}

TEST_F(Collections, TheBannerShowsNoCoinsForALostLevel) {
  const LetterCollectionBannerUI& banner = AddBanner();
  // The coins may be shown only while the level goes on. Both the failure and the return to the
  // main menu must hide them.
  for (const GamePhase phase : {GamePhase::GAME, GamePhase::FAILURE, GamePhase::MAIN_MENU}) {
    // With one letter already found, the next one completes HI.
    LetterCollectionController::SetLetterCount(1);
    words_.PrepareForNewLevel();
    words_.LetterCollected(2);
    Run(0.5);
    FSMManager::onGamePhaseChanged.Raise(GamePhase::GAME, phase);
    Run(0.5);
    EXPECT_EQ(banner.currency->Alpha(), phase == GamePhase::GAME ? 1 : 0);
    // Drops the completed word, so that the next phase starts from the same state.
    LetterCollectionController::DiscardPendingLetter();
  }
}

// The coins of a word fly to a counter that may be hidden. It must appear for them, change its
// number on their arrival, and then return to the state it was in.
TEST_F(Collections, AHiddenCoinCounterAppearsForTheCoinsOfAWord) {
  LetterCollectionBannerUI& banner = AddBanner();
  Group& place = AddObject("Canvas").Add<Canvas>().Area().AddChild<Group>("Purse", Layout::Fill());
  place.Object().SetActive(false);
  CoinView& purse = place.Object().Add<CoinView>();
  purse.currencyText = place.Area().AddChild<Label>("Coins", Layout::Fill());
  place.Object().SetActive(true);
  banner.destinationPosition = purse.currencyText;
  banner.coinFly->defaultConfig.visual.texture = "icons/coin";
  CurrencyManager::SetCurrency(100);
  LetterCollectionController::SetLetterCount(1);
  words_.PrepareForNewLevel();
  // The first pass starts with a hidden counter and the second with a visible one. Only the hidden
  // one must disappear again at the end.
  for (const bool wasThere : {false, true}) {
    Run(0.1);
    wasThere ? purse.Show() : purse.Hide();
    Run(0.5);
    words_.LetterCollected(2);
    Run(0.5);
    if (wasThere) {  // another coin arrives and is spent while the word's coins wait for the chest
      // The counter shows 105 and not 165: the 60 coins of the word are left out as long as they
      // have yet to fly.
      CurrencyManager::AddCurrency(5);
      EXPECT_EQ(purse.currencyText->Text(), "105");
      CurrencyManager::AddCurrency(-5);
    }
    // By now the counter has appeared, but the coins have not arrived, so it still shows 100.
    // After another 2.5 seconds it shows 160.
    Run(1);
    EXPECT_TRUE(LetterCollectionBannerUI::IsVisible(purse));
    EXPECT_EQ(purse.currencyText->Text(), "100");
    Run(2.5);
    EXPECT_EQ(LetterCollectionBannerUI::IsVisible(purse), wasThere);
    EXPECT_EQ(purse.currencyText->Text(), "160");
    // The level was not won, so the 60 coins vanish and the next pass starts from 100 again.
    LetterCollectionController::DiscardPendingLetter();
  }

  // The player leaves during the flight.
  words_.LetterCollected(2);
  // Long enough for the coins to be in the air, too short for them to arrive.
  Run(1.5);
  EXPECT_TRUE(banner.coinFly->IsPlaying());
  banner.Object().SetActive(false);
  LetterCollectionController::DiscardPendingLetter();
  purse.UpdateCurrency();
  // Neither the interrupted flight nor the discarded word may leave coins behind in the number.
  EXPECT_EQ(purse.currencyText->Text(), "100");
}

// The counter was shown only for the flight. Hiding it again must not depend on the banner, which
// can be destroyed in between.
TEST_F(Collections, ACoinCounterShownForFlyingCoinsHidesWithoutTheBanner) {
  const Ref<LetterCollectionBannerUI> banner = AddBanner();
  Group& place = AddObject("Canvas").Add<Canvas>().Area().AddChild<Group>("Purse", Layout::Fill());
  place.Object().SetActive(false);
  CoinView& purse = place.Object().Add<CoinView>();
  place.Object().SetActive(true);
  // The flight is a child of the purse and not of the banner, so it survives when the banner is
  // destroyed.
  const Ref<CurrencyFlyFx> coins = place.Area().AddChild<CurrencyFlyFx>("Flight", Layout::Fill());
  coins->defaultConfig.visual.texture = "icons/coin";
  banner->coinFly = coins;
  banner->destinationPosition = place.Area();
  LetterCollectionController::SetLetterCount(1);
  words_.PrepareForNewLevel();
  Run(0.1);
  purse.Hide();
  Run(0.5);
  words_.LetterCollected(2);
  Run(1.5);
  EXPECT_TRUE(coins->IsPlaying());
  EXPECT_TRUE(LetterCollectionBannerUI::IsVisible(purse));
  // The coins are in the air at this moment. Four more seconds are enough for them to land and for
  // the counter to hide.
  banner->Object().Destroy();
  Run(4);
  EXPECT_FALSE(LetterCollectionBannerUI::IsVisible(purse));
  LetterCollectionController::DiscardPendingLetter();
}

TEST_F(Collections, ACoinCounterWithoutFlyingCoinsCountsUp) {
  Rect& place = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Purse", Layout::Fill());
  ChestRoomCoinRewardEffect& purse = place.Object().Add<ChestRoomCoinRewardEffect>();
  purse.coinTxt = place.AddChild<Label>("Coins", Layout::Fill());
  CurrencyManager::SetCurrency(100);
  // Switching the object off and on lets the counter start again, now with its label and with a
  // balance of 100.
  place.Object().SetActive(false);
  place.Object().SetActive(true);
  // Two payments arrive before a frame has run. The text stays at 100 and must then count up to
  // the sum of both: 100 + 50 + 30 = 180.
  for (const int amount : {50, 30}) {
    purse.Credit(amount);
    purse.Show(amount, place);
  }
  EXPECT_EQ(purse.coinTxt->Text(), "100");
  Run(1.2);
  EXPECT_EQ(purse.coinTxt->Text(), "180");

  // Two seconds at 60 frames each, with a payment of 100 at frames 0, 40 and 80. The payments
  // overlap with the counting, the number may never fall, and it ends at 180 + 300 = 480.
  for (int frame = 0, shown = 180; frame < 120; ++frame) {
    if (frame % 40 == 0) {
      purse.Credit(100);
      purse.Show(100, place);
    }
    Run(1.0 / 60);
    const int now = std::stoi(purse.coinTxt->Text());
    EXPECT_GE(now, shown) << "the counter must not jump back when another chest pays";
    shown = now;
  }
  Run(0.5);
  EXPECT_EQ(purse.coinTxt->Text(), "480");
}

TEST_F(Collections, WordsWithAccentedLettersAreSpelledByLetter) {
  // In UTF-8 an é takes two bytes. Splitting by bytes would need five levels and give broken
  // letters, while the word must take three.
  words_.words = {"été"};
  std::string seen;
  for (int level = 1; level <= 3; ++level) {
    words_.PrepareForNewLevel();
    seen += words_.CurrentLetter();
    EXPECT_EQ(words_.complete, false);
    words_.LetterCollected(level);
    // The word is complete as soon as its last letter is collected, before the win is committed.
    EXPECT_EQ(words_.complete, level == 3);
    LetterCollectionController::CommitPendingLetter();
  }
  EXPECT_EQ(seen, "ÉTÉ");

  const auto widthOf = [](const std::string& letter) {
    // Ends gives the left and right limits of the mesh, whose difference is the width.
    const auto [left, right] = LetterMesh(letter).Ends();
    return right.x - left.x;
  };
  EXPECT_NEAR(widthOf("É"), widthOf("E"), 0.05f) << "an accent must not change the width of a letter in the tower";
  EXPECT_TRUE(LetterMesh("語").vertices.empty()) << "the font does not have this letter";
}

TEST_F(Collections, AnUpdatedWordKeepsTheLetters) {
  // NEW has three letters, so at most two are kept: one must be left to find, or the word could
  // never be completed. A count of 4 becomes 2, and -3 becomes 0.
  for (const auto& [found, kept] : {std::pair(4, 2), {2, 2}, {1, 1}, {-3, 0}}) {
    // With a stored word the controller would keep that word instead of taking the one from the
    // new list.
    Preferences::Delete("Morvik_Word");  // an earlier release has found the letters
    LetterCollectionController::SetLetterCount(found);
    words_.words = {"NEW"};
    words_.PrepareForNewLevel();
    EXPECT_EQ(LetterCollectionController::LetterCount(), kept);
    // The next letter is the one after those kept: for 2 it is W, for 0 it is N.
    EXPECT_EQ(words_.CurrentLetter(), std::string(1, "NEW"[kept]));
  }
}

TEST_F(Collections, WithoutWordsThereAreNoLetters) {
  words_.words.clear();
  words_.PrepareForNewLevel();
  // Collecting without a word must do nothing, so the count stays at 0.
  words_.LetterCollected(1);
  EXPECT_EQ(words_.CurrentLetter(), "");
  EXPECT_EQ(words_.CurrentLetters(), 0);
  words_.words = {"", "HI"};
  words_.PrepareForNewLevel();
  EXPECT_EQ(words_.CurrentLetter(), "H") << "an empty word must be skipped, since it could never be completed";
}

TEST_F(Collections, KeysCountWhenTheirLevelIsWonAndStayWithoutAChestRoom) {
  ChestRoomKeysManager& keys = AddObject("Keys").Add<ChestRoomKeysManager>();
  keys.ComputeKeyCollected(8);
  ChestRoomKeysManager::DiscardPendingKeys();
  // The key was discarded before, so this commit has nothing to add.
  keys.CommitPendingKeys();
  EXPECT_EQ(keys.CurrentKeys(), 0);
  // Three levels bring a key each. The check at the start of each round shows that two keys are
  // not yet enough.
  for (int level = 8; level < 11; ++level) {
    EXPECT_FALSE(keys.CanOpenChestRoom());
    keys.ComputeKeyCollected(level);
    keys.CommitPendingKeys();
  }
  EXPECT_TRUE(keys.CanOpenChestRoom());
  int closed = 0;
  keys.TryOpenChestRoom([&closed] { ++closed; });  // no popup can open here: the game continues, and the keys stay
  EXPECT_EQ(closed, 1);
  EXPECT_TRUE(keys.CanOpenChestRoom());
}

TEST_F(Collections, ACollectedKeyDisappears) {
  GameObject& object = AddObject("Key");
  ChestRoomKey& key = object.Add<ChestRoomKey>();
  const Ref<GameObject> look = object.AddChild("Look");
  key.model = look->Place();
  Run(0.1);
  // The look of the key is hidden within 0.3 seconds and destroyed a second later. The Ref then
  // tests as false, which is how the last check sees it.
  EXPECT_TRUE(key.TryCollect());
  Run(0.3);
  EXPECT_FALSE(look->IsActive()) << "only the sparks of the key may still be visible";
  Run(1);
  EXPECT_FALSE(look);
}

// The strip of three keys appears when a key is collected and hides after about three seconds: it
// is still there at 2.9 and gone at 3.1.
TEST_F(Collections, TheKeysAreShownBrieflyAfterAKeyIsCollected) {
  ChestRoomKeysManager& keys = AddObject("Keys").Add<ChestRoomKeysManager>();
  GameObject& object = AddObject("Canvas");
  object.SetActive(false);
  KeyCanvas& canvas = object.Add<KeyCanvas>();
  canvas.root = AddObject("Strip");
  for (int i = 0; i < 3; ++i) {
    // Each place in the strip has two objects, one for a missing key and one for a found key, and
    // exactly one of them may be active.
    canvas.disabledKeys.push_back(AddObject("No key"));
    canvas.enableKeys.push_back(AddObject("Key"));
  }
  // The canvas must work from events and timers alone, with its own updates switched off.
  canvas.SetEnabled(false);  // it needs no frames
  object.SetActive(true);
  EXPECT_FALSE(canvas.root->IsActive());
  // One key is only collected and the other also computed for a level. Together they fill the
  // first two places, though neither is committed.
  keys.KeyCollected();
  keys.ComputeKeyCollected(8);
  Run(2.9);
  EXPECT_TRUE(canvas.root->IsActive());
  for (std::size_t i = 0; i < 3; ++i) {
    EXPECT_EQ(canvas.enableKeys[i]->IsActive(), i < 2);
    EXPECT_EQ(canvas.disabledKeys[i]->IsActive(), i >= 2);
  }
  Run(0.2);
  EXPECT_FALSE(canvas.root->IsActive());
  keys.KeyCollected();
  EXPECT_TRUE(canvas.root->IsActive());
  canvas.SuspendForLevelTransition();
  EXPECT_FALSE(canvas.root->IsActive()) << "a lost level's key does not count in the next level";
  // Pending keys are static and would otherwise be carried into the next test.
  ChestRoomKeysManager::DiscardPendingKeys();
}

// ---- hunt ----

class Hunt : public Collections {
 protected:
  // A stored level of 20 is past the unlock level of 15, so only the date decides whether a hunt
  // runs, unless a test changes the level or the config.
  Hunt() { Preferences::Set("currentMaxLevel", 20); }
  // Completes the current word of the hunt directly, without collecting its letters. The second
  // call repeats the same index and must be refused, as the hunt has already moved on. A failed
  // ASSERT_TRUE leaves this helper but not the test.
  static void SpellWord() {
    const auto word = SeasonalWordHunt::TryGetCurrentWord();
    ASSERT_TRUE(word);
    EXPECT_TRUE(SeasonalWordHunt::AdvanceWord(word->eventKey, word->index, false));
    EXPECT_FALSE(SeasonalWordHunt::AdvanceWord(word->eventKey, word->index, false));  // only once
  }
  // Lasts as long as the test. Inner overrides replace it for the length of their own block.
  const ConfigOverride<VTL_SeasonalSkinEvents> on_{{.isEnabled = true, .unlockLevel = 15}};
};

// Dates run through one stored state in this order, including a clock that is set back. A hunt
// starts at 06:00 and not at midnight, and it also ends at that hour. The hunt at New Year keeps
// the key of the year in which it began.
TEST_F(Hunt, FollowsTheCalendar) {
  struct Day {
    const char* date;
    const char* season;  // season of the running hunt
  };
  for (const Day& day : {Day{"2026-10-31 05:59:00", ""}, Day{"2026-10-31 06:00:00", "Halloween_2026"},
                         Day{"2026-10-30 22:00:00", ""}, Day{"2026-10-31 08:00:00", "Halloween_2026"},  // set back
                         Day{"2026-11-07 05:59:00", "Halloween_2026"}, Day{"2026-11-08 10:00:00", ""},
                         Day{"2026-11-28 06:01:00", "Thanksgiving_2026"}, Day{"2027-01-01 05:00:00", "Christmas_2026"},
                         Day{"2027-01-02 10:00:00", ""}}) {
    Date::Pretend(Date::Parse(day.date));
    const auto word = SeasonalWordHunt::TryGetCurrentWord();
    // No running hunt is written as an empty season in the table.
    EXPECT_EQ(word ? word->eventKey : "", day.season) << day.date;
  }
}

TEST_F(Hunt, NeverStartsWithTheKeyOfLastYear) {
  // Each reading of the clock returns the current value and moves on by a second, so the first is
  // 05:59:59 and the second 06:00:00. The season thus starts in the middle of a query, which must
  // not mix an answer from before with one from after.
  SeasonalWordHunt::Now = [now = Date::Parse("2026-10-31 05:59:59")]() mutable {
    return std::exchange(now, now.AddSeconds(1));
  };
  SeasonalWordHunt::IsVisible();
  // Puts back the clock that the test has replaced, since Now is static.
  SeasonalWordHunt::ResetDependencies();
  EXPECT_NE(Preferences::GetText(SeasonalWordHunt::KeyEventKey), "Halloween_2025");
}

TEST_F(Hunt, StartsAtItsUnlockLevel) {
  Date::Pretend(Date::Parse("2026-11-01 10:00:00"));
  // The stored level counts from 0, so 13 is the fourteenth level and too early, while 14 is the
  // fifteenth and reaches the unlock level.
  Preferences::Set("currentMaxLevel", 13);
  EXPECT_FALSE(SeasonalWordHunt::IsInProgress());
  Preferences::Set("currentMaxLevel", 14);
  EXPECT_TRUE(SeasonalWordHunt::IsInProgress());
  words_.PrepareForNewLevel();
  EXPECT_EQ(words_.CurrentWord(), SeasonalWordHunt::Words().front());
}

TEST_F(Hunt, LettersOfThePlainWordAreKeptForAfterTheSeason) {
  Date::Pretend(Date::Parse("2026-10-01 10:00:00"));
  // The second call to PrepareForNewLevel moves on to the next letter, so that checks after a win
  // see what is to be found next.
  const auto win = [this](int level) {
    words_.PrepareForNewLevel();
    words_.LetterCollected(level);
    LetterCollectionController::CommitPendingLetter();
    words_.PrepareForNewLevel();
  };
  win(21);
  EXPECT_EQ(words_.CurrentLetter(), "I");
  Date::Pretend(Date::Parse("2026-11-01 10:00:00"));
  EXPECT_TRUE(SeasonalWordHunt::IsInProgress());
  // During the hunt a won letter goes to the hunt's word, and the letter already found for HI
  // stays untouched.
  win(22);
  EXPECT_EQ(SeasonalWordHunt::CollectedLetters(), 1);
  // This letter belongs to the hunt. The season is over when the level is won, and the letter must
  // not slip into the plain word, which still waits for its I.
  words_.LetterCollected(23);
  Date::Pretend(Date::Parse("2026-11-20 10:00:00"));  // the season ends during a level
  LetterCollectionController::CommitPendingLetter();
  words_.PrepareForNewLevel();
  EXPECT_EQ(words_.CurrentLetter(), "I");
}

// Switches between two seasons and back. Each must find its own word and letters again, while the
// ordinary word keeps its one letter throughout.
TEST_F(Hunt, LettersAreKeptWhileAnotherSeasonReplacesTheHunt) {
  LetterCollectionController::SetLetterCount(1);  // of the ordinary word
  Date::Pretend(Date::Parse("2026-11-01 10:00:00"));
  SpellWord();
  // While a hunt runs this sets the hunt's letters, here two of Halloween's second word. The
  // ordinary count is read with PlainLetters.
  LetterCollectionController::SetLetterCount(2);
  Date::Pretend(Date::Parse("2026-11-29 10:00:00"));
  EXPECT_TRUE(SeasonalWordHunt::IsInProgress());
  EXPECT_EQ(SeasonalWordHunt::CollectedLetters(), 0);
  SpellWord();  // the next one has four letters
  LetterCollectionController::SetLetterCount(3);
  Date::Pretend(Date::Parse("2026-11-01 10:00:00"));
  EXPECT_EQ(SeasonalWordHunt::TryGetCurrentWord()->index, 1);
  EXPECT_EQ(SeasonalWordHunt::CollectedLetters(), 2);
  // Completes Halloween's second word, so its two letters are used up. The later return to
  // Halloween must therefore show 0.
  SpellWord();
  Date::Pretend(Date::Parse("2026-11-29 10:00:00"));
  EXPECT_TRUE(SeasonalWordHunt::IsInProgress());
  // The three letters of Thanksgiving's second word have survived the visit to Halloween.
  EXPECT_EQ(SeasonalWordHunt::CollectedLetters(), 3);
  Date::Pretend(Date::Parse("2026-11-01 10:00:00"));
  EXPECT_TRUE(SeasonalWordHunt::IsInProgress());
  EXPECT_EQ(SeasonalWordHunt::CollectedLetters(), 0) << "the letters belong to a completed word";
  EXPECT_EQ(SeasonalWordHunt::PlainLetters(), 1);
}

// The number of letters in a save means the plain word. Neither merging nor replacing a save may
// touch the letters of the hunt that runs here.
TEST_F(Hunt, AnotherPhonesSaveChangesOnlyThePlainWord) {
  Date::Pretend(Date::Parse("2026-11-01 10:00:00"));
  EXPECT_TRUE(SeasonalWordHunt::IsInProgress());
  LetterCollectionController::SetLetterCount(2);
  SaveData::Collections().RefreshFromPlayerPrefs();
  // The two letters were set during the hunt, so the save must not count them as letters of the
  // plain word.
  EXPECT_EQ(SaveData::Collections().TotalLetters, 0);
  CollectionsData other;
  // This save says nothing about hunts, only that the plain word has one letter.
  other.ReadJson(R"({"_lastUpdateTime":9000000000,"TotalLetters":1})");
  SaveData::Collections().MergeWith(&other);
  SaveData::Collections().WriteToPlayerPrefs();
  EXPECT_EQ(SeasonalWordHunt::CollectedLetters(), 2);
  EXPECT_EQ(SeasonalWordHunt::PlainLetters(), 1);

  // Replacing takes the number as it is, up to 3 as well as down to 0, while the hunt keeps its 2
  // letters.
  for (const int letters : {3, 0}) {  // like the next program start
    other.TotalLetters = letters;
    SaveData::Replace(other);
    EXPECT_EQ(SeasonalWordHunt::CollectedLetters(), 2);
    EXPECT_EQ(SeasonalWordHunt::PlainLetters(), letters);
  }
}

TEST_F(Hunt, TakesOverTheWordsCompletedOnAnotherPhone) {
  Date::Pretend(Date::Parse("2026-11-01 10:00:00"));
  LetterCollectionController::SetLetterCount(1);  // of the ordinary word
  SpellWord();
  LetterCollectionController::SetLetterCount(2);
  // The numbers are tried in rising order on the same state, which starts with one completed word
  // and two letters of the second.
  const int all = static_cast<int>(SeasonalWordHunt::Words().size());
  for (const int found : {0, 1, 3, all}) {
    CollectionsData other;
    other.HuntWords = Format("Halloween_2026:{}", found);
    SaveData::Collections().RefreshFromPlayerPrefs();
    SaveData::Collections().MergeWith(&other);
    SaveData::Collections().WriteToPlayerPrefs();
    EXPECT_EQ(SeasonalWordHunt::IsInProgress(), found < all);
    // The higher number of words wins, so a phone that is behind (0) cannot take away the word
    // completed here.
    EXPECT_EQ(SeasonalWordHunt::CompletedWords(), std::max(found, 1));
    // For 0 and 1 the current word stays and keeps its 2 letters. With 3 the hunt jumps ahead to a
    // word without letters. When all words are done no hunt runs, and the count is that of the
    // ordinary word, 1.
    EXPECT_EQ(SeasonalWordHunt::CollectedLetters(), found < 2 ? 2 : found < all ? 0 : 1) << found;
  }
  EXPECT_TRUE(SeasonalWordHunt::HasPendingPrize()) << "the prize must wait here, since the other phone may be lost";
  SeasonalWordHunt::ClaimPendingPrize();
  // Another query after the claim must not bring the prize back from the stored number of words.
  SeasonalWordHunt::IsVisible();
  EXPECT_FALSE(SeasonalWordHunt::HasPendingPrize());
}

// A phone on which the player has found one letter of the ordinary word, all of BAT and OWL, and two of MOON.
class HuntOnTwoPhones : public Hunt {
 protected:
  // Spells two words directly and then wins two levels, so that the letters of MOON take the same
  // path as in the game.
  void BeginWithTwoLettersOfMoon() {
    BeginOnNewPhone();
    LetterCollectionController::SetLetterCount(1);
    SpellWord();
    SpellWord();
    for (const int level : {21, 22}) {
      words_.PrepareForNewLevel();
      words_.LetterCollected(level);
      LetterCollectionController::CommitPendingLetter();
    }
  }
  // Clears the preferences and the save together, since either could bring progress back into the
  // other. The date is set to the season again because some cases move it.
  static void BeginOnNewPhone() {
    Preferences::DeleteAll();
    SaveData::DeleteAll();
    Preferences::Set("currentMaxLevel", 20);
    Date::Pretend(Date::Parse(season));
  }
  // Returns "MOON 2" for two letters of MOON.
  static std::string Found() {
    const auto word = SeasonalWordHunt::TryGetCurrentWord();
    return word ? Format("{} {}", word->word, SeasonalWordHunt::CollectedLetters()) : "no hunt";
  }
  // The first date lies in the Halloween season and the second after its end.
  static constexpr const char *season = "2026-11-01 10:00:00", *afterwards = "2026-11-20 10:00:00";
};

TEST_F(HuntOnTwoPhones, TheLettersOfBothPhonesAreMerged) {
  struct Case {
    const char *there, *merged;
  };
  // Each merge is tried with hunts running and with hunts disabled. The result must be the same
  // once hunts are enabled again.
  for (const bool rests : {false, true}) {
    // "Halloween_2026:2" means two completed words, and "Halloween_2026 2:1" one letter of the
    // word with index 2, which is MOON. For the same word the higher number counts, with at most 3
    // of MOON's four letters. A phone with more words brings its own word and letters, one with
    // fewer changes nothing, and another season does not matter here.
    for (const auto& [there, merged] : {
             Case{"", "MOON 2"},  // an earlier release
             {"Halloween_2026:2,Halloween_2026 2:1", "MOON 2"},
             {"Halloween_2026:2,Halloween_2026 2:3", "MOON 3"},
             {"Halloween_2026:2,Halloween_2026 2:5", "MOON 3"},  // a release with a longer word
             {"Halloween_2026:1,Halloween_2026 1:2", "MOON 2"},
             {"Halloween_2026:3", "CANDY 0"},
             {"Halloween_2026:3,Halloween_2026 3:4", "CANDY 4"},
             {"Thanksgiving_2026:2,Thanksgiving_2026 2:3", "MOON 2"},
         }) {
      SCOPED_TRACE(Format("{} {}", there, rests));
      BeginWithTwoLettersOfMoon();
      {
        // Ends with the inner block, so Found is asked with hunts enabled in both passes.
        const ConfigOverride<VTL_SeasonalSkinEvents> tuning{{.isEnabled = !rests, .unlockLevel = 15}};
        EXPECT_EQ(SeasonalWordHunt::IsInProgress(), !rests);
        CollectionsData other;
        other.HuntWords = there;
        SaveData::Collections().RefreshFromPlayerPrefs();
        SaveData::Collections().MergeWith(&other);
        SaveData::Collections().WriteToPlayerPrefs();
        EXPECT_EQ(SeasonalWordHunt::IsInProgress(), !rests);
        EXPECT_EQ(SeasonalWordHunt::PlainLetters(), 1);
      }
      EXPECT_EQ(Found(), merged);
      EXPECT_EQ(SeasonalWordHunt::PlainLetters(), 1);
    }
  }
}

// Sends the save from a phone with two letters of MOON to an empty one. The letters must arrive
// whatever state the hunt was in when the save was written.
TEST_F(HuntOnTwoPhones, LettersReachANewPhone) {
  struct Case {
    const char* what;
    std::function<void()> before;  // what happens before the old phone sends the save
  };
  // Leaves only the number of completed words, as an earlier release stores it. The two letters of
  // MOON must then be recovered from the other preferences.
  const auto forgetShared = [] { Preferences::Set(PlayerPrefsKeys::WORD_HUNT_FOUND, std::string("Halloween_2026:2")); };
  for (const auto& [what, before] : {
           Case{"during the season", [] {}},
           {"while hunts are disabled",
            [] {
              const ConfigOverride<VTL_SeasonalSkinEvents> off{{.isEnabled = false}};
              EXPECT_FALSE(SeasonalWordHunt::IsInProgress());
            }},
           {"after the season",
            [] {
              Date::Pretend(Date::Parse(afterwards));
              EXPECT_FALSE(SeasonalWordHunt::IsInProgress());
            }},
           {"found by an earlier release",
            [&] {
              forgetShared();
              EXPECT_TRUE(SeasonalWordHunt::IsInProgress());
            }},
           {"found by an earlier release before hunts were disabled",
            [&] {
              const ConfigOverride<VTL_SeasonalSkinEvents> off{{.isEnabled = false}};
              // The hunt is put to rest by this query before the shared text is shortened, so the
              // letters have to be found among those of a resting hunt.
              EXPECT_FALSE(SeasonalWordHunt::IsInProgress());
              forgetShared();
              EXPECT_FALSE(SeasonalWordHunt::IsInProgress());
            }},
           {"found by an earlier release before another season",
            [&] {
              Date::Pretend(Date::Parse("2026-11-29 10:00:00"));
              // Starting Thanksgiving puts Halloween's letters aside. They are then written in the
              // earlier form, and the return to Halloween has to pick them up.
              EXPECT_TRUE(SeasonalWordHunt::IsInProgress());
              forgetShared();
              Preferences::Set("VTL_SeasonalWordHunt_LettersOfSeasons", std::string("Halloween_2026 2:2"));
              Date::Pretend(Date::Parse(season));
              EXPECT_TRUE(SeasonalWordHunt::IsInProgress());
            }},
       }) {
    SCOPED_TRACE(what);
    BeginWithTwoLettersOfMoon();
    before();
    // Collects the state of the old phone. This must come before BeginOnNewPhone, which deletes
    // everything.
    SaveData::Collections().RefreshFromPlayerPrefs();
    CollectionsData sent;
    // Goes through text as a real transfer would, so a field missing from the JSON would be
    // noticed.
    sent.ReadJson(SaveData::Collections().Json());
    BeginOnNewPhone();
    SaveData::Replace(sent);
    EXPECT_EQ(Found(), "MOON 2");
    EXPECT_EQ(SeasonalWordHunt::PlainLetters(), 1);
  }
}

TEST_F(Hunt, WhileDisabledThePlainWordContinues) {
  // Six letters are enough to win five levels without completing the word.
  words_.words = {"WINNER"};
  const auto win = [this](int level) {
    words_.PrepareForNewLevel();
    words_.LetterCollected(level);
    LetterCollectionController::CommitPendingLetter();
    words_.PrepareForNewLevel();
  };
  Date::Pretend(Date::Parse("2026-11-01 10:00:00"));
  win(21);
  // The letter that the hunt wants next. It must be the same after all the interruptions.
  const std::string hunted = words_.CurrentLetter();
  // Wins a level while the hunt rests. Letters then count for WINNER, one per level from 22 on, so
  // level 25 gives 25 - 21 = 4.
  const auto goOn = [&](int level) {
    win(level);
    EXPECT_EQ(words_.CurrentWord(), "WINNER");
    EXPECT_EQ(SeasonalWordHunt::CollectedLetters(), level - 21);
  };
  {
    const ConfigOverride<VTL_SeasonalSkinEvents> off{{.isEnabled = false}};
    goOn(22);
  }
  Date::Pretend(Date::Parse("2026-10-20 10:00:00"));  // the clock is set back
  goOn(23);
  Date::Pretend(Date::Parse("1970-01-01 10:00:00"));  // after an empty battery
  goOn(24);
  // A clock that runs ahead must not end the hunt for good, since the right date may come back.
  Date::Pretend(Date::Parse("2026-11-20 10:00:00"));  // the clock is ahead, beyond the season
  goOn(25);
  Date::Pretend(Date::Parse("2026-11-02 10:00:00"));
  words_.PrepareForNewLevel();
  EXPECT_EQ(words_.CurrentWord(), SeasonalWordHunt::Words().front());
  EXPECT_EQ(words_.CurrentLetter(), hunted);
  {
    // Switching off letters altogether also stops the hunt, but it must not lose the hunt's one
    // letter.
    const ConfigOverride<KWZLetterCollectionConfig> off{{.LetterCollection = false}};
    EXPECT_FALSE(SeasonalWordHunt::IsInProgress());
  }
  EXPECT_TRUE(SeasonalWordHunt::IsInProgress());
  EXPECT_EQ(SeasonalWordHunt::CollectedLetters(), 1);
  {
    const ConfigOverride<VTL_SeasonalSkinEvents> off{{.isEnabled = false}};
    words_.PrepareForNewLevel();
    // The hunt was already resting when its season ended. The plain word goes on with its four
    // letters, so the fifth letter of WINNER, E, is next.
    Date::Pretend(Date::Parse("2026-11-20 10:00:00"));  // the season ends meanwhile
    words_.PrepareForNewLevel();
  }
  EXPECT_EQ(words_.CurrentLetter(), "E");
}

TEST_F(Hunt, DoesNotReplaceAWordChosenByATester) {
  Date::Pretend(Date::Parse("2026-11-01 10:00:00"));
  EXPECT_TRUE(SeasonalWordHunt::IsInProgress());
  words_.debug = true;
  // Selects the word with index 1, which is YES. It takes precedence over the running hunt, whose
  // letters stay at 0.
  words_.debugLevel = 1;
  std::string seen;
  for (int level = 21; level <= 23; ++level) {
    words_.PrepareForNewLevel();
    seen += words_.CurrentLetter();
    words_.LetterCollected(level);
    EXPECT_EQ(words_.complete, level == 23);
    LetterCollectionController::CommitPendingLetter();
  }
  EXPECT_EQ(seen, "YES");
  EXPECT_EQ(SeasonalWordHunt::CollectedLetters(), 0);
}

// The second letter of HI is collected ten minutes before the hunt can begin and won after it has
// begun. It must complete HI and not count for the hunt.
TEST_F(Hunt, ALetterOfThePlainWordCountsIfTheSeasonStartsInItsLevel) {
  for (const bool hasHuntBegun : {false, true}) {  // a query has started the hunt before the win
    // The second pass needs the same start as the first, without letters or a hunt.
    Preferences::DeleteAll();
    Preferences::Set("currentMaxLevel", 20);
    Date::Pretend(Date::Parse("2026-10-31 05:50:00"));
    for (const int level : {21, 22}) {
      words_.PrepareForNewLevel();
      words_.LetterCollected(level);
      if (level == 22) Date::Pretend(Date::Parse("2026-10-31 06:01:00"));
      // In the second pass the hunt begins while the letter is still pending, so the commit cannot
      // decide by the present state alone.
      if (hasHuntBegun) SeasonalWordHunt::IsInProgress();
      LetterCollectionController::CommitPendingLetter();
    }
    words_.PrepareForNewLevel();
    EXPECT_EQ(words_.CurrentWord(), SeasonalWordHunt::Words().front());
    EXPECT_EQ(SeasonalWordHunt::CollectedLetters(), 0);
    Date::Pretend(Date::Parse("2026-11-20 10:00:00"));
    words_.PrepareForNewLevel();
    // After the season the plain word is the one after HI, which proves that the letter was
    // counted where it was found.
    EXPECT_EQ(words_.CurrentWord(), "YES") << "the first word was already completed and paid";
  }
}

TEST_F(Hunt, ANewSeasonStartsOnceDespiteANestedQuery) {
  Date::Pretend(Date::Parse("2026-10-01 10:00:00"));
  words_.LetterCollected(21);
  LetterCollectionController::CommitPendingLetter();
  Date::Pretend(Date::Parse("2026-11-01 10:00:00"));
  EXPECT_TRUE(SeasonalWordHunt::IsInProgress());

  int begun = 0;
  // Counts how often the start of a hunt is reported.
  SeasonalWordHunt::Track = [&begun](const std::string& event, const sdk::Properties&) {
    begun += event == "word_hunt_started" ? 1 : 0;
  };
  // The listener asks about the hunt while the hunt is still announcing its change. That nested
  // query must not start the season a second time.
  SeasonalWordHunt::Changed.Add(&words_, [] { SeasonalWordHunt::IsInProgress(); });
  Date::Pretend(Date::Parse("2026-11-29 10:00:00"));  // the first visit since the season
  EXPECT_TRUE(SeasonalWordHunt::IsInProgress());
  // The replaced Track refers to the local begun, so it must be gone before the test ends.
  SeasonalWordHunt::ResetDependencies();
  EXPECT_EQ(begun, 1);
  EXPECT_EQ(SeasonalWordHunt::PlainLetters(), 1);
}

TEST_F(Hunt, TheLastWordWinsOnePrizeThatCanBeClaimedAfterTheSeason) {
  Date::Pretend(Date::Parse("2026-11-01 10:00:00"));
  EXPECT_TRUE(SeasonalWordHunt::IsInProgress());
  const int coins = CurrencyManager::GetCurrency();
  while (SeasonalWordHunt::IsInProgress()) SpellWord();
  EXPECT_TRUE(SeasonalWordHunt::IsCompleted());
  Date::Pretend(Date::Parse("2026-11-20 10:00:00"));
  EXPECT_FALSE(SeasonalWordHunt::IsVisible());
  EXPECT_TRUE(SeasonalWordHunt::HasPendingPrize());
  EXPECT_TRUE(SeasonalWordHunt::ClaimPendingPrize());
  EXPECT_FALSE(SeasonalWordHunt::ClaimPendingPrize());
  // Two claims were made but only one prize was paid.
  EXPECT_EQ(CurrencyManager::GetCurrency(), coins + SeasonalWordHuntData::Load().grandPrizeCoins);
}

TEST_F(Hunt, AChestOpenedOnAnotherPhoneIsNotOpenedAgain) {
  const int prize = SeasonalWordHuntData::Load().grandPrizeCoins;
  int season = 0;
  for (const auto& [day, type] : {std::pair("2026-11-01 10:00:00", VortelEventType::Halloween),
                                  std::pair("2026-11-29 10:00:00", VortelEventType::Thanksgiving)}) {
    Date::Pretend(Date::Parse(day));
    while (SeasonalWordHunt::IsInProgress()) SpellWord();
    // Unclaimed prizes add up: one prize is waiting after the first season and two after the
    // second.
    EXPECT_EQ(SeasonalWordHunt::TryGetPendingPrize()->coins, ++season * prize);
    // The save brings the ball from the other phone.
    const int ball = SeasonalWordHuntData::Load().Get(type)->skinId;
    // The second ball is now owned although its prize is still waiting here, which means that its
    // chest was opened elsewhere. Only the first prize may be left to claim.
    if (season == 2) Preferences::Set(SeasonalWordHunt::SkinUnlockedKey(ball), 1);
  }
  const auto left = SeasonalWordHunt::ClaimPendingPrize();
  ASSERT_TRUE(left) << "the first prize is still in its chest";
  EXPECT_EQ(left->coins, prize);

  // A year later, the player owns the ball from the beginning: the chest contains the coins.
  Date::Pretend(Date::Parse("2027-11-29 10:00:00"));
  while (SeasonalWordHunt::IsInProgress()) SpellWord();
  // Here the ball was already owned when the hunt was won, so owning it says nothing about the
  // chest, and the coins must be paid.
  ASSERT_TRUE(SeasonalWordHunt::HasPendingPrize());
  EXPECT_EQ(SeasonalWordHunt::ClaimPendingPrize()->coins, prize);
}

TEST_F(Hunt, TheLastLetterCountsIfTheSeasonEndsBeforeItsLevelIsWon) {
  Date::Pretend(Date::Parse("2026-11-07 05:59:00"));
  EXPECT_TRUE(SeasonalWordHunt::IsInProgress());
  while (SeasonalWordHunt::CompletedWords() < static_cast<int>(SeasonalWordHunt::Words().size()) - 1) SpellWord();
  words_.PrepareForNewLevel();
  // All words but the last are done, and the last lacks a single letter, which the next line
  // collects.
  LetterCollectionController::SetLetterCount(words_.LettersNeededToOpen() - 1);
  words_.LetterCollected(21);
  Date::Pretend(Date::Parse("2026-11-07 06:10:00"));
  // This query notices the end of the season before the win is committed. The pending letter must
  // still complete the hunt.
  EXPECT_FALSE(SeasonalWordHunt::IsVisible());
  LetterCollectionController::CommitPendingLetter();
  EXPECT_TRUE(SeasonalWordHunt::HasPendingPrize());
}

TEST_F(Hunt, AnUnclaimedPrizeIsKeptWhenTheNextOneIsWon) {
  std::vector<int> balls;
  // Unlocking is replaced by a list, so that the test sees which balls are given and in which
  // order.
  SeasonalWordHunt::UnlockSkin = [&balls](int skin) { balls.push_back(skin); };
  const int coins = CurrencyManager::GetCurrency(), prize = SeasonalWordHuntData::Load().grandPrizeCoins;
  for (const char* day : {"2026-11-01 10:00:00", "2026-11-29 10:00:00"}) {
    Date::Pretend(Date::Parse(day));
    while (SeasonalWordHunt::IsInProgress()) SpellWord();
  }
  // A single claim hands out both waiting prizes: twice the coins, and the balls in the order in
  // which they were won.
  EXPECT_TRUE(SeasonalWordHunt::ClaimPendingPrize());
  SeasonalWordHunt::ResetDependencies();
  EXPECT_EQ(CurrencyManager::GetCurrency(), coins + 2 * prize);
  EXPECT_EQ(balls, (std::vector{SeasonalWordHuntData::Load().Get(VortelEventType::Halloween)->skinId,
                                SeasonalWordHuntData::Load().Get(VortelEventType::Thanksgiving)->skinId}));
}

TEST_F(Hunt, AVideoSkipsOnlyItsOwnWordAndOnlyOnce) {
  Date::Pretend(Date::Parse("2026-11-01 10:00:00"));
  std::vector<std::function<void(bool)>> videos;
  SeasonalWordHunt::IsVideoReady = [] { return true; };
  // Keeps the answer functions, so that the test decides when each video ends and can answer one
  // twice.
  SeasonalWordHunt::ShowVideo = [&videos](std::function<void(bool)> answered, const std::string&) {
    videos.push_back(std::move(answered));
  };
  std::vector<bool> results;
  const auto skip = [&results] { return SeasonalWordHunt::TrySkip([&](bool done) { results.push_back(done); }); };
  EXPECT_TRUE(skip());
  // A video is already running, so a second one must not start.
  EXPECT_FALSE(skip());
  videos[0](false);
  EXPECT_TRUE(skip());
  // The first video has had its answer. If this one counted, the word would be skipped before the
  // second video has ended.
  videos[0](true);  // answers a second time, during another video
  EXPECT_EQ(SeasonalWordHunt::CompletedWords(), 0);
  videos[1](true);
  SeasonalWordHunt::ResetDependencies();
  EXPECT_EQ(SeasonalWordHunt::CompletedWords(), 1);
  // One result per video: the first failed, the second succeeded, and the repeated answer reported
  // nothing.
  EXPECT_EQ(results, (std::vector{false, true}));
}

TEST_F(Hunt, AWordCountsOnlyInItsSeasonExceptForAStartedVideo) {
  Date::Pretend(Date::Parse("2026-11-07 05:59:00"));
  const auto word = SeasonalWordHunt::TryGetCurrentWord();
  ASSERT_TRUE(word);
  std::function<void(bool)> video;
  SeasonalWordHunt::IsVideoReady = [] { return true; };
  SeasonalWordHunt::ShowVideo = [&video](std::function<void(bool)> answered, const std::string&) { video = answered; };
  EXPECT_TRUE(SeasonalWordHunt::TrySkip({}));
  Date::Pretend(Date::Parse("2026-11-08 10:00:00"));
  // The season is over, so the word can no longer be completed directly.
  EXPECT_FALSE(SeasonalWordHunt::AdvanceWord(word->eventKey, word->index, true));
  // The video was started a minute before the season's end, so its answer still counts for the
  // word it was started for.
  video(true);
  SeasonalWordHunt::ResetDependencies();
  EXPECT_EQ(SeasonalWordHunt::CompletedWords(), 1);
  // The next word has index 1 and no video of its own, so it stays closed.
  EXPECT_FALSE(SeasonalWordHunt::AdvanceWord(word->eventKey, 1, true));
  EXPECT_EQ(SeasonalWordHunt::CompletedWords(), 1);
}

TEST_F(Hunt, ReportsWordNumbersToAnalytics) {
  Date::Pretend(Date::Parse("2026-10-31 08:00:00"));
  // Keeps the last values reported for each event.
  std::map<std::string, sdk::Properties> told;
  SeasonalWordHunt::Track = [&told](const std::string& event, const sdk::Properties& values) { told[event] = values; };
  SpellWord();
  SeasonalWordHunt::ResetDependencies();
  EXPECT_EQ(told["word_hunt_started"]["words_total"], sdk::Value(6));
  // Word numbers count from 1 in the report, while the index of the same word is 0.
  EXPECT_EQ(told["word_hunt_word_completed"]["word_number"], sdk::Value(1));
}

TEST_F(Hunt, ColoursTheFoundLetters) {
  SeasonalWordHuntPopupView& view = AddObject("Popup").Add<SeasonalWordHuntPopupView>();
  // One letter is found, and the É must be coloured as a whole although it has two bytes.
  EXPECT_EQ(view.ColorWord("ÉL", 1), "<color=#4CC23AFF>É</color><color=#FFFFFFFF>L</color>");
  view.missingColor = Color::Black.WithAlpha(0.5f);
  // Half opacity becomes 80 in hexadecimal, since 0.5 * 255 rounds to 128. With no letter found
  // there must be no empty colour tag in front.
  EXPECT_EQ(view.ColorWord("A", 0), "<color=#00000080>A</color>");
}

TEST_F(Hunt, ATapShowsTheWholeTutorialImmediately) {
  Rect& screen = AddObject("Canvas").Add<Canvas>().Area();
  SeasonalWordHuntTutorialView& view = screen.Object().Add<SeasonalWordHuntTutorialView>();
  view.closeButton = screen.AddChild<Button>("Close", Layout::Fill());
  view.continuePrompt = screen.AddChild<Group>("Prompt", {});
  Group& text = screen.AddChild<Group>("Text", {});
  Transform& image = screen.AddPanel("Picture", {}).Place();
  view.steps = {{image, text}};
  const auto request = std::make_shared<PopupHandle>();
  view.Initialize();
  view.Prepare(request);
  // None of the three values is negative, so a sum of 0 means that all of them are hidden.
  EXPECT_EQ(text.Alpha() + view.continuePrompt->Alpha() + image.Scale().x, 0);
  view.Open(request);
  Run(0.2);
  // The tap comes 0.2 seconds into the animation and must finish the step at once, without waiting
  // for another frame.
  view.closeButton->Clicked.Raise();
  EXPECT_EQ(text.Alpha(), 1);
  EXPECT_EQ(image.Scale().x, 1);
  Run(0.8);
  EXPECT_NEAR(view.continuePrompt->Alpha(), view.pulseMinAlpha, 0.05) << "the prompt must pulse";
}

TEST_F(Hunt, ThePrizePreviewBobsAroundItsPlace) {
  // The preview looks up its ball by name, so an empty template is registered for it.
  Templates().Add("Bobbing ball", [](GameObject&) {});
  Picture& picture =
      AddObject("Canvas").Add<Canvas>().Area().AddChild<Picture>("Ball", Layout::Center({200, 200}, {30, 40}));
  SeasonalSkinPreview& preview = picture.Object().Add<SeasonalSkinPreview>();
  preview.target = picture;
  // Checks along the way that the picture moves only up and down: x must stay at 30.
  const auto heightAfter = [&picture](double seconds) {
    Run(seconds);
    EXPECT_EQ(picture.Area().Position().x, 30);
    return picture.Area().Position().y;
  };
  preview.Show(Template::Named("Bobbing ball"));
  // The picture rests at a height of 40, and after 0.6 seconds it is 12.5 above that.
  EXPECT_NEAR(heightAfter(0.6), 52.5, 0.1);
  // The height of the movement can change while the preview runs. At 0 the picture stands at its
  // place, and a negative value moves it below 40 at a time when a positive one would lift it.
  preview.bobHeight = 0;
  EXPECT_NEAR(heightAfter(0.1), 40, 0.1);
  preview.bobHeight = -0.25f;
  EXPECT_LT(heightAfter(0.1), 39);
  // Clearing must put the picture back at its place and not leave it where the movement happened
  // to be.
  preview.Clear();
  EXPECT_NEAR(heightAfter(0.1), 40, 0.1);
}

TEST_F(Hunt, TheSeasonButtonDoesNothingWhileDisabled) {
  Rect& place = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Season", Layout::Fill());
  place.Object().SetActive(false);
  SeasonalEventButton& event = place.Object().Add<SeasonalEventButton>();
  event.button = place.AddChild<Button>("Button", Layout::Fill());
  event.content = place.AddPanel("Content", Layout::Fill()).Object();
  place.Object().SetActive(true);
  for (const bool isOn : {true, false}) {
    event.SetEnabled(isOn);
    // The content is shown again before each pass, so the check tells whether the button has
    // hidden it. An enabled button does so within 1.1 seconds, and a disabled one leaves it alone.
    event.content->SetActive(true);
    Run(1.1);
    EXPECT_EQ(event.content->IsActive(), !isOn) << "an enabled event without a season must hide its content";
  }
}

// The two largest units are shown and the rest is dropped, such as the 59 seconds after 3 days and
// 4 hours. Minutes and seconds in second place take two digits, and hours do not: 307 seconds are
// 5 * 60 + 7, so "5m 07s".
TEST(SeasonalWordHunt, FormatsTheRemainingTime) {
  EXPECT_EQ(SeasonalWordHunt::FormatRemaining(3 * 86400 + 4 * 3600 + 59), "3d 4h");
  EXPECT_EQ(SeasonalWordHunt::FormatRemaining(3600 + 5 * 60), "1h 05m");
  EXPECT_EQ(SeasonalWordHunt::FormatRemaining(307), "5m 07s");
}

}  // namespace
}  // namespace game
