#pragma once
#include "game/common/helpers/PlayerPrefsAccessor.h"

namespace game {

// The preferences that several parts of the game share. Do not change the texts: they are the keys of stored data.
class PlayerPrefsKeys {
 public:
  // Clears the cached values of the player, but not those of the device. Call after writing to the preferences
  // directly.
  static void InvalidatePlayerValues() { CachedPrefs::InvalidatePlayerValues(); }

  inline static constinit PlayerPrefsIntAccessor VORTEL_CURRENT_LEVEL{"currentLevel"};
  inline static constinit PlayerPrefsBoolAccessor VORTEL_SOUNDS_ON{"soundsOn", PrefsOwner::Device};
  inline static constinit PlayerPrefsBoolAccessor VORTEL_HAPTICS_STATE{"vortelHaptics", PrefsOwner::Device};
  inline static constinit PlayerPrefsBoolAccessor EXOTIC_BONUS_LEVELS{"BonusLevels"};
  inline static constinit PlayerPrefsIntAccessor EXOTIC_BONUS_WAS{"WasBonusLevels"};
  inline static constinit PlayerPrefsIntAccessor EXOTIC_BONUS_CURRENT_LEVEL{"CurrentBonusLevels"};
  inline static constinit PlayerPrefsBoolAccessor EXOTIC_BOSS_LEVELS{"BossLevels"};
  inline static constinit PlayerPrefsIntAccessor EXOTIC_BOSS_WAS{"WasBossLevels"};
  inline static constinit PlayerPrefsIntAccessor EXOTIC_BOSS_CURRENT_LEVEL{"CurrentBossLevels"};
  inline static constinit PlayerPrefsBoolAccessor MISSION{"Mission"};
  inline static constinit PlayerPrefsIntAccessor MISSION_WAS{"WasMissionLevel"};
  inline static constinit PlayerPrefsIntAccessor BONUSEND_PLATFORMS{"BonusENdPlatformsCount"};

  // Player and wallet
  static constexpr const char* VORTEL_CURRENCY = "currency";  // 100 if there is no value
  static constexpr const char* VORTEL_GEM = "gem";
  static constexpr const char* VORTEL_BEST_SCORE = "bestScore";
  static constexpr const char* VORTEL_SESSIONS_COUNT = "sessionsCount";
  static constexpr const char* VORTEL_FAILS_COUNT = "FailsCount";
  static constexpr const char* VORTEL_SCREENSHOT_NUMBER = "ScreenShotNumber";
  static constexpr const char* VORTEL_LEADERBOARD_COUNTRY = "Morvik_DynamicLeaderboard_CountryCode";
  static constexpr const char* VORTEL_DATE_INITIALIZED = "DateInitialized";
  static constexpr const char* VORTEL_CURRENT_MAX_LEVEL = "currentMaxLevel";
  static constexpr const char* VORTEL_ALREADY_PLAYED_LEVEL = "alreadyPlayedLevel";
  static constexpr const char* VORTEL_CURRENT_MAX_OPENNED_CHEST = "currentMaxOpennedChest";
  static constexpr const char* DYNAMIC_DIFFICULTY = "VTL_DynamicDifficulty_State";
  static constexpr const char* PROFILE_NAME = "PlayerProfile.name";
  static constexpr const char* PROFILE_FIRST_TRY_WINS = "PlayerProfile.firstTryWins";

  // Keys and letters found in the tower
  static constexpr const char* CHEST_KEYS = "Morvik_Total_Collected_Key";
  static constexpr const char* CHEST_KEY_LEVEL = "Morvik_Last_Collected_Key_Level";
  static constexpr const char* LETTERS = "Morvik_Total_Collected_Letters";
  static constexpr const char* LETTER_LEVEL = "Morvik_Last_Collected_Letter_Level";
  static constexpr const char* LETTERS_WORD = "Morvik_Word_ID";
  static constexpr const char* LETTERS_SPELLED = "Morvik_Word";
  static constexpr const char* WORD_HUNT_FOUND = "VTL_SeasonalWordHunt_Found";
  static constexpr const char* WORD_HUNT_PLAIN_LETTERS = "VTL_SeasonalWordHunt_PlainLetters";

