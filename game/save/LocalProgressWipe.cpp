#include "game/save/LocalProgressWipe.h"

#include <algorithm>
#include <filesystem>
#include <iterator>
#include <sstream>
#include <string>

#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/save/SaveData.h"

namespace game {
using engine::Preferences;

namespace {
// What has a name of its own. The second part came later, and lacks what the sections of the save have.
const std::string Keys = R"(
currentLevel currentMaxLevel bestScore bestScore.long BonusENdPlatformsCount VTL_DynamicDifficulty_State
currentMaxOpennedChest userZoningAppeaLevel BonusLevels BossLevels Mission CurrentBonusLevels CurrentBossLevels
BonusTry BossTry showedPopup alreadyPlayedLevel WasBonusLevels WasBossLevels WasMissionLevel skipNextAutoStart
sessionsCount FailsCount DateInitialized MissionsSelectedID MissionSelectedID_LastSelected currency gem
morvik:chest:keys BOOSTER_SHIELD_LAST_QUANTITY BOOSTER_FEVER_LAST_QUANTITY BOOSTER_MIDASHAND_LAST_QUANTITY
EVENT_HELD_BONUS_POINTS EVENT_BONUS_POINTS RVCount BOOSTER_LAST_SELECTED_TYPE SkinSelected VTL_StartingSkinId
Morvik_NewSkinFirstSelection Morvik_SkinPriceFactor Morvik_ClickedRVTimer currenSkin skinAutoEquiped
hasUnlockedNewSkin skinUnlockCount WAS_SKINSHOP_VISITED SMenu_Skin SMenu_Splash Morvik_Last_Collected_Key_Level
Morvik_Total_Collected_Key Morvik_Last_Collected_Letter_Level Morvik_Total_Collected_Letters Morvik_Word_ID
VTL_SeasonalWordHunt_EventKey VTL_SeasonalWordHunt_Words VTL_SeasonalWordHunt_WordIndex VTL_SeasonalWordHunt_Seen
VTL_SeasonalWordHunt_GrandPrizeClaimed VTL_SeasonalWordHunt_GrantedSkin VTL_SeasonalWordHunt_GrantedCoins
VTL_SeasonalWordHunt_Closed VTL_SeasonalWordHunt_DebugOverride VTL_SeasonalWordHunt_GrandPrizePending
VTL_SeasonalWordHunt_GrandPrizeSkin VTL_SeasonalWordHunt_GrandPrizeCoins MissionOnboarded MissionsTabOnboarded
forceNewMissionFeedback MissionNavBarButton didFirstMissionLevel didFirstBonusLevel didFirstBossLevel
SingularMissionCurrentMissionEvent SingularMissionCurrentMissionIndex lastMission IsMasterUnlockedFirstTime
MasterPopupShowed SurveyPopup.ShownCount SurveyPopup.FirstShownSession SurveyPopup.Taken raceInProgress
raceJustFinished raceStartTime raceStartLevel raceEndLevel raceNextTimeToAsk raceDatas_didFreeTry
racerData_PlayerLevelRemaining racerData_PlayerRank racerDatas_CurrentRank racerDatas_allRacersFinished
Morvik_Leagues_CurrentLeague Morvik_Leagues_CurrentRank Morvik_Leagues_Maxed Morvik_DynamicLeaderboard_CurrentRank
Morvik_DynamicLeaderboard_CurrentScore Morvik_DynamicLeaderboard_CurrentScore.long WorldMapQuestSave
PaintBucketShowCount Morvik_WorldV3_FtueGamesPlayed Morvik_WorldV3_IsFtueCompleted
Morvik_WorldV3_HasUserCompletedWorld Morvik_WorldV3_IsUpgradeFromExistingUserAttempted
Morvik_WorldV3_CurrentCountryProgress Morvik_WorldV3_CurrentCountryCode
Morvik_WorldV3_GamesPlayedSinceLastSimulationStep Morvik_WorldV3_CurrentMaxOpponentCountDeduction
Morvik_WorldV3_LastClaimDate Morvik_WorldV3_QuestIndex Morvik_WorldV3_PaintBucketRvShownOnce
CountryMilestones_gamesPlayedLastGift
Morvik_WorldV3_IsGoldenShieldActive Morvik_WorldV3_GoldenShieldActivatedTime Morvik_WorldV3_AccurateRegionName
PlayerProfile.name PlayerProfile.firstTryWins VM_PLAYER VM_PLAYER_SNAPSHOT VM_SYMBOL_EVENT VM_SYMBOL_EVENT_SNAPSHOT
last_asmr last_boss

Morvik_Leagues_Chest Morvik_Leagues_ChestCoinsOnly SagaMapFirstCoinChest SagaMapDeclinedChest
Morvik_WorldV3_IsWinWaiting PlayerProfile.picture LeagueLadderVisited Morvik_WorldV3_IsQuestWinWaiting VM_OWED_ROUND
VM_OWED_ROUND_DAMAGED Morvik_WorldV3_SaveFile VTL_SeasonalWordHunt_Found VTL_SeasonalWordHunt_PlainLetters
VM_PLAYER_DAMAGED VM_PLAYER_SNAPSHOT_DAMAGED VM_SYMBOL_EVENT_DAMAGED VM_SYMBOL_EVENT_SNAPSHOT_DAMAGED
MasterPaidPurchases WorldNewsShowed)";
constexpr const char *SkinPrefix = "Skin", *SkinSuffixes[] = {"Unlocked", "SelectedUnlocked", "RVCount"};
constexpr struct {
  int first, last;
} SkinIdRanges[] = {{0, 199}, {1000, 1099}, {99999, 99999}};
constexpr const char* SkinChallengeNames[] = {"TwoLevelsWitoutFail", "TenAccelerators", "BonusLevelWithoutTouch",
                                              "OneBounceOnly",       "FiveBonusLevels", "ThirtyLevel",
                                              "UpsideDown",          "SixFloors"};
constexpr int MissionIds[] = {0,      366101,   426623,   792696,   879104,   901794,   907591,   915597,   960872,
                              990223, 17567094, 21773543, 38649283, 60815570, 64309295, 76263000, 88363326, 92283334};
constexpr const char* SingularMissionEvents[] = {"BREAK_PLATFORMS", "SCORE_POINTS",    "ACTIVATE_FEVER",
                                                 "FEVER_PLATFORMS", "COMPLETE_LEVELS", "USE_BOOSTERS"};
constexpr const char* LevelTypes[] = {"NORMAL", "ASRM", "BOSS", "ENDLESS", "MISSION", "FRUITS"};
constexpr int ChallengeSlots = 40, RaceBots = 4, LevelTryCountCap = 20000;

void DeleteNumbered(const std::string& name, int first, int last, const std::string& suffix = "") {
  for (int i = first; i <= last; ++i) Preferences::Delete(name + std::to_string(i) + suffix);
}

void DeleteTries(int levels) {
  for (const char* type : LevelTypes) DeleteNumbered(std::string("LevelTryCount_") + type + "_", 0, levels);
}

void DeleteSkins() {
  for (const auto& [first, last] : SkinIdRanges) {
    for (const char* suffix : SkinSuffixes) DeleteNumbered(SkinPrefix, first, last, suffix);
  }
  for (const char* name : SkinChallengeNames) Preferences::Delete(std::string("SC_") + name);
  DeleteNumbered("SCD_", 4, 3 + static_cast<int>(std::size(SkinChallengeNames)));
}

void DeleteMissions() {
  for (const int id : MissionIds) Preferences::Delete("MissionsCompleted_" + std::to_string(id));
  for (const char* event : SingularMissionEvents) {
    for (const char* name : {"Progress_", "CurrentCount_", "TargetCount_"}) {
      Preferences::Delete(std::string("SingularMission") + name + event);
    }
  }
  for (const char* name : {"challengeCounter", "challengeDone", "challengeRewarded"}) {
    DeleteNumbered(name, 0, ChallengeSlots - 1);
  }
}

void DeleteRace() {
  for (const char* value :
       {"TimePerLevel", "LevelTimeRemaining", "LevelRemaining", "Name", "CountryCode", "Rank", "Picture"}) {
    DeleteNumbered("racersDatas_", 0, RaceBots - 1, std::string("_") + value);
  }
}

void DeleteWorld() {
  const std::string file = engine::Files::PlayerFolder() + "/WorldMap.json";
  for (const char* suffix : {"", ".bak", ".tmp", ".damaged", ".bak.damaged"}) std::filesystem::remove(file + suffix);
}
}  // namespace

const std::vector<std::string>& LocalProgressWipe::StaticKeys() {
  static const std::vector<std::string> keys = [] {
    std::istringstream all(Keys);
    return std::vector<std::string>(std::istream_iterator<std::string>(all), {});
  }();
  return keys;
}

void LocalProgressWipe::Run() {
  const int level =
      std::max(Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL), Preferences::GetInt("currentLevel"));
  SaveData::DeleteAll();
  SaveData::Unload();
  for (const std::string& key : StaticKeys()) Preferences::Delete(key);
  DeleteSkins();
  DeleteMissions();
  DeleteRace();
  DeleteTries(std::min(level, LevelTryCountCap - 2) + 2);
  DeleteWorld();
  Preferences::Save();
}

}  // namespace game
