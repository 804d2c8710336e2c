#include "game/save/LocalProgressWipe.h"

#include <algorithm>
#include <filesystem>
#include <sstream>
#include <string>

#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/save/SaveData.h"

namespace game {
using engine::Preferences;

namespace {
// What the sections of the save do not have.
const std::string keys = R"(
alreadyPlayedLevel WasBonusLevels WasBossLevels WasMissionLevel skipNextAutoStart DateInitialized MissionsSelectedID
MissionSelectedID_LastSelected BOOSTER_LAST_SELECTED_TYPE currenSkin skinAutoEquiped hasUnlockedNewSkin
skinUnlockCount SMenu_Skin SMenu_Splash VTL_SeasonalWordHunt_EventKey VTL_SeasonalWordHunt_Words
VTL_SeasonalWordHunt_WordIndex VTL_SeasonalWordHunt_Seen VTL_SeasonalWordHunt_GrandPrizeClaimed
VTL_SeasonalWordHunt_GrantedSkin VTL_SeasonalWordHunt_GrantedCoins VTL_SeasonalWordHunt_Closed
VTL_SeasonalWordHunt_DebugOverride VTL_SeasonalWordHunt_GrandPrizePending VTL_SeasonalWordHunt_GrandPrizeSkin
VTL_SeasonalWordHunt_GrandPrizeCoins forceNewMissionFeedback didFirstBonusLevel didFirstBossLevel Morvik_Leagues_Chest
Morvik_Leagues_ChestCoinsOnly SagaMapFirstCoinChest SagaMapDeclinedChest lastMission IsMasterUnlockedFirstTime
MasterPopupShowed WorldNewsShowed SurveyPopup.FirstShownSession WorldMapQuestSave PaintBucketShowCount Morvik_WorldV3_FtueGamesPlayed
Morvik_WorldV3_IsFtueCompleted Morvik_WorldV3_HasUserCompletedWorld Morvik_WorldV3_IsUpgradeFromExistingUserAttempted
Morvik_WorldV3_CurrentCountryProgress Morvik_WorldV3_CurrentCountryCode Morvik_WorldV3_IsWinWaiting
Morvik_WorldV3_GamesPlayedSinceLastSimulationStep Morvik_WorldV3_CurrentMaxOpponentCountDeduction
Morvik_WorldV3_LastClaimDate Morvik_WorldV3_QuestIndex Morvik_WorldV3_PaintBucketRvShownOnce
Morvik_WorldV3_IsGoldenShieldActive Morvik_WorldV3_GoldenShieldActivatedTime Morvik_WorldV3_AccurateRegionName
PlayerProfile.picture VM_PLAYER VM_PLAYER_SNAPSHOT VM_SYMBOL_EVENT VM_SYMBOL_EVENT_SNAPSHOT last_asmr last_boss
LeagueLadderVisited Morvik_WorldV3_IsQuestWinWaiting VM_OWED_ROUND VM_OWED_ROUND_DAMAGED Morvik_WorldV3_SaveFile
VTL_SeasonalWordHunt_Found VTL_SeasonalWordHunt_PlainLetters VM_PLAYER_DAMAGED VM_PLAYER_SNAPSHOT_DAMAGED
VM_SYMBOL_EVENT_DAMAGED
VM_SYMBOL_EVENT_SNAPSHOT_DAMAGED MasterPaidPurchases)";
constexpr const char* skinSuffixes[] = {"Unlocked", "SelectedUnlocked", "RVCount"};
constexpr struct {
  int first, last;
} skinIds[] = {{0, 199}, {1000, 1099}, {99999, 99999}};
constexpr const char* skinChallenges[] = {"TwoLevelsWitoutFail", "TenAccelerators", "BonusLevelWithoutTouch",
                                          "OneBounceOnly",       "FiveBonusLevels", "ThirtyLevel",
                                          "UpsideDown",          "SixFloors"};
constexpr int missionIds[] = {0,      366101,   426623,   792696,   879104,   901794,   907591,   915597,   960872,
                              990223, 17567094, 21773543, 38649283, 60815570, 64309295, 76263000, 88363326, 92283334};
constexpr const char* missionEvents[] = {"BREAK_PLATFORMS", "SCORE_POINTS",    "ACTIVATE_FEVER",
                                         "FEVER_PLATFORMS", "COMPLETE_LEVELS", "USE_BOOSTERS"};
constexpr const char* levelTypes[] = {"NORMAL", "ASRM", "BOSS", "ENDLESS", "MISSION", "FRUITS"};
constexpr int challengeSlots = 40, racers = 4, mostLevels = 20000;

void DeleteNumbered(const std::string& name, int first, int last, const std::string& suffix = "") {
  for (int i = first; i <= last; ++i) Preferences::Delete(name + std::to_string(i) + suffix);
}

void DeleteTries(int levels) {
  for (const char* type : levelTypes) DeleteNumbered(std::string("LevelTryCount_") + type + "_", 0, levels);
}

void DeleteSkins() {
  for (const auto& [first, last] : skinIds) {
    for (const char* suffix : skinSuffixes) DeleteNumbered("Skin", first, last, suffix);
  }
  for (const char* name : skinChallenges) Preferences::Delete(std::string("SC_") + name);
  DeleteNumbered("SCD_", 4, 3 + static_cast<int>(std::size(skinChallenges)));
}

void DeleteMissions() {
  for (const int id : missionIds) Preferences::Delete("MissionsCompleted_" + std::to_string(id));
  for (const char* event : missionEvents) {
    for (const char* name : {"Progress_", "CurrentCount_", "TargetCount_"}) {
      Preferences::Delete(std::string("SingularMission") + name + event);
    }
  }
  for (const char* name : {"challengeCounter", "challengeDone", "challengeRewarded"}) {
    DeleteNumbered(name, 0, challengeSlots - 1);
  }
}

void DeleteRace() {
  for (const char* value :
       {"TimePerLevel", "LevelTimeRemaining", "LevelRemaining", "Name", "CountryCode", "Rank", "Picture"}) {
    DeleteNumbered("racersDatas_", 0, racers - 1, std::string("_") + value);
  }
}

void DeleteWorld() {
  const std::string file = engine::Files::PlayerFolder() + "/WorldMap.json";
  for (const char* suffix : {"", ".bak", ".tmp", ".damaged", ".bak.damaged"}) std::filesystem::remove(file + suffix);
}
}  // namespace

void LocalProgressWipe::Run() {
  const int level =
      std::max(Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL), Preferences::GetInt("currentLevel"));
  SaveData::DeleteAll();
  SaveData::Unload();
  std::istringstream all(keys);
  for (std::string key; all >> key;) Preferences::Delete(key);
  DeleteSkins();
  DeleteMissions();
  DeleteRace();
  DeleteTries(std::min(level, mostLevels - 2) + 2);
  DeleteWorld();
  Preferences::Save();
}

}  // namespace game