  // Skins
  static constexpr const char* SKIN_SELECTED = "SkinSelected";
  static constexpr const char* VORTEL_SKIN_MENU_PREFIX = "SMenu_";  // followed by "Skin" or "Splash"
  static constexpr const char* VORTEL_SKIN_ACHIEVEMENT_PREFIX = "SC_";
  static constexpr const char* VORTEL_SKIN_ACHIEVEMENT_DONE_PREFIX = "SCD_";
  static constexpr const char* VORTEL_SKIN_UNLOCK_COUNT = "skinUnlockCount";
  static constexpr const char* VORTEL_SKIN_CURRENT = "currenSkin";
  static constexpr const char* VORTEL_SKIN_AUTO_EQUIPED = "skinAutoEquiped";
  static constexpr const char* VORTEL_SKIN_NEW_UNLOCKED = "hasUnlockedNewSkin";
  static constexpr const char* SKIN_STARTING = "VTL_StartingSkinId";
  static constexpr const char* SKIN_SHOP_VISITED = "WAS_SKINSHOP_VISITED";

  // Challenges
  static constexpr const char* CHALLENGE_COUNTER = "challengeCounter";
  static constexpr const char* CHALLENGE_DONE = "challengeDone";
  static constexpr const char* CHALLENGE_REWARDED = "challengeRewarded";

  // Saga map
  static constexpr const char* SAGAMAP_SKIP_NEXT_AUTOSTART = "skipNextAutoStart";
  static constexpr const char* SAGAMAP_ZONING_APPEAR_LEVEL = "userZoningAppeaLevel";
  static constexpr const char* SAGAMAP_FIRST_COIN_CHEST = "SagaMapFirstCoinChest";
  static constexpr const char* SAGAMAP_DECLINED_CHEST = "SagaMapDeclinedChest";

  // Bonus and boss levels
  static constexpr const char* EXOTIC_SHOWED_POPUP = "showedPopup";
  // One less than the level at which the latest offer of a bonus or boss level has appeared. If the offer was put off:
  // one less than the level at which the offer will appear.
  static constexpr const char* EXOTIC_PUT_OFF_LEVEL = "exoticPutOffLevel";
  static constexpr const char* EXOTIC_BONUS_DID_FIRST = "didFirstBonusLevel";
  static constexpr const char* EXOTIC_BONUS_TRY = "BonusTry";
  static constexpr const char* EXOTIC_BOSS_DID_FIRST = "didFirstBossLevel";
  static constexpr const char* EXOTIC_BOSS_TRY = "BossTry";
  static constexpr const char* EXOTIC_LAST_BONUS = "last_asmr";
  static constexpr const char* EXOTIC_LAST_BOSS = "last_boss";
  // ExoticLevelManager has counted the bonus and boss levels that are scheduled before this level.
  static constexpr const char* EXOTIC_COUNTED_LEVEL = "exoticCountedLevel";

  // Missions
  static constexpr const char* MISSION_DID_FIRST = "didFirstMissionLevel";
  static constexpr const char* MISSION_SELECTED_ID = "MissionsSelectedID";
  static constexpr const char* MISSION_LAST_SELECTED = "MissionSelectedID_LastSelected";  // missing if there is none
  static constexpr const char* MISSION_ONBOARDED = "MissionOnboarded";
  static constexpr const char* MISSION_TAB_ONBOARDED = "MissionsTabOnboarded";
  static constexpr const char* MISSION_DEBUG = "MissionsDebug";
  static constexpr const char* MISSION_FORCED = "MissionsForced";
  static constexpr const char* MISSION_FORCE_NEW_MISSION_FEEDBACK = "forceNewMissionFeedback";
  static constexpr const char* MISSION_COMPLETED_PREFIX = "MissionsCompleted_";  // followed by the id of the mission
  static constexpr const char* MISSION_NAVBAR_BUTTON = "MissionNavBarButton";
  static constexpr const char* SINGULAR_MISSION_EVENT = "SingularMissionCurrentMissionEvent";
  static constexpr const char* SINGULAR_MISSION_INDEX = "SingularMissionCurrentMissionIndex";
  // Followed by the name of the event.
  static constexpr const char* SINGULAR_MISSION_PROGRESS_PREFIX = "SingularMissionProgress_";
  static constexpr const char* SINGULAR_MISSION_COUNT_PREFIX = "SingularMissionCurrentCount_";
  static constexpr const char* SINGULAR_MISSION_TARGET_PREFIX = "SingularMissionTargetCount_";

