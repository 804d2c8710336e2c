#pragma once
#include <optional>
#include <string>

#include "base/Time.h"
#include "game/kits/AbstractPersistenceController.h"
#include "game/meta/worldmap/rules/WorldV3StateModel.h"

namespace game {

// Where the player stands in the world map, apart from who owns what: small values in the preferences. Any number of
// these see the same values.
class WorldV3PersistenceController : public AbstractPersistenceController {
 public:
  int FtueGamesPlayed() const { return GetInt("FtueGamesPlayed"); }
  void SetFtueGamesPlayed(int games) { SetInt("FtueGamesPlayed", games); }
  bool IsFtueCompleted() const { return GetBool("IsFtueCompleted"); }
  void SetIsFtueCompleted(bool completed) { SetBool("IsFtueCompleted", completed); }
  bool IsInWorldCompletedMode() const { return GetBool("HasUserCompletedWorld"); }
  void SetIsInWorldCompletedMode(bool completed) { SetBool("HasUserCompletedWorld", completed); }

  std::string CurrentCountryCode() const { return GetString("CurrentCountryCode"); }  // empty: none yet
  const WorldV3CountryModel* CurrentCountry() const;                                  // null: none yet
  void SetCurrentCountryCode(const std::string& code) { SetString("CurrentCountryCode", code); }
  float CurrentCountryProgress() const;  // 0 to 1
  void SetCurrentCountryProgress(float progress);
  // The country that the player has won, until the player leaves its screen; empty: none.
  std::string UnfinishedCountryCode() const { return GetString("UnfinishedCountryCode"); }
  void SetUnfinishedCountryCode(const std::string& code) { SetString("UnfinishedCountryCode", code); }
  bool IsWinWaiting() const { return GetBool("IsWinWaiting"); }  // no country has grown by it yet
  void SetIsWinWaiting(bool isWaiting) { SetBool("IsWinWaiting", isWaiting); }
  bool IsQuestWinWaiting() const { return GetBool("IsQuestWinWaiting"); }  // it was the level of a quest
  void SetIsQuestWinWaiting(bool isWaiting) { SetBool("IsQuestWinWaiting", isWaiting); }
  int GamesPlayedSinceLastSimulationStep() const { return GetInt("GamesPlayedSinceLastSimulationStep"); }
  void SetGamesPlayedSinceLastSimulationStep(int games) { SetInt("GamesPlayedSinceLastSimulationStep", games); }

  // The rival whose country the player fills, as he was when that began.
  std::optional<WorldV3PlayerModel> CurrentStealingFromOpponent() const;
  void SetCurrentStealingFromOpponent(const WorldV3PlayerModel* rival);  // null: nobody's

  bool PaintBucketRvShownOnce() const { return GetBool("PaintBucketRvShownOnce"); }  // offered after a level
  void SetPaintBucketRvShownOnce(bool shown) const { SetBool("PaintBucketRvShownOnce", shown); }

  int QuestIndex() const { return GetInt("QuestIndex"); }  // quests so far
  void SetQuestIndex(int index) { SetInt("QuestIndex", index); }
  bool IsGoldenShieldActive() const { return GetBool("IsGoldenShieldActive"); }
  void SetIsGoldenShieldActive(bool active) { SetBool("IsGoldenShieldActive", active); }
  base::Date GoldenShieldActivatedTime() const { return GetDate("GoldenShieldActivatedTime"); }  // UTC
  void SetGoldenShieldActivatedTime(base::Date date) { SetDate("GoldenShieldActivatedTime", date); }

  base::Date LastClaimDate() const { return GetDate("LastClaimDate"); }  // UTC; now when there was none
  void SetLastClaimDate(base::Date date) { SetDate("LastClaimDate", date); }

  std::string AccurateRegionName() const { return GetString("AccurateRegionName"); }  // "New York"; empty: not known
  void SetAccurateRegionName(const std::string& name) { SetString("AccurateRegionName", name); }

 private:
  base::Date GetDate(const std::string& key) const;
  void SetDate(const std::string& key, base::Date date) const;  // of either clock
  std::string KeyPrefix() const override { return "WorldV3"; }
};

}  // namespace game
