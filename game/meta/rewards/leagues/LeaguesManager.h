#pragma once
#include <vector>

#include "base/Event.h"
#include "game/Game.h"
#include "game/flow/SurvivesLevelChange.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/kits/SingletonMB.h"
#include "game/meta/rewards/leagues/League.h"

namespace game {
class LeagueRewardPanel;
class RankUpPanel;

// The player's way through the leagues. At the top of each one waits a chest, and then the next league; who is at the
// top of the last one stays there until the game is started again. His rivals are made up for each climb: there are no
// weeks, and nobody overtakes him. Two devices keep the better rank (LeagueData::Merge), so that a fall would be
// undone.
class LeaguesManager : public SingletonMB<LeaguesManager>, public SurvivesLevelChange {
 public:
  // Preferences.
  static constexpr const char* CurrentLeagueKey = PlayerPrefsKeys::LEAGUE_CURRENT;
  static constexpr const char* CurrentRankKey = PlayerPrefsKeys::LEAGUE_RANK;
  static constexpr const char* LeagueMaxedKey = PlayerPrefsKeys::LEAGUE_MAXED;

  // At least one, the lowest first; stay for good.
  const std::vector<League>* leagues = &LeagueLadder::Get().leagues;
  // While their popups are there; placed by the author where the scene has no such popups.
  Ref<LeagueRewardPanel> leagueRewardPanel;
  Ref<RankUpPanel> rankUpPanel;

  // For testers: league and rank are these, whatever is stored.
  bool debugMode = false;
  int debugLeague = 0, debugRank = 0;

  static bool featureActivated();  // as the tuning was when the manager came
  static bool useProfilePicture();
  static int maxNameCharacters();

  inline static bool SessionNumberOne = false;  // he has come to the top of the last league since the start

  // For the league's page, which is opened and closed from everywhere.
  Event<> OnOpenLeagueTab, OnCloseLeagueTab, OnAutoOpenInfo;
  void OpenLeagueTab() { OnOpenLeagueTab.Raise(); }
  void CloseLeagueTab() { OnCloseLeagueTab.Raise(); }

  int LEAGUES_COUNT() const { return static_cast<int>(leagues->size()) - 1; }  // the index of the last one
  int GetCurrentLeagueIndex() const;
  int CheckLeagueIndex(int index) const;              // that of the player when there is no such league
  const League& GetLeagueData(int index = -1) const;  // -1: that of the player
  bool IsFinalLeague() const;
  static bool IsLeaguesMaxed();  // the top of the last league was reached, now or earlier

  std::string GetPlayersPercentage(int index, bool suffix) const;  // "TOP 75% Players" or "75"
  const DynamicLeaderboardSettingsModel& GetLeagueLeaderboardSettings(int index = -1) const {
    return GetLeagueData(index).leaderboardSettings;
  }

  int GetCurrentRank() const;  // in a new league another one each time, until it is set
  static void SetCurrentRank(int rank);
  int GetStartRank(int index = -1) const { return GetLeagueLeaderboardSettings(index).GetRankStartPosition(); }

  // The player has come to the top: he is in the next league from now on, and a chest waits for him.
  void LeagueRankUp();

  // The chest stays until it is taken, also when the game is killed before.
  static bool IsChestWaiting();
  static bool HasChestOnlyCoins();
  static void TakeChest();  // call it in the frame in which its content becomes the player's

  // What follows a promotion: chest, new league, and once the page with all of them. Then the leaderboard goes on.
  void ShowRewardPanel();
  void ToggleRankUpPanel(bool active);
  void ToggleLeaguesInfoPanel(bool active);  // the page with all leagues, over what follows a win
  void CloseLeagueInfoPanel();               // and on to the chest, when one waits
  void GoOn();                               // he has seen it all: out of the leaderboard, or back to what lay below

  void CompleteLevelPreparation() override;  // offers a chest that was not opened after the win

 protected:
  void OnCreated() override;
  void OnStart() override;

 private:
  bool IsRankUpPlaced() const;  // it lies in the scene, and not in a popup
  bool isActivated_ = false;
};

}  // namespace game
