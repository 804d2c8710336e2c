/*
 * Gathers the keys of stored preferences in two forms. The accessors bind a key to a type and are
 * shared objects through which values are read and written; the constants are bare texts, for
 * which the calling code chooses the type and the default. Names may change freely, but a changed
 * text no longer finds what players have already stored. Some constants are only parts of a key
 * and must be completed before use.
 */
#pragma once
#include "game/kits/PlayerPrefsAccessor.h"

namespace game {

// The preferences that several parts of the game share. The texts are keys of stored data.
class PlayerPrefsKeys {
 public:
  // Forgets what the accessors of the player's progress remember. For who has written to the store directly.
  static void InvalidatePlayerValues();

  // Being inline, each accessor is one object for the whole program, so what it remembers is the
  // same for all files that include this header.
  inline static PlayerPrefsIntAccessor VORTEL_CURRENT_LEVEL{"currentLevel"};
  inline static PlayerPrefsBoolAccessor VORTEL_SOUNDS_ON{"soundsOn"};
  // Here name and text differ clearly; the text is what finds the stored value.
  inline static PlayerPrefsBoolAccessor VORTEL_HAPTICS_STATE{"vortelHaptics"};
  // The next three boss entries repeat these three bonus entries, with Boss in place of Bonus in
  // the texts. The first of each three is a bool, the other two are whole numbers.
  inline static PlayerPrefsBoolAccessor EXOTIC_BONUS_LEVELS{"BonusLevels"};
  inline static PlayerPrefsIntAccessor EXOTIC_BONUS_WAS{"WasBonusLevels"};
  inline static PlayerPrefsIntAccessor EXOTIC_BONUS_CURRENT_LEVEL{"CurrentBonusLevels"};
  inline static PlayerPrefsBoolAccessor EXOTIC_BOSS_LEVELS{"BossLevels"};
  inline static PlayerPrefsIntAccessor EXOTIC_BOSS_WAS{"WasBossLevels"};
  inline static PlayerPrefsIntAccessor EXOTIC_BOSS_CURRENT_LEVEL{"CurrentBossLevels"};
  // A bool, while MISSION_WAS below it is a whole number under a key of its own.
  inline static PlayerPrefsBoolAccessor MISSION{"Mission"};
  inline static PlayerPrefsIntAccessor MISSION_WAS{"WasMissionLevel"};
  // The capitals inside the text belong to the key and must stay as they are.
  inline static PlayerPrefsIntAccessor BONUSEND_PLATFORMS{"BonusENdPlatformsCount"};

  // Player and wallet
  static constexpr const char* VORTEL_CURRENCY = "currency";  // 100 when there is none
  static constexpr const char* VORTEL_GEM = "gem";
  static constexpr const char* VORTEL_BEST_SCORE = "bestScore";
  static constexpr const char* VORTEL_SESSIONS_COUNT = "sessionsCount";
  static constexpr const char* VORTEL_FAILS_COUNT = "FailsCount";
  static constexpr const char* VORTEL_SCREENSHOT_NUMBER = "ScreenShotNumber";
  static constexpr const char* VORTEL_LEADERBOARD_COUNTRY = "Morvik_DynamicLeaderboard_CountryCode";
  static constexpr const char* VORTEL_DATE_INITIALIZED = "DateInitialized";
  // A separate key from "currentLevel", which has an accessor above: writing one leaves the other
  // unchanged.
  static constexpr const char* VORTEL_CURRENT_MAX_LEVEL = "currentMaxLevel";
  static constexpr const char* VORTEL_ALREADY_PLAYED_LEVEL = "alreadyPlayedLevel";
  static constexpr const char* VORTEL_CURRENT_MAX_OPENNED_CHEST = "currentMaxOpennedChest";

  // Keys and letters found in the tower
  static constexpr const char* CHEST_KEYS = "Morvik_Total_Collected_Key";
  // Stored apart from the total in CHEST_KEYS, so code that changes both has to write two keys.
  // LETTER_LEVEL and LETTERS are split in the same way.
  static constexpr const char* CHEST_KEY_LEVEL = "Morvik_Last_Collected_Key_Level";
  static constexpr const char* LETTERS = "Morvik_Total_Collected_Letters";
  static constexpr const char* LETTER_LEVEL = "Morvik_Last_Collected_Letter_Level";
  static constexpr const char* LETTERS_WORD = "Morvik_Word_ID";

  // Skins
  static constexpr const char* SKIN_SELECTED = "SkinSelected";
  static constexpr const char* VORTEL_SKIN_MENU_PREFIX = "SMenu_";  // with the id of the skin
  // This prefix and the next differ from their third character on, so no completed key of one can
  // equal a completed key of the other, whatever follows.
  static constexpr const char* VORTEL_SKIN_ACHIEVEMENT_PREFIX = "SC_";
  static constexpr const char* VORTEL_SKIN_ACHIEVEMENT_DONE_PREFIX = "SCD_";
  static constexpr const char* VORTEL_SKIN_UNLOCK_COUNT = "skinUnlockCount";
  // The text is spelled differently from the name. Copy neither into the other, or the stored
  // value is lost.
  static constexpr const char* VORTEL_SKIN_CURRENT = "currenSkin";
  static constexpr const char* VORTEL_SKIN_AUTO_EQUIPED = "skinAutoEquiped";
  static constexpr const char* VORTEL_SKIN_NEW_UNLOCKED = "hasUnlockedNewSkin";

