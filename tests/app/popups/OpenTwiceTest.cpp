// A popup must look the same each time it opens, however it was left before.
#include <gtest/gtest.h>

#include <functional>

#include "app/DrivenGame.h"
#include "app/Program.h"
#include "app/Seen.h"
#include "base/Random.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "game/accounts/cloudsave/AccountLoadingPopupData.h"
#include "game/accounts/linkanddelete/AccountMergePrompt.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/ballshop/CasualUIManager.h"
#include "game/home/bonusandbosslevels/ExoticLevelManager.h"
#include "game/home/leaderboard/DynamicLeaderboardController.h"
#include "game/home/leaderboard/DynamicLeaderboardScreen.h"
#include "game/home/leaderboard/SuccessView.h"
#include "game/home/leagues/LeagueTab.h"
#include "game/home/leagues/LeaguesManager.h"
#include "game/home/mapchests/TrophiesRoadManager.h"
#include "game/home/races/RaceModeManager.h"
#include "game/home/races/RaceModePopupEnd.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/run/boosters/BoosterMobView.h"
#include "game/run/boosters/BoostersManager.h"
#include "game/run/chestroom/ChestRoomKeysManager.h"
#include "game/run/finish/NewWinPanel.h"
#include "game/run/lives/ReviveManager.h"
#include "game/run/lives/ReviveViewSimple.h"
#include "game/run/missions/Mission.h"
#include "game/run/missions/MissionLevelEndScreen.h"
#include "game/run/missions/MissionLevelScreenManager.h"
#include "game/run/missions/MissionObjectiveScreen.h"
#include "game/run/missions/MissionReviveScreen.h"
#include "game/run/missions/MissionsDatas.h"
#include "game/run/missions/MissionsManager.h"
#include "game/run/missions/MissionsTab.h"
#include "scenes/Popups.h"
#include "tests/scenes/Looks.h"

namespace game {
namespace {

// Runs one game for the whole test. Open starts a popup under equal conditions, Watch records it
// and closes it again, and Close brings the game back to a state without popups, which the next
// opening needs.
class OpenTwice : public testing::Test {
 protected:
  // Starts with a player on the home screen who has seen all introductions.
  OpenTwice() {
    // The folder is chosen before anything is deleted or set, and all preferences are written
    // before the first frame runs.
    Files::SetPlayerFolder(testing::TempDir() + "twice");
    Preferences::DeleteAll();
    run_.date = Date::Parse("2026-11-01 10:00");  // during a season
    using Keys = PlayerPrefsKeys;
    for (const char* level : {Keys::VORTEL_CURRENT_MAX_LEVEL, Keys::VORTEL_CURRENT_MAX_OPENNED_CHEST,
                              Keys::EXOTIC_SHOWED_POPUP, "currentLevel"}) {
      Preferences::Set(level, 26);
    }
    for (const char* known : {Keys::MASTER_POPUP_SHOWED, Keys::MISSION_ONBOARDED, Keys::MISSION_TAB_ONBOARDED})
      Preferences::Set(known, 1);
    Preferences::Set(Keys::RACE_NEXT_TIME_TO_ASK, 999);
    // Waits at most 400 steps of 0.1 seconds, which is 40 seconds, and stops as soon as the
    // introduction can be seen. Close then removes it, so that it cannot cover the first popup of
    // the test.
    for (int i = 0; i < 400 && !app::FindSeen("Skip word"); ++i) run_.RunFrames(0.1);  // the hunt's introduction
    Close();
  }
  ~OpenTwice() override { run_.End(); }

  static PopupManager& Popups() { return *PopupManager::Instance(); }

