/*
 * Checks a race of the player against computer rivals, from the offer to the paid prize. Some
 * tests drive a Race directly, one Tick per second; others add a RaceModeManager to a scene and
 * let Run pass the time. Both sides meet in the stored preferences: a win or a save on one Race
 * object is seen by the next Race::Load, so many tests change one object and check a freshly
 * loaded one. A manager expects LevelWon, then PrepareForNewLevel, then CompleteLevelPreparation,
 * and results appear after the last step.
 */
#include "base/DeviceClock.h"
#include "base/Text.h"
#include "base/Time.h"
#include "engine/audio/Sound.h"
#include "engine/platform/Clock.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/common/config/Config.h"
#include "game/common/config/RaceConfigs.h"
#include "game/common/config/SoundConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/races/Race.h"
#include "game/home/races/RaceModeManager.h"
#include "game/home/races/RaceModePopupEnd.h"
#include "game/home/races/RaceModePopupStart.h"
#include "game/home/races/RaceModeUIDuringGameplay.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/namesandphotos/PlayerProfileView.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/lives/ReviveManager.h"
#include "game/save/CurrencyManager.h"
#include "game/save/SaveData.h"
#include "game/save/sections/CollectionsData.h"
#include "game/save/sections/LeagueData.h"
#include "game/save/sections/MissionsData.h"
#include "game/save/sections/OnboardingData.h"
#include "game/save/sections/ProfileData.h"
#include "game/save/sections/ProgressData.h"
#include "game/save/sections/RaceData.h"
#include "game/save/sections/SkinsData.h"
#include "game/save/sections/StatsData.h"
#include "game/save/sections/WalletData.h"
#include "tests/game/common/helpers/KitTest.h"
#include "tests/game/run/adverts/AdNetwork.h"

namespace game {
namespace {
using Keys = PlayerPrefsKeys;
using testing::ElementsAre;

// Gives the tests equal rivals who need exactly 10 seconds per level, so expected times and ranks
// can be worked out by hand.
class RaceRun : public KitTest {
 protected:
  // Without this mark the first race would count as the free try, whose rivals take 11 seconds per
  // level instead of 10.
  RaceRun() { Preferences::Set(Keys::RACE_DID_FREE_TRY, 1); }
  static Race Begin() { return Race::Begin(12, PlayerProfileGenerator::GetRandomProfiles(Race::RacerCount)); }
  static std::vector<int> Ranks(const Race& race) {
    std::vector<int> ranks;
    for (const Race::Racer& racer : race.racers) ranks.push_back(racer.rank);
    return ranks;
  }
  // Returns the index of a rival once for each level that this rival finishes, in order of time. A
  // rival who finishes two levels is therefore listed twice.
  static std::vector<int> Tick(Race& race, int seconds) {
    std::vector<int> winners;
    for (int i = 0; i < seconds; ++i) race.Tick([&](int racer) { winners.push_back(racer); });
    return winners;
  }

