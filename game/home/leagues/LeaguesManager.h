#pragma once
#include <vector>

#include "base/Event.h"
#include "game/common/Game.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/home/leagues/League.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {
class LeagueRewardPanel;
class RankUpPanel;

// The player's progress through the leagues. A chest waits at the top of each league, then the next league begins. At
// the top of the last league, the player stays until the next program start, and then climbs this league again. If an
// update adds a league above, or brings back a removed one, this player begins there at the next start. Rivals are
// generated for each climb: there are no seasons, and the player is never overtaken. Of two devices, the better rank is
// kept (LeagueData::Merge), so a fall would be undone.
class LeaguesManager : public SingletonMB<LeaguesManager>, public SurvivesLevelChange {
 public:
  // Keys of preferences.
  static constexpr const char* CurrentLeagueKey = PlayerPrefsKeys::LEAGUE_CURRENT;
  static constexpr const char* CurrentRankKey = PlayerPrefsKeys::LEAGUE_RANK;
  static constexpr const char* LeagueMaxedKey = PlayerPrefsKeys::LEAGUE_MAXED;

  // Not empty, the lowest first; must live as long as the program.
  const std::vector<League>* leagues = &LeagueLadder::Get().leagues;
  // Null unless their popups are open. Set them only in a scene without these popups.
  Ref<LeagueRewardPanel> leagueRewardPanel;
  Ref<RankUpPanel> rankUpPanel;

  // For testers: replace the stored league and rank.
  bool debugMode = false;
  int debugLeague = 0, debugRank = 0;

  static bool featureActivated();  // whether the configuration had leagues when the manager was created
  static bool useProfilePicture();
  static int maxNameCharacters();

  inline static OfPlayer<bool> SessionNumberOne;  // the top of the last league was reached since the program start

  // LeagueTab subscribes to these events, and opens or closes the page with all leagues. OnAutoOpenInfo opens the page
  // after the first promotion.
  Event<> OnOpenLeagueTab, OnCloseLeagueTab, OnAutoOpenInfo;
  void OpenLeagueTab() { OnOpenLeagueTab.Raise(); }
  void CloseLeagueTab() { OnCloseLeagueTab.Raise(); }

  int LEAGUES_COUNT() const { return static_cast<int>(leagues->size()) - 1; }  // index of the last league
  int GetCurrentLeagueIndex() const;
  int CheckLeagueIndex(int index) const;              // the player's league if `index` is invalid
  const League& GetLeagueData(int index = -1) const;  // -1: the player's league
  bool IsFinalLeague() const;
  static bool IsLeaguesMaxed();  // true once the top of the last league was reached

  std::string GetPlayersPercentage(int index, bool suffix) const;  // such as "TOP 75% Players", or "75"
  const DynamicLeaderboardSettingsModel& GetLeagueLeaderboardSettings(int index = -1) const {
    return GetLeagueData(index).leaderboardSettings;
  }

  static bool HasRank();       // false in a new league until SetCurrentRank
  int GetCurrentRank() const;  // without a rank, each call returns another random one
  static void SetCurrentRank(int rank);
  int GetStartRank(int index = -1) const { return GetLeagueLeaderboardSettings(index).GetRankStartPosition(); }

  // Call when the player reaches the top. Stores that a chest waits, and moves the player to the next league, if there
  // is one.
  void LeagueRankUp();

  // The chest waits until TakeChest, even if the program is killed.
  static bool IsChestWaiting();
  static bool HasChestOnlyCoins();
  static void TakeChest();  // call in the frame in which the content is paid

  // Call after a promotion. Shows the chest, then the new league. After the first promotion, the page with all leagues
  // follows. Then the leaderboard continues.
  void ShowRewardPanel();
  void ToggleRankUpPanel(bool active);
  void GoOn();  // closes the popups of a promotion, then leaves the leaderboard if it is open

  void CompleteLevelPreparation() override;  // shows a chest that was not opened after the win

  // ---- for callers outside this game ----
  void ToggleLeaguesInfoPanel(bool active);  // the page with all leagues, over the win screens
  void CloseLeagueInfoPanel();               // continues with the chest if one waits

 protected:
  void OnCreated() override;
  void OnStart() override;

 private:
  static void BeginLeague(int league);
  void FollowLongerLadder();
  bool IsRankUpPlaced() const;  // true if the panel is in the scene instead of a popup
  bool isActivated_ = false;
};

}  // namespace game