  // Second mode
  static constexpr const char* MASTER_POPUP_SHOWED = "MasterPopupShowed";
  static constexpr const char* MASTER_PAID_ORDERS = "MasterPaidOrders";

  // World
  static constexpr const char* WORLD_NEWS_SHOWED = "WorldNewsShowed";

  // Race mode
  static constexpr const char* RACE_IN_PROGRESS = "raceInProgress";
  static constexpr const char* RACE_START_TIME = "raceStartTime";
  static constexpr const char* RACE_START_LEVEL = "raceStartLevel";
  static constexpr const char* RACE_END_LEVEL = "raceEndLevel";
  static constexpr const char* RACE_NEXT_TIME_TO_ASK = "raceNextTimeToAsk";
  static constexpr const char* RACE_JUST_FINISHED = "raceJustFinished";
  static constexpr const char* RACE_DID_FREE_TRY = "raceDatas_didFreeTry";
  static constexpr const char* RACE_PLAYER_LEVEL_REMAINING = "racerData_PlayerLevelRemaining";
  static constexpr const char* RACE_PLAYER_RANK = "racerData_PlayerRank";
  static constexpr const char* RACE_CURRENT_RANK = "racerDatas_CurrentRank";
  static constexpr const char* RACE_ALL_RACERS_FINISHED = "racerDatas_allRacersFinished";
  static constexpr const char* RACE_PREFIX_DATAS = "racersDatas_";  // followed by the index of the racer and a suffix
  static constexpr const char* RACE_BOT_SUFFIX_TIMER_PER_LEVEL = "_TimePerLevel";
  static constexpr const char* RACE_BOT_SUFFIX_LEVEL_TIME_REMAINING = "_LevelTimeRemaining";
  static constexpr const char* RACE_BOT_SUFFIX_LEVEL_REMAINING = "_LevelRemaining";
  static constexpr const char* RACE_BOT_SUFFIX_NAME = "_Name";
  static constexpr const char* RACE_BOT_SUFFIX_COUNTRY = "_CountryCode";
  static constexpr const char* RACE_BOT_SUFFIX_RANK = "_Rank";
  static constexpr const char* RACE_BOT_SUFFIX_PICTURE = "_Picture";

  // Boosters and other parts of the wallet
  static constexpr const char* BOOSTER_VIDEOS = "RVCount";
  static constexpr const char* EVENT_HELD_BONUS_POINTS = "EVENT_HELD_BONUS_POINTS";
  static constexpr const char* EVENT_BONUS_POINTS = "EVENT_BONUS_POINTS";

  // Leagues
  static constexpr const char* LEAGUE_CURRENT = "Morvik_Leagues_CurrentLeague";
  static constexpr const char* LEAGUE_RANK = "Morvik_Leagues_CurrentRank";
  static constexpr const char* LEAGUE_MAXED = "Morvik_Leagues_Maxed";
  // League of the waiting chest; missing if there is no chest.
  static constexpr const char* LEAGUE_CHEST = "Morvik_Leagues_Chest";
  static constexpr const char* LEAGUE_CHEST_COINS_ONLY = "Morvik_Leagues_ChestCoinsOnly";
  static constexpr const char* LEADERBOARD_RANK = "Morvik_DynamicLeaderboard_CurrentRank";  // used without leagues
  static constexpr const char* LEADERBOARD_SCORE = "Morvik_DynamicLeaderboard_CurrentScore";

  // Survey
  static constexpr const char* SURVEY_SHOWN_COUNT = "SurveyPopup.ShownCount";
  static constexpr const char* SURVEY_TAKEN = "SurveyPopup.Taken";

  // Set by testers: the number of levels between two chests, and the ranks that each win brings. 0: the usual number
  static constexpr const char* DEBUG_CHEST_INTERVAL_KEY = "Vortel_Debug_ChestLevelInterval";
  static constexpr const char* DEBUG_RANK_INCREASE_KEY = "Morvik_Debug_LeagueRankIncrease";
};

}  // namespace game