  // Opens the popup with the same random numbers each time.
  void Open(const std::function<void()>& ask, double seconds) {
    // Both generators are set back before the popup is asked for, because it may draw numbers
    // while it is being built. Otherwise two openings could differ by chance alone.
    Random::Shared() = Random::OfDecoration() = Random(1);
    ask();
    run_.RunFrames(seconds);
  }
  void Close() {
    // Looks for the top popup again after each closing, since another one may lie below or appear
    // meanwhile. Each gets half a second to go away. The loop ends only when no popup is left.
    while (const std::shared_ptr<PopupHandle> top = Popups().Top()) {
      top->Close();
      run_.RunFrames(0.5);
    }
  }
  // Null if no popup is open. The pointer is not an owner, so ask again after frames have run
  // instead of keeping it.
  static GameObject* Top() { return Popups().Top() ? Popups().Top()->Instance->Root.Get() : nullptr; }
  // Records the popup while it appears, and afterwards.
  std::vector<scenes::Looks> Watch(const std::function<void()>& ask) {
    std::vector<scenes::Looks> looks;
    Open(ask, 0);
    // The waits add up: the looks are taken 0.2, 0.6, 1.2 and 4 seconds after the request. A
    // moment without a popup gives an empty entry, so there are always four and two recordings can
    // be compared one by one.
    for (const double seconds : {0.2, 0.4, 0.6, 2.8}) {
      run_.RunFrames(seconds);
      looks.push_back(Top() ? scenes::LooksOf(*Top()) : scenes::Looks());
    }
    Close();
    return looks;
  }