  // Equal limits leave no room for chance: each rival gets 10 seconds. A test may lay its own
  // override over this one for a shorter scope.
  const ConfigOverride<KWZRaceModeRemoteConfig> rivals_{
      {.RaceModeRacersMinTimePerLevel = 10, .RaceModeRacersMaxTimePerLevel = 10}};
};

TEST_F(RaceRun, RivalsFinishLevelsInTheirOwnTime) {
  Race race = Begin();
  // Both values must change, because the time left in the current level is counted separately from
  // the time that later levels take.
  race.racers[2].timePerLevel = race.racers[2].levelTimeRemaining = 4;
  // With 4 seconds per level, rival 2 finishes levels at seconds 4 and 8. The others finish their
  // first at second 10.
  EXPECT_THAT(Tick(race, 9), ElementsAre(2, 2));
  EXPECT_THAT(Tick(race, 1), ElementsAre(0, 1, 3));
  EXPECT_EQ(race.GetRacerProgress(2), 2);
  Tick(race, 30);
  // After 40 seconds in all, rival 2 has been done since second 16 and is first. The other three
  // finish in the same second and get ranks 2, 3 and 4 in the order of their indexes.
  EXPECT_THAT(Ranks(race), ElementsAre(2, 3, 1, 4));
  // The flag follows one tick after the last rival finishes, so it is still unset at second 40.
  EXPECT_FALSE(race.allRacersFinished);
  Tick(race, 1);  // all racers have finished
  EXPECT_TRUE(race.allRacersFinished);

  for (int level = 0; level < 4; ++level) race.WinLevel();
  // All four rivals are ranked already, which leaves the fifth place for the player.
  EXPECT_EQ(race.playerRank, 5);
  EXPECT_FALSE(race.IsPlayerOnPodium());
}

TEST_F(RaceRun, UnfinishedRivalsRankBehindThePlayer) {
  Race race = Begin();
  // With one level left, rivals 1 and 3 finish at second 10 and take ranks 1 and 2 before the
  // player wins anything.
  race.racers[1].levelRemaining = race.racers[3].levelRemaining = 1;
  Tick(race, 10);
  for (int level = 0; level < 4; ++level) {
    EXPECT_TRUE(Race::IsInProgress());
    race.WinLevel();
  }
  // The player's fourth win ends the race and takes rank 3. Rivals 0 and 2, who still have three
  // levels to go, are then ranked behind as 4 and 5.
  EXPECT_EQ(race.playerRank, 3);
  EXPECT_THAT(Ranks(race), ElementsAre(4, 1, 5, 2));
  EXPECT_FALSE(Race::IsInProgress());
  // A finished race stays over until End is called, which leaves time to show the result and pay
  // the prize.
  EXPECT_TRUE(Race::IsOver());
  Race::End();
  EXPECT_FALSE(Race::IsOver());
}

TEST_F(RaceRun, IsTheSameAfterARestart) {
  Race race = Begin();
  race.WinLevel();
  // Thirteen seconds are one level of 10 plus 3 seconds of the next one, so 3 of 4 levels and 7
  // seconds remain.
  Tick(race, 13);
  // Ticks change the object in memory; the rivals' state has to be saved before another Race can
  // load it.
  race.SaveRacerDatas();
  const Race loaded = Race::Load();
  EXPECT_EQ(loaded.GetPlayerProgress(), 1);
  for (std::size_t i = 0; i < race.racers.size(); ++i) {
    const Race::Racer &before = race.racers[i], &after = loaded.racers[i];
    EXPECT_EQ(after.levelRemaining, 3);
    EXPECT_EQ(after.levelTimeRemaining, 7);
    EXPECT_EQ(after.profile.Name, before.profile.Name);
    EXPECT_EQ(after.profile.Country, before.profile.Country);
    EXPECT_EQ(after.profile.Picture, before.profile.Picture);
  }
}

TEST_F(RaceRun, MissingRivalNamesAreReplaced) {
  const Race race = Begin();
  Preferences::Delete("racersDatas_2_Name");
  Preferences::Set("racersDatas_0_CountryCode", std::string("fr"));
  const Race loaded = Race::Load();
  for (const Race::Racer& racer : loaded.racers) EXPECT_NE(racer.profile.Name, "");
  // Two loads must agree on the replacement, or a rival would change names during a race.
  EXPECT_EQ(Race::Load().racers[2].profile.Name, loaded.racers[2].profile.Name);
  // The stored country code is lower case and must still lead to the right flag.
  EXPECT_EQ(loaded.racers[0].profile.Flag(), "flags/fr");
}

TEST_F(RaceRun, TheFirstRaceIsEasier) {
  // This also removes the mark that the fixture has set, so the next race is the free try.
  // Beginning it uses the try up, and the second race is back at 10 seconds.
  Preferences::DeleteAll();
  EXPECT_EQ(Begin().racers[0].timePerLevel, 11);
  EXPECT_EQ(Begin().racers[0].timePerLevel, 10);
}

TEST_F(RaceRun, PaysItsPrizeOnce) {
  Race race = Begin();
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  Run(0.01);
  const int before = CurrencyManager::GetCurrency();
  EXPECT_FALSE(manager.TryClaimResultReward(400, false)) << "a race that still runs pays no prize";
  // The wins are made on a separate Race object. The manager must notice them through the stored
  // state, although it was created while the race was still running.
  for (int level = 0; level < 4; ++level) race.WinLevel();
  EXPECT_TRUE(manager.TryClaimResultReward(400, false));
  // The first claim ends the race, so a second one is refused even with a doubled amount. The
  // balance below proves that exactly 400 coins were paid.
  EXPECT_FALSE(manager.TryClaimResultReward(800, true));
  EXPECT_EQ(CurrencyManager::GetCurrency(), before + 400);
  // Claiming also clears the stored rivals, so nothing of the old race is left for a later one.
  EXPECT_FALSE(Preferences::Has("racersDatas_0_Name"));
  EXPECT_EQ(Race::NextLevelToAsk(), 27);
}

TEST_F(RaceRun, IsReportedToTheGamesAnalyticsProvider) {
  const LogCapture log;
  AddObject("Analytics").Add<VortelAnalyticsManager>().providers = {sdk::MorvikTevla::AnalyticsProvider::GameAnalytics};
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  Run(0.01);
  // No offer was shown before this click, so the manager itself has to find rivals for the race.
  manager.PlayClicked();
  EXPECT_NE(manager.race.racers[0].profile.Name, "") << "a race that was started without an offer must have rivals";
  // A new race replaces the one begun by the click and gives the test an object on which it can
  // win levels.
  Race race = Begin();
  for (int level = 0; level < 4; ++level) race.WinLevel();
  EXPECT_TRUE(manager.TryClaimResultReward(400, false));
  for (const char* event : {"RaceStarted", "RaceFinished"}) {
    // The provider is not initialized in this test, so the line about the queued event is the
    // proof that the event reached it.
    EXPECT_TRUE(log.Has(Format("GameAnalytics is not initialized, event {} is queued", event)));
  }
}

TEST_F(RaceRun, IsOfferedAndPaidInASceneWithoutPopups) {
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  GameObject &offer = AddObject("Offer"), &result = AddObject("Result");
  // The views are hidden before their popups are added, as in a scene where they wait for the
  // manager to show them.
  for (GameObject* view : {&offer, &result}) view->SetActive(false);
  RaceModePopupStart& start = offer.Add<RaceModePopupStart>();
  start.playFree = offer.AddChild("Start").Add<Button>();
  start.playWithVideo = offer.AddChild("Start with video").Add<Button>();
  start.ui_raceLevelText = offer.AddChild("Goal").Add<Label>();
  start.player = offer.AddChild("You").Add<PlayerProfileView>();
  manager.raceStartPopup = start;
  RaceModePopupEnd& end = result.Add<RaceModePopupEnd>();
  end.coinText = result.AddChild("Coins").Add<Label>();
  end.multiplyButton = result.AddChild("Double").Add<Button>();
  end.multiplyButton->Object().SetActive(false);  // hidden in the scene
  end.continueButton = result.AddChild("Claim").Add<Button>();
  end.alwaysFlies = true;  // no coins can fly here
  manager.endPopupPodium = end;
  Run(0.01);

  manager.ShowStartPopup();
  EXPECT_TRUE(manager.GetPopupStatus());
  manager.CloseStartPopup();
  EXPECT_FALSE(offer.IsActive());
  // Both steps belong to the gap between two levels. After either of them, neither the offer nor a
  // direct start may work.
  for (const auto step : {&RaceModeManager::SuspendForLevelTransition, &RaceModeManager::PrepareForNewLevel}) {
    (manager.*step)();
    manager.ShowStartPopup();
    manager.PlayRaceClicked(false);
    EXPECT_FALSE(manager.GetPopupStatus() || Race::IsInProgress()) << "no race may start between two levels";
  }
  // This call ends the gap, and the same offer and click now begin a race.
  manager.CompleteLevelPreparation();
  manager.ShowStartPopup();
  manager.PlayClicked();
  EXPECT_FALSE(manager.GetPopupStatus());
  EXPECT_TRUE(Race::IsInProgress());

  for (int level = 0; level < 4; ++level) {
    manager.LevelWon();
    manager.PrepareForNewLevel();
    // The result has to wait for the end of the preparation, also after the fourth win, and must
    // not appear while a level is being exchanged.
    EXPECT_FALSE(result.IsActive());
    manager.CompleteLevelPreparation();
  }
  EXPECT_TRUE(result.IsActive());
  // Showing the result must not bring back a button that the scene itself has hidden.
  EXPECT_FALSE(end.multiplyButton->Object().IsActive());
  const int before = CurrencyManager::GetCurrency();
  end.ContinueClicked();
  EXPECT_EQ(CurrencyManager::GetCurrency(), before + RaceRules::Get().coinReward);
  EXPECT_FALSE(result.IsActive());
}

// The preference still describes the previous level.
TEST_F(RaceRun, IsOfferedRightAfterAnOlderLevel) {
  const ConfigOverride<KWZRaceModeRemoteConfig> fromTheFirstLevelOn{{.RaceModeAskStart = 1}};
  Preferences::Set(Keys::VORTEL_ALREADY_PLAYED_LEVEL, 1);
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  GameObject& offer = AddObject("Offer");
  offer.SetActive(false);
  manager.raceStartPopup = offer.Add<RaceModePopupStart>();
  Run(0.01);
  // Nothing here calls ShowStartPopup: the manager makes the offer on its own when it starts.
  EXPECT_TRUE(manager.GetPopupStatus());
}

TEST_F(RaceRun, ThatCostsAVideoIsOfferedOnlyWhenAVideoIsLoaded) {
  const ConfigOverride<KWZRaceModeRemoteConfig> paid{{.FreeRaceMode = false, .RaceModeAskStart = 1}};
  auto network = std::make_unique<AdNetwork>();
  // The reference stays valid after the move below, because moving a unique_ptr hands over the
  // object without relocating it. The test can thus change the ad's state later.
  bool& isLoaded = network->loaded;
  isLoaded = false;
  sdk::MorvikAds::Initialize(std::move(network), true);
  AddObject("Adverts").Add<VortelAdsManager>();
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  GameObject& offer = AddObject("Offer");
  offer.SetActive(false);
  manager.raceStartPopup = offer.Add<RaceModePopupStart>();
  Run(0.01);
  EXPECT_FALSE(manager.GetPopupStatus());
  isLoaded = true;
  // The offer that was left out is not lost: the manager checks again when the next level has been
  // prepared.
  manager.PrepareForNewLevel();
  manager.CompleteLevelPreparation();
  EXPECT_TRUE(manager.GetPopupStatus());
}

// Creates a figure in the active scene. The Rect comes first, so that the figure has a position
// from which a podium can move it.
Ref<PlayerProfileView> AddFigure(const char* name, Vec2 position = {}) {
  GameObject& object = Scenes::Active().AddObject(name);
  object.Add<Rect>().SetPosition(position);
  return object.Add<PlayerProfileView>();
}

TEST_F(RaceRun, IsOfferedAndPaidByScreensWithMissingParts) {
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  manager.raceStartPopup = AddObject("Offer").Add<RaceModePopupStart>();
  RaceModePopupEnd& end = AddObject("Podium").Add<RaceModePopupEnd>();
  // The three places exist but are empty references, and there are no views for rivals. The popup
  // must show and pay the result all the same.
  end.placeParent.resize(3);
  end.playerView = AddFigure("You");  // not on the podium
  end.coinText = AddObject("Coins").Add<Label>();
  manager.endPopupPodium = end;
  Run(0.01);
  manager.ShowStartPopup();
  manager.PlayClicked();
  for (int level = 0; level < 4; ++level) {
    manager.LevelWon();
    manager.PrepareForNewLevel();
    manager.CompleteLevelPreparation();
  }
  Run(1.2);  // together with the winner's sound
  // No rival can finish four levels in this short time, so the player is first and gets the front
  // entry of the prizes per rank.
  EXPECT_EQ(end.coinText->Text(), std::to_string(RaceRules::Get().coinPerRank.front()));
  const int before = CurrencyManager::GetCurrency();
  end.ContinueClicked();
  EXPECT_EQ(CurrencyManager::GetCurrency(), before + RaceRules::Get().coinPerRank.front());
  EXPECT_FALSE(end.Object().IsActive());
}

TEST_F(RaceRun, ARankWithoutAPrizeShowsNoPodium) {
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  RaceModePopupEnd& end = AddObject("Podium").Add<RaceModePopupEnd>();
  // Two places mean that ranks 1 and 2 can stand on the podium, while rank 3 has no place.
  end.placeParent = {AddObject("First").Add<Rect>(), AddObject("Second").Add<Rect>()};
  end.playerView = AddFigure("You");
  end.racersView = {AddFigure("Rival")};
  SagaMapSoundManager& sounds = AddObject("Sounds").Add<SagaMapSoundManager>();
  Sound& sound = sounds.Object().AddChild("Winner").Add<Sound>();
  sounds.soundsList0 = {{.soundEffectType = end.winSound, .soundAudioSource = sound}};
  manager.race.racers[0].rank = 1;
  for (const int rank : {2, 3}) {
    manager.race.playerRank = rank;
    // The pitch serves as a marker: playing the win sound sets it back to 1, so a value of 2 would
    // show that the sound was not played.
    sound.SetPitch(2);
    end.Show(manager);
    Run(0.02);
    EXPECT_EQ(sound.Pitch(), 1) << "a winner must hear the win sound";
    // For rank 2 both figures are visible. For rank 3 the player has no place, and the rival's
    // figure is hidden too, although this rival is first.
    EXPECT_EQ(end.playerView->Object().IsActive(), rank == 2);
    EXPECT_EQ(end.racersView[0]->Object().IsActive(), rank == 2);
  }
}

TEST_F(RaceRun, APodiumNeedsOnlyAsManyFiguresAsItShows) {
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  for (const std::size_t figures : {2U, 4U}) {
    RaceModePopupEnd& end = AddObject("Podium").Add<RaceModePopupEnd>();
    for (int i = 0; i < 3; ++i) end.placeParent.push_back(AddObject("Place").Add<Rect>());
    // The figures start away from the origin, so the position check below can tell whether they
    // were really moved onto their places.
    for (std::size_t i = 0; i < figures; ++i) end.racersView.push_back(AddFigure("Rival", {300, 200}));
    manager.race.playerRank = 2;
    // Rivals 2 and 3 are the ones on the podium. With two figures their indexes lie beyond the end
    // of the list, so figures cannot be picked by rival index.
    manager.race.racers[2].rank = 3;
    manager.race.racers[3].rank = 1;
    end.Show(manager);
    for (const std::size_t place : {0U, 2U}) {
      // A place holds the rank one above its index: place 0 belongs to rival 3, place 2 to rival
      // 2, and place 1 in between to the player.
      const Ref<PlayerProfileView> rival = end.placeParent[place]->Object().FindBelow<PlayerProfileView>();
      ASSERT_TRUE(rival) << "place " << place + 1 << " is empty on a podium with " << figures << " figures";
      EXPECT_EQ(rival->Get<Rect>()->Position(), Vec2());
    }
  }
}

TEST_F(RaceRun, AVideoThatEndsAfterItsResultClosedDoublesNothing) {
  auto network = std::make_unique<AdNetwork>();
  // The network keeps the callback of each requested video. Calling the latest with true stands
  // for a video that was watched to its end.
  const std::vector<std::function<void(bool)>>& videos = network->shown;
  sdk::MorvikAds::Initialize(std::move(network), true);
  AddObject("Adverts").Add<VortelAdsManager>();
  Race race = Begin();
  for (int level = 0; level < 4; ++level) race.WinLevel();
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  GameObject& podium = AddObject("Podium");
  podium.SetActive(false);
  RaceModePopupEnd& end = podium.Add<RaceModePopupEnd>();
  manager.endPopupPodium = end;
  Run(0.1);
  end.DoubleRewardClicked();
  ASSERT_EQ(videos.size(), 1u);
  // This closes the result while its video is still running. The late success must neither pay nor
  // end the race, so the race is still over and unclaimed.
  manager.PrepareForNewLevel();
  videos.back()(true);
  Run(0.1);
  EXPECT_TRUE(Race::IsOver());
  manager.CompleteLevelPreparation();
  EXPECT_TRUE(podium.IsActive()) << "the unanswered result must appear again";

  end.DoubleRewardClicked();
  ASSERT_EQ(videos.size(), 2u);
  // The popup is visible again when the second video ends, so checking visibility alone would not
  // be enough: the video belongs to the earlier showing.
  for (const bool shown : {false, true}) podium.SetActive(shown);  // hidden by another screen
  videos.back()(true);
  Run(0.1);
  EXPECT_TRUE(Race::IsOver());
  // An ignored video must not block the normal claim, which pays the prize, ends the race and
  // closes the popup.
  end.ContinueClicked();
  EXPECT_FALSE(Race::IsOver() || podium.IsActive())
      << "the player must get the prize, although the video was interrupted";
  sdk::MorvikAds::Close();
}

TEST_F(RaceRun, TheResultAndADoubledPrizePlayHaptics) {
  const ConfigOverride variants(HapticsV1Config{.IsEnabled = true});  // these haptics have no variants
  auto network = std::make_unique<AdNetwork>();
  // Bound before the network is moved away; the callbacks remain reachable through it while the
  // ads service owns the network.
  const std::vector<std::function<void(bool)>>& videos = network->shown;
  sdk::MorvikAds::Initialize(std::move(network), true);
  AddObject("Adverts").Add<VortelAdsManager>();
  AddObject("Haptics").Add<HapticController>();
  TapticManager::SetHapticsEnabled(true);
  std::vector<HapticPreset> felt;
  const Subscription listener = HapticController::Played.Add([&](HapticPreset preset) { felt.push_back(preset); });
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  RaceModePopupEnd& end = AddObject("Result").Add<RaceModePopupEnd>();
  Run(0.1);
  end.Show(manager);
  Run(0.1);
  end.DoubleRewardClicked();
  ASSERT_EQ(videos.size(), 1u);
  videos.back()(true);
  Run(0.1);
  // Light comes from showing the result, Medium from the doubled prize. The order matters as much
  // as the presets.
  EXPECT_THAT(felt, ElementsAre(HapticPreset::Light, HapticPreset::Medium));
  // The listener writes to a local vector, so it must be gone before this test returns.
  HapticController::Played.Remove(listener);
  sdk::MorvikAds::Close();
}

TEST_F(RaceRun, TheRaceBarReturnsInTheNextLevelUnlessTheSceneHidesIt) {
  for (const bool isThere : {true, false}) {
    GameObject& place = AddObject("Place");
    place.SetActive(isThere);
    RaceModeUIDuringGameplay& bar = place.Add<RaceModeUIDuringGameplay>();
    Run(0.01);
    // Both bars are hidden at this point. Only what the bar has remembered from the scene's start
    // can tell whether it should return.
    place.SetActive(false);  // the level is over
    bar.PrepareForNewLevel();
    EXPECT_EQ(place.IsActive(), isThere);
  }
}

TEST_F(RaceRun, PausesWhileRacesAreDisabled) {
  Begin();
  const ConfigOverride<KWZRaceModeRemoteConfig> off{{.RaceMode = false}};
  AddObject("Race").Add<RaceModeManager>();
  // Twelve seconds are longer than one level, so a race that was not paused would show progress 1
  // for the first rival.
  Run(12);
  EXPECT_TRUE(Race::IsInProgress());
  EXPECT_EQ(Race::Load().GetRacerProgress(0), 0);
}

TEST_F(RaceRun, StaysPausedWhenThePlayerRevivesAndWinsWhileDisabled) {
  Begin();
  const ConfigOverride<KWZRaceModeRemoteConfig> off{{.RaceMode = false}};
  ReviveManager& revives = AddObject("Revive").Add<ReviveManager>();
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  Run(0.1);
  // A revival and a won level are two moments at which a paused race could start again by mistake.
  // All stored values must be the same as at the beginning.
  revives.OnRevive.Raise();
  Run(3);
  manager.LevelWon();
  const Race kept = Race::Load();
  EXPECT_FALSE(kept.allRacersFinished);
  EXPECT_EQ(kept.racers[0].levelTimeRemaining, 10);
  EXPECT_EQ(kept.racers[0].levelRemaining, 4);
  EXPECT_EQ(kept.playerLevelRemaining, 4);
}

TEST_F(RaceRun, IsKeptWhenRacesAreEnabledAgainDuringALevel) {
  Begin();
  ReviveManager& revives = AddObject("Revive").Add<ReviveManager>();
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  {
    // The override ends with this block, so races are disabled when the manager starts and enabled
    // for the rest of the level.
    const ConfigOverride<KWZRaceModeRemoteConfig> off{{.RaceMode = false}};
    Run(0.1);
  }
  revives.OnRevive.Raise();
  Run(3.5);
  // Destroying the manager stores its race. Whole seconds count: of the 3.5 seconds after the
  // revival 3 are used, which leaves 7 of 10.
  manager.Object().Destroy();
  const Race kept = Race::Load();
  EXPECT_FALSE(kept.allRacersFinished);
  EXPECT_EQ(kept.racers[0].levelTimeRemaining, 7);
  EXPECT_EQ(kept.racers[0].levelRemaining, 4);
}

TEST_F(RaceRun, CountsTheLevelDuringWhichRacesAreEnabledAgain) {
  Begin();
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  Run(2.5);
  manager.PrepareForNewLevel();
  Race onMap = Race::Load();
  // Stands for time that passes outside the manager. Fifteen seconds are enough for each rival to
  // finish a level, and the manager must load this state instead of saving its older copy over it.
  Tick(onMap, 15);
  onMap.SaveRacerDatas();
  {
    const ConfigOverride<KWZRaceModeRemoteConfig> off{{.RaceMode = false}};
    manager.CompleteLevelPreparation();
  }
  // Races were disabled when the level was prepared but are enabled when it is won, and the win
  // must count.
  manager.LevelWon();
  EXPECT_EQ(Race::Load().GetPlayerProgress(), 1);
  EXPECT_EQ(Race::Load().GetRacerProgress(0), 1)
      << "levels that a rival won while the player was on the map must count";
}

TEST_F(RaceRun, PaysItsPrizeWhileRacesAreDisabled) {
  Race race = Begin();
  for (int level = 0; level < 4; ++level) race.WinLevel();
  const ConfigOverride<KWZRaceModeRemoteConfig> off{{.RaceMode = false}};
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  Run(0.01);
  EXPECT_EQ(manager.race.playerRank, 1);  // as shown on the podium
  // Disabling races stops new progress, not the payment. After the claim the manager's race is
  // reset, so its rank returns to 0.
  manager.TryClaimResultReward(400, false);
  EXPECT_EQ(manager.race.playerRank, 0);
}

TEST_F(RaceRun, ContinuesWhileTheScreenRests) {
  Begin();
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  Run(0.5);
  // The clock jumps without any frames. Together with the 0.6 seconds of Run that makes 12 whole
  // seconds: one level of 10, then 2 of the next, which leaves 8.
  Clock::StandStill(12);
  Run(0.1);
  EXPECT_EQ(manager.race.GetRacerProgress(0), 1);
  EXPECT_EQ(manager.race.racers[0].levelTimeRemaining, 8);
}

TEST_F(RaceRun, ContinuesWhereItWasAfterItsSceneEnds) {
  Begin();
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  // Four whole seconds have been counted; the half second is not part of the stored value, so 10 -
  // 4 = 6 remain.
  Run(4.5);
  manager.Object().Destroy();
  EXPECT_EQ(Race::Load().racers[0].levelTimeRemaining, 6);
}

TEST_F(RaceRun, StoresNothingAfterThePlayersDataWasDeleted) {
  Begin();
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  Run(2);
  Preferences::DeleteAll();  // like a deleted account
  // Destroying normally saves the race. Here that would write the deleted data back, so nothing
  // may be stored.
  manager.Object().Destroy();
  EXPECT_FALSE(Preferences::Has("racersDatas_0_LevelRemaining"));
}

TEST_F(RaceRun, DamagedNumbersAreBroughtIntoRange) {
  Begin();
  // A level time of zero is replaced by the configured 10 seconds.
  Preferences::Set("racersDatas_0_TimePerLevel", 0);
  // Too many remaining levels are cut to the race's four, which means progress 0. The negative
  // count below becomes 0, which means a finished rival with progress 4.
  Preferences::Set("racersDatas_1_LevelRemaining", 70000);
  Preferences::Set("racersDatas_2_LevelRemaining", -3);
  Preferences::Set("racersDatas_3_LevelTimeRemaining", 1 << 30);
  Preferences::Set(Keys::RACE_PLAYER_LEVEL_REMAINING, 70000);
  // The largest int leaves no room for counting upwards. The rank must still end outside the
  // podium after the four wins below.
  Preferences::Set(Keys::RACE_CURRENT_RANK, std::numeric_limits<int>::max());
  Race loaded = Race::Load();
  EXPECT_EQ(loaded.racers[0].timePerLevel, 10);
  EXPECT_EQ(loaded.GetRacerProgress(1), 0);
  EXPECT_EQ(loaded.GetRacerProgress(2), 4);
  EXPECT_EQ(loaded.racers[3].levelTimeRemaining, 10);
  EXPECT_EQ(loaded.GetPlayerProgress(), 0);
  for (int level = 0; level < 4; ++level) loaded.WinLevel();
  EXPECT_FALSE(loaded.IsPlayerOnPodium());
}

TEST_F(RaceRun, PausesDuringLevelsThatDoNotCount) {
  // NORMAL is the counterexample: the same 12 seconds that change nothing in the other types
  // finish one level there.
  for (const LevelType type : {LevelType::MISSION, LevelType::ASRM, LevelType::BOSS, LevelType::NORMAL}) {
    SCOPED_TRACE(static_cast<int>(type));
    Begin();
    LevelChoice::Choose(type);
    RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
    Run(12);
    EXPECT_EQ(manager.race.GetRacerProgress(0), type == LevelType::NORMAL ? 1 : 0);
    // Each pass begins a new race with its own manager, so the old one has to go before the next
    // pass.
    manager.Object().Destroy();
    Run(0.01);
  }
}

TEST_F(RaceRun, CountsTheWinOfALevelOnce) {
  Begin();
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  Run(0.01);
  // The second call reports the same level again and must be ignored. Preparing a new level makes
  // the manager ready to count the next win.
  for (int i = 0; i < 2; ++i) manager.LevelWon();
  EXPECT_EQ(Race::Load().GetPlayerProgress(), 1);
  manager.PrepareForNewLevel();
  manager.CompleteLevelPreparation();
  manager.LevelWon();
  EXPECT_EQ(Race::Load().GetPlayerProgress(), 2);
}

TEST_F(RaceRun, ShowsThePlayersCountryAsSoonAsItIsKnown) {
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  Run(0.01);
  Preferences::Set(Keys::VORTEL_LEADERBOARD_COUNTRY, "FR");
  // The manager made the player's profile before the country was stored, so it has to read the
  // profile again.
  manager.SetRacerDatasFromSave();
  EXPECT_EQ(manager.realPlayerProfile.Country->Code, "FR");
}

TEST_F(RaceRun, ASecondStartKeepsTheRunningOrFinishedRace) {
  Race race = Begin();
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  Run(0.01);
  race.WinLevel();
  // A new race would set the player's progress back to 0, so the stored 1 shows that the running
  // race was kept.
  manager.PlayClicked();
  EXPECT_EQ(Race::Load().GetPlayerProgress(), 1);
  for (int level = 1; level < 4; ++level) race.WinLevel();
  // Starting over a finished race would lose its unclaimed prize.
  manager.PlayClicked();
  EXPECT_TRUE(Race::IsOver());
}

TEST_F(RaceRun, CountsItsTenMinutesFromTheFirstKnownDate) {
  const Date known = Date::Parse("2026-03-01 10:00");
  // Sets the device's date together with the latest date the game has seen, 09:00. A device date
  // before that cannot be right, while 10:00 is accepted.
  const auto start = [&](Date device) {
    Date::Pretend(device);
    DeviceClock::GoOnFrom(known.AddSeconds(-3600));  // the latest moment that the game has seen
  };
  for (const char* begun : {"1970-01-01 00:05", "2026-02-01 10:00"}) {  // the second one: the system's build date
    SCOPED_TRACE(begun);
    start(Date::Parse(begun));
    Begin();
    EXPECT_FALSE(Race::IsTooOld());
    start(known);
    // Loading under a known date starts the ten minutes at 10:00. Measured from the date at which
    // the race was begun, it would be too old at once.
    Race::Load();
    EXPECT_FALSE(Race::IsTooOld());
    Date::Pretend(known.AddSeconds(601));
    Race::Load();
    EXPECT_TRUE(Race::IsTooOld());
    // Resets the latest seen date, so that it does not influence the next pass or a later test.
    DeviceClock::GoOnFrom({});
  }
}

TEST_F(RaceRun, EndsAfterTenMinutes) {
  const Date start = Date::Parse("2026-03-01 10:00");
  Date::Pretend(start);
  Race race = Begin();
  Date::Pretend(start.AddSeconds(600));
  // The limit itself still belongs to the race: 600 seconds are allowed, 601 are too many.
  EXPECT_FALSE(Race::IsTooOld());
  Date::Pretend(start.AddSeconds(601));
  EXPECT_TRUE(Race::IsTooOld());
  race.GiveUp(14);
  EXPECT_TRUE(Race::IsOver());  // the consolation prize can be claimed, also after a kill
  EXPECT_FALSE(Race::Load().IsPlayerOnPodium());
  // The next offer comes five levels after the level passed to GiveUp: 14 + 5 = 19.
  EXPECT_EQ(Race::NextLevelToAsk(), 19);
}

TEST_F(RaceRun, ThatRunsOutOfTimeInALevelEndsBeforeTheNextOne) {
  const Date start = Date::Parse("2026-03-01 10:00");
  Date::Pretend(start);
  Begin();
  RaceModeManager& manager = AddObject("Race").Add<RaceModeManager>();
  GameObject& result = AddObject("Result");
  result.SetActive(false);
  manager.endPopupNoPodium = result.Add<RaceModePopupEnd>();
  Run(0.1);
  Date::Pretend(start.AddSeconds(601));
  // The time is over during a level, and two seconds give the manager ample chance to react. It
  // must still hold the result back until the next level is prepared.
  Run(2);
  EXPECT_FALSE(result.IsActive()) << "the player is in a level";
  manager.PrepareForNewLevel();
  manager.CompleteLevelPreparation();
  EXPECT_TRUE(result.IsActive());
  EXPECT_TRUE(Race::HasTimedOut());
}

TEST_F(RaceRun, ARaceOnAnotherPhoneGoesOnWhileAPrizeWaitsHere) {
  const Date start = Date::Parse("2026-03-01 10:00");
  Date::Pretend(start);
  SaveData::Load();
  Race race = Begin();
  for (int level = 0; level < 4; ++level) race.WinLevel();
  SaveData::FlushLocal(true);
  RaceData there;
  // The other phone's race began an hour later and has two levels left, so its values differ
  // clearly from the race won here. Doubled braces are how Format writes a single one.
  ASSERT_TRUE(there.ReadJson(
      Format(R"({{"InProgress":true,"StartTimeUtc":{},"PlayerLevelRemaining":2}})", start.UnixSeconds() + 3600)));
  // Merges in the opposite direction, as the other phone would do with this phone's data. The copy
  // keeps the original for the next call, and the flush first brings the local state up to date.
  const auto isKept = [&there] {
    SaveData::FlushLocal(true);
    RaceData merged = there;
    merged.MergeWith(&SaveData::Race());
    return merged.InProgress && merged.PlayerLevelRemaining == 2;
  };
  SaveData::Race().MergeWith(&there);
  SaveData::CommitMerged(SaveData::Race());
  EXPECT_TRUE(isKept());
  // The merge has taken over the running race, yet this phone still reports its own finished race
  // until the prize is claimed.
  EXPECT_TRUE(Race::IsOver());
  Race::End();  // the player claims the prize
  EXPECT_TRUE(isKept());
  // With the local prize out of the way, the race from the other phone becomes the current one
  // here, with its two remaining levels.
  EXPECT_TRUE(Race::IsInProgress());
  EXPECT_EQ(Race::Load().playerLevelRemaining, 2);
  SaveData::Unload();
}

TEST_F(RaceRun, IsNotRefusedByAPlayerWhoAcceptedIt) {
  // Puts a race screen marked as refused in front of the run, the state in which accepting the
  // race must clear that mark.
  LevelBreak::beforeRun = {{LevelBreak::Screen::Race, 0, nullptr, "refused"}};
  Begin().GiveUp(14);
  Race::Refuse(19);
  // One refusal at 19 moves the next offer by five levels to 24.
  EXPECT_EQ(Race::NextLevelToAsk(), 24) << "the first refusal must not count as the second one";
  // The list is static and would otherwise reach into later tests.
  LevelBreak::beforeRun.clear();
}

TEST_F(RaceRun, ARivalWhoHasFinishedStaysFinishedOnAnotherPhone) {
  RaceData cloud;
  // The first rival has a rank but no remaining levels, the second has levels but no rank, and the
  // last two have neither.
  ASSERT_TRUE(cloud.ReadJson(R"({"InProgress":true,"StartTimeUtc":900,"PlayerLevelRemaining":2,"CurrentRank":1,)"
                             R"("Bots":[{"TimePerLevel":30,"Rank":1},{"LevelRemaining":1},{},{}]})"));
  cloud.WriteToPlayerPrefs();
  const Race race = Race::Load();
  // A rank without remaining levels means that the rival has finished. Without a rank, the same
  // gap must be filled with levels still to play.
  EXPECT_EQ(race.racers[0].levelRemaining, 0);
  EXPECT_EQ(race.racers[1].levelRemaining, 1);
  EXPECT_GT(race.racers[2].levelRemaining, 0) << "missing values of a rival must not make this rival a winner";
}

}  // namespace
}  // namespace game