  // Challenges
  static constexpr const char* CHALLENGE_COUNTER = "challengeCounter";
  static constexpr const char* CHALLENGE_DONE = "challengeDone";
  static constexpr const char* CHALLENGE_REWARDED = "challengeRewarded";

  // Saga map
  static constexpr const char* SAGAMAP_SKIP_NEXT_AUTOSTART = "skipNextAutoStart";
  static constexpr const char* SAGAMAP_ZONING_APPEAR_LEVEL = "userZoningAppeaLevel";

  // Bonus and boss levels
  static constexpr const char* EXOTIC_SHOWED_POPUP = "showedPopup";
  // Again the boss keys below match the bonus keys, with Boss for Bonus. These are bare texts,
  // unlike the accessors for the same levels at the top.
  static constexpr const char* EXOTIC_BONUS_DID_FIRST = "didFirstBonusLevel";
  static constexpr const char* EXOTIC_BONUS_TRY = "BonusTry";
  static constexpr const char* EXOTIC_BOSS_DID_FIRST = "didFirstBossLevel";
  static constexpr const char* EXOTIC_BOSS_TRY = "BossTry";

  // Missions
  static constexpr const char* MISSION_DID_FIRST = "didFirstMissionLevel";
  // Begins with "Missions", while the next key begins with "Mission" and has a longer ending. They
  // are two separate entries, so the one cannot be derived from the other by adding a suffix.
  static constexpr const char* MISSION_SELECTED_ID = "MissionsSelectedID";
  static constexpr const char* MISSION_LAST_SELECTED = "MissionSelectedID_LastSelected";  // -1 when there is none
  static constexpr const char* MISSION_ONBOARDED = "MissionOnboarded";
  static constexpr const char* MISSION_TAB_ONBOARDED = "MissionsTabOnboarded";
  static constexpr const char* MISSION_DEBUG = "MissionsDebug";
  static constexpr const char* MISSION_FORCED = "MissionsForced";
  static constexpr const char* MISSION_FORCE_NEW_MISSION_FEEDBACK = "forceNewMissionFeedback";
  // Each mission has its own entry: id 7 gives "MissionsCompleted_7".
  static constexpr const char* MISSION_COMPLETED_PREFIX = "MissionsCompleted_";  // with the id of the mission

  // Second mode
  static constexpr const char* MASTER_POPUP_SHOWED = "MasterPopupShowed";
  static constexpr const char* MASTER_UNLOCKED_FIRST_TIME = "IsMasterUnlockedFirstTime";

  // World
  static constexpr const char* WORLD_NEWS_SHOWED = "WorldNewsShowed";

  // Race mode
  static constexpr const char* RACE_IN_PROGRESS = "raceInProgress";
  static constexpr const char* RACE_START_TIME = "raceStartTime";
  static constexpr const char* RACE_START_LEVEL = "raceStartLevel";
  static constexpr const char* RACE_END_LEVEL = "raceEndLevel";
  static constexpr const char* RACE_NEXT_TIME_TO_ASK = "raceNextTimeToAsk";
  static constexpr const char* RACE_JUST_FINISHED = "raceJustFinished";
  // The race keys use several similar stems: "raceDatas_" here, "racerData_" for the player,
  // "racerDatas_" for the next two and "racersDatas_" for single racers. They are not
  // interchangeable, so use the constants instead of typing a key.
  static constexpr const char* RACE_DID_FREE_TRY = "raceDatas_didFreeTry";
  static constexpr const char* RACE_PLAYER_LEVEL_REMAINING = "racerData_PlayerLevelRemaining";
  static constexpr const char* RACE_PLAYER_RANK = "racerData_PlayerRank";
  static constexpr const char* RACE_CURRENT_RANK = "racerDatas_CurrentRank";
  static constexpr const char* RACE_ALL_RACERS_FINISHED = "racerDatas_allRacersFinished";
  // The prefix ends with an underscore and the suffixes begin with one, so the bare index goes
  // between them: racer 2 has its name under "racersDatas_2_Name".
  static constexpr const char* RACE_PREFIX_DATAS = "racersDatas_";  // with the index of the racer and a suffix
  // This and the following suffixes are no keys on their own. Without prefix and index, all racers
  // would share one entry.
  static constexpr const char* RACE_BOT_SUFFIX_TIMER_PER_LEVEL = "_TimePerLevel";
  static constexpr const char* RACE_BOT_SUFFIX_LEVEL_TIME_REMAINING = "_LevelTimeRemaining";
  static constexpr const char* RACE_BOT_SUFFIX_LEVEL_REMAINING = "_LevelRemaining";
  static constexpr const char* RACE_BOT_SUFFIX_NAME = "_Name";
  static constexpr const char* RACE_BOT_SUFFIX_COUNTRY = "_CountryCode";
  static constexpr const char* RACE_BOT_SUFFIX_RANK = "_Rank";
};

}  // namespace game