  app::DrivenGame run_{app::StartGame};
};

template <class Panel>
std::function<void()> Fill(Component& owner, const char* id, std::function<void(Panel&)> fill) {
  // Panel must be named by the caller, as it cannot be deduced from a lambda with an auto
  // parameter. The owner is kept by reference and has to live until the last opening.
  return [&owner, id, fill = std::move(fill)] { ScenePopupBindings::Show<Panel>(owner, id, fill); };
}

// Popups that need more than their name.
std::map<std::string, std::function<void()>> HowToOpen() {
  // The returned function keeps the data and can push it repeatedly. The test opens each popup
  // seven times: once for the first recording, then twice in each of three rounds.
  const auto push = [](const char* id, std::any data) {
    return [id, data = std::move(data)] { GamePopupRequests::Push(id, data); };
  };
  // The functions returned below outlive this call and hold these by reference. They have to refer
  // to objects that live on in the game; a local copy would be gone when a popup opens.
  MissionsManager& missions = *MissionsManager::Instance();
  Component& mission = *missions.GetMissionLevelScreenManager();
  const Mission& task = *missions.missionsDatas->GetMissionFromIndex(1);
  RaceModeManager& race = *RaceModeManager::Instance();
  const auto showRace = [&race](RaceModePopupEnd& popup) {
    race.race.playerRank = 2;
    // Leaves rank 2 free for the player: racer 0 gets rank 1, racer 1 gets rank 3, racer 2 gets
    // rank 4, and so on. No rank occurs twice.
    for (int i = 0; i < Race::RacerCount; ++i) race.race.racers[static_cast<std::size_t>(i)].rank = i == 0 ? 1 : i + 2;
    popup.Show(race);
  };
  const auto offer = [](const char* id) {
    // The manager is looked up when the popup opens, not when the table is made.
    return [id] { ScenePopupBindings::Show(*First<ExoticLevelManager>(), id); };
  };
  return {
      {"account-merge", push("account-merge", AccountMergePopupData{12, 30, Date::Parse("2026-02-01 10:00")})},
      {"account-replace-confirm", push("account-replace-confirm", std::string("Level 30 will be deleted."))},
      {"account-loading", push("account-loading", AccountLoadingPopupData{"Loading"})},
      {"win-flow", Fill<NewWinPanel>(*SuccessView::Instance(), "win-flow", [](auto& panel) { panel.Show(); })},
      {"bonus-level", offer("bonus-level")},
      {"boss-level", offer("boss-level")},
      {"revive", Fill<ReviveViewSimple>(*ReviveManager::Instance(), "revive",
                                        [](auto& panel) {
                                          ReviveManager::Instance()->RemainingRevives = 1;  // each offer uses up one
                                          Preferences::Set("ReviveWasOffered", 1);  // the first offer takes longer
                                          panel.Show();
                                        })},
      {"challenges", [] { First<MissionsTab>()->OpenMissionTab(); }},
      {"mission-objective",
       Fill<MissionObjectiveScreen>(mission, "mission-objective", [&](auto& screen) { screen.Show(task, 30); })},
      {"mission-end",
       Fill<MissionLevelEndScreen>(mission, "mission-end", [&](auto& screen) { screen.ShowEndScreen(task, 12, 30); })},
      {"mission-revive", Fill<MissionReviveScreen>(mission, "mission-revive",
                                                   [&](auto& screen) { screen.OpenReviveScreen(task, 12, 30); })},
      {"booster-selection",
       Fill<BoosterMobView>(*First<BoostersManager>(), "booster-selection", [](auto& view) { view.Show(true); })},
      {"trophy-chest", [] { First<TrophiesRoadManager>()->ShowChestPopup(); }},
      {"chest-room",
       [] {
         // Set at each opening, so that every attempt starts with the same number of keys.
         ChestRoomKeysManager::SetKeysCount(3);
         First<ChestRoomKeysManager>()->TryOpenChestRoom([] {});
       }},
      {"race-start", [] { First<RaceHost>()->ShowStartPopup(); }},
      {"race-result-podium", Fill<RaceModePopupEnd>(race, "race-result-podium", showRace)},
      {"race-result-no-podium", Fill<RaceModePopupEnd>(race, "race-result-no-podium", showRace)},
      {"league-leaderboard",
       Fill<DynamicLeaderboardScreen>(*First<DynamicLeaderboardController>(), "league-leaderboard",
                                      [](auto& screen) {
                                        // Built anew for each opening with the same numbers, so
                                        // nothing of an earlier climb is carried over.
                                        LeaderboardClimb climb;
                                        climb.league = &LeaguesManager::Instance()->GetLeagueData();
                                        climb.settings = climb.league->leaderboardSettings;
                                        climb.startPosition = 40;
                                        climb.ranks = 8;
                                        climb.totalScore = climb.score = 300;
                                        climb.rivals.resize(5);
                                        screen.Show(climb);
                                        screen.Play();
                                      })},
      {"league-info", [] { First<LeagueTab>()->OpenLeagueTab(); }},
      {"league-reward", [] { LeaguesManager::Instance()->ShowRewardPanel(); }},
      {"league-rank-up", [] { LeaguesManager::Instance()->ToggleRankUpPanel(true); }},
      {"skin-shop", [] { First<CasualUIManager>()->OpenSkinShop({}); }},
  };
}

TEST_F(OpenTwice, EachPopupLooksTheSameWhenItOpensAgain) {
  const auto known = HowToOpen();
  for (const PopupDefinition& popup : scenes::Popups().popups) {
    SCOPED_TRACE(popup.id);
    const auto found = known.find(popup.id);
    // A popup that is not in the table is requested by its id alone. The lambda refers to the
    // loop's popup and is used only within this round.
    const std::function<void()> ask = found != known.end() ? found->second : [&] { GamePopupRequests::Push(popup.id); };
    // The first recording must show a newly made popup. The cache is not cleared again in this
    // round, so later openings can meet whatever the earlier ones left behind.
    Popups().ClearCache();
    const std::vector<scenes::Looks> first = Watch(ask);
    // Checks the look after 4 seconds, when a popup that opens slowly has had time to come. A
    // failure here does not keep the other popups from being tested.
    EXPECT_FALSE(first.back().empty()) << "the popup does not open: tell HowToOpen what this popup needs";
    // Leaves the popup at three different moments, 0.1, 0.5 and 1.5 seconds after the request, to
    // catch it half open as well. After each, a full recording must equal the first one.
    for (const double seconds : {0.1, 0.5, 1.5}) {
      Open(ask, seconds);
      // Pressing may close the popup or open others, so Close afterwards clears away all that is
      // there.
      if (Top()) scenes::PressEverything(*Top());
      Close();
      scenes::ExpectSame(first, Watch(ask), seconds);
    }
  }
}

}  // namespace
}  // namespace game
