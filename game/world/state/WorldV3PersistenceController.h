#pragma once
#include <optional>
#include <string>

#include "base/Time.h"
#include "game/common/helpers/AbstractPersistenceController.h"
#include "game/world/state/WorldV3StateModel.h"

namespace game {

// The player's progress in the world map, without the owners of countries. Stored in the preferences; all instances
// share the values.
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
  // A won country whose fill screen the player has not left yet; empty: none.
  std::string UnfinishedCountryCode() const { return GetString("UnfinishedCountryCode"); }
  void SetUnfinishedCountryCode(const std::string& code) { SetString("UnfinishedCountryCode", code); }
  // Number of won levels that are not added to a country yet. Earlier releases stored only 0 or 1, hence the key.
  int WinsWaiting() const { return GetInt("IsWinWaiting"); }
  void SetWinsWaiting(int wins) { SetInt("IsWinWaiting", wins); }
  // The completed part of a lost level that is not added to a country yet, in percent of the level.
  float LossWaiting() const { return GetFloat("LossWaiting"); }
  void SetLossWaiting(float percentage) { SetFloat("LossWaiting", percentage); }
  // True if the won level of a quest is not counted yet.
  bool IsQuestWinWaiting() const { return GetBool("IsQuestWinWaiting"); }
  void SetIsQuestWinWaiting(bool isWaiting) { SetBool("IsQuestWinWaiting", isWaiting); }
  int GamesPlayedSinceLastSimulationStep() const { return GetInt("GamesPlayedSinceLastSimulationStep"); }
  void SetGamesPlayedSinceLastSimulationStep(int games) { SetInt("GamesPlayedSinceLastSimulationStep", games); }

  // The rival that owned the current country when the player chose it. The record is a copy from that moment.
  std::optional<WorldV3PlayerModel> CurrentStealingFromOpponent() const;
  void SetCurrentStealingFromOpponent(const WorldV3PlayerModel* rival);  // null: no rival

  // True if a paint bucket was ever offered after a level.
  bool PaintBucketRvShownOnce() const { return GetBool("PaintBucketRvShownOnce"); }
  void SetPaintBucketRvShownOnce(bool shown) const { SetBool("PaintBucketRvShownOnce", shown); }

  int QuestIndex() const { return GetInt("QuestIndex"); }  // number of quests that were ever offered
  void SetQuestIndex(int index) { SetInt("QuestIndex", index); }
  bool IsGoldenShieldActive() const { return GetBool("IsGoldenShieldActive"); }
  void SetIsGoldenShieldActive(bool active) { SetBool("IsGoldenShieldActive", active); }
  base::Date GoldenShieldActivatedTime() const { return GetDate("GoldenShieldActivatedTime"); }  // UTC
  void SetGoldenShieldActivatedTime(base::Date date) { SetDate("GoldenShieldActivatedTime", date); }

  bool HasAttackDate() const { return HasKey("LastAttackDate"); }
  // UTC. The next attack of rivals on the player is due 20 hours later.
  base::Date LastAttackDate() const { return GetDate("LastAttackDate"); }
  void SetLastAttackDate(base::Date date) { SetDate("LastAttackDate", date); }
  // How many countries the player had left after the last attack of rivals.
  int CountriesAfterAttack() const { return GetInt("CountriesAfterAttack"); }
  void SetCountriesAfterAttack(int countries) { SetInt("CountriesAfterAttack", countries); }

  // UTC. When the player last collected the coins that countries earn; the present time if nothing is stored.
  base::Date LastClaimDate() const { return GetDate("LastClaimDate"); }
  void SetLastClaimDate(base::Date date) { SetDate("LastClaimDate", date); }

  std::string AccurateRegionName() const { return GetString("AccurateRegionName"); }  // "New York"; empty: unknown
  void SetAccurateRegionName(const std::string& name) { SetString("AccurateRegionName", name); }

 private:
  base::Date GetDate(const std::string& key) const;
  void SetDate(const std::string& key, base::Date date) const;  // UTC or local time
  std::string KeyPrefix() const override { return "WorldV3"; }
};

}  // namespace game
