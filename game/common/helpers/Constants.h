/*
 * Gives the features one shared definition for each text or number that several places have to
 * agree on. The nested structs only serve as scopes, so one member name can stand for different
 * texts, and the full path decides which is meant. Nearly all members are static constexpr: they
 * need no object and no definition in a source file, and code that uses them must be compiled
 * again after a change. The exception is c_SPLASH_ID, a function whose result depends on the
 * configuration at run time.
 */
#pragma once

namespace game {

// Names of analytics events and of their values, names of folders, and a few numbers, sorted by feature. Do not change
// the texts: reports and stored data depend on them.
struct Constants {
  // All numbers are in this group; Vibration and Tracking hold only texts.
  struct ABTests {
    struct Animations {
      static constexpr const char* c_OPEN_CHEST_ANIM = "isOpening";
      static constexpr float c_OPEN_CHEST_ANIM_WAIT_TIME = 0.8325f;
      // Equal to c_CHEST_OPEN_ANIM__COMPLETE_TIME, but defined separately: changing one leaves the
      // other at 2.0.
      static constexpr float c_NO_THANKS_ACTIVATE_TIME = 2.0f;
      static constexpr float c_CHEST_OPEN_ANIM__COMPLETE_TIME = 2.0f;
    };
    struct Skin {
      // "Skins" is also the end of "NewSkins" and "SeasonalSkins". Compare whole folder names,
      // since a search for a part of the name would match all three.
      static constexpr const char* c_SKIN_FOLDER_ID = "Skins";
      static constexpr const char* c_NEW_SKIN_FOLDER_ID = "NewSkins";
      static constexpr const char* c_SEASONAL_SKIN_FOLDER_ID = "SeasonalSkins";
      static constexpr float c_SKIN_MESH_SCALE_FACTOR = 6.0f;
      static constexpr const char* c_SKIN_SELECTED_ID = "SkinSelected";
      static constexpr const char* c_SKIN_DATA_ID = "Skin";
      // Tracking::Shop::Skin has a member of the same name with the text "SkinUnlocked". Code that
      // picks the wrong scope still compiles, but uses another name.
      static constexpr const char* c_SKIN_UNLOCKED_ID = "Unlocked";
      static constexpr const char* c_SKIN_SELECTED_UNLOCKED_ID = "SelectedUnlocked";
      static constexpr const char* c_SKIN_RVCOUNT_ID = "RVCount";
      static constexpr const char* c_SKIN_TRACKING_ID = "RVSkin";
      // Already contains "Morvik_", like c_SKIN_PRICE_FACTOR and c_CLICKED_RV_TIMER below. An
      // AbstractPersistenceController would add its own start again: with the prefix "Shop", the
      // entry would be "Morvik_Shop_Morvik_NewSkinFirstSelection", which is not the entry that
      // Preferences keeps under the plain text.
      static constexpr const char* c_NEW_SKIN_FIRST_SELECTION = "Morvik_NewSkinFirstSelection";
      static constexpr int c_PREVIOUS_SKIN_MAX_ID = 11;
    };
    struct Splash {
      static constexpr int c_SPLASH_COUNT = 20;
      // Needs parentheses, and does not work where the compiler wants a constant, such as in a
      // static_assert. The configuration has to be ready before the first call: if both of its
      // switches are off at that moment, the name stays "Splash" even if one is turned on later.
      static const char* c_SPLASH_ID();  // name of the pool of splats; the configuration decides at the first call
    };
    struct BuyButton {
      // Keep this at or below the maximum. With both ends included, the range has 27 - 21 + 1 = 7
      // whole numbers; a draw that excludes its upper end needs 28 to reach 27.
      static constexpr int c_MIN_LOTTERY_COUNT = 21;
      static constexpr int c_MAX_LOTTERY_COUNT = 27;
      static constexpr const char* c_SKIN_PRICE_FACTOR = "Morvik_SkinPriceFactor";
    };
    struct Boost {
      // Larger than 1, so it is no probability between 0 and 1. Compared with a random number from
      // 0 to 1, it would be the larger one every time.
      static constexpr float c_RANDOM_BOOST_CHANCE = 3.0f;
    };
    struct TrophyRoad {
      // This count and the next differ by one, and neither is derived from the other. An array
      // sized with this one has the indexes 0 to 3, so a loop over the other count would run past
      // its end.
      static constexpr int c_MAX_POINT_COUNT = 4;
      static constexpr int c_TROPHY_ROAD_POINT_COUNT = 5;
      static constexpr const char* c_TROPHY_ROAD_TRACKING_ID = "RVTrophyRoad";
    };
    struct WheelOfFortune {
      // An integer: multiplying whole amounts keeps them whole, but 1 / c_WHEEL_FACTOR is 0.
      static constexpr int c_WHEEL_FACTOR = 3;
    };
    struct RVTimer {
      static constexpr const char* c_CLICKED_RV_TIMER = "Morvik_ClickedRVTimer";
    };
    struct Player {
      static constexpr const char* c_REVIVE_TRACKING_ID = "RVRevive";
      static constexpr int c_COINS_GAIN_COUNT = 50;
    };
    struct Score {
      // Tracking::Score repeats this text in a definition of its own, so a change here does not
      // reach the other one.
      static constexpr const char* c_BEST_SCORE_ID = "bestScore";
    };
  };
  struct Vibration {
    // Has no "Morvik_" in front. Used directly as a key of Preferences, it names a different entry
    // than through an AbstractPersistenceController, which adds its prefix. Reading and writing
    // must go the same way.
    static constexpr const char* c_VIBRATION_ID = "VibrationOn";
  };
  // The spelling follows no single style: "Action", "event_name" and "fevercount" stand side by
  // side. Capitals and underscores are part of each name. To compare such a text, use its
  // characters, for example through std::string_view, because == on two const char* compares
  // addresses.
  struct Tracking {
    static constexpr const char* c_EVENT_CATEGORY_ID = "event_category";
    static constexpr const char* c_EVENT_NAME_ID = "event_name";
    static constexpr const char* c_ACTION_ID = "Action";
    static constexpr const char* c_ACTION_FROM_ID = "ActionFrom";
    static constexpr const char* c_TAP_ID = "Tap";
    static constexpr const char* c_BUTTON_LABEL_ID = "ButtonLabel";
    static constexpr const char* c_NOTHANKS_LABEL_ID = "NoThanks";
    static constexpr const char* c_GAME_COUNT_ID = "game_count";
    struct Level {
      static constexpr const char* c_LEVEL_NUMBER_ID = "LevelNumber";
      static constexpr const char* c_LEVEL_STARTED_ID = "LevelStarted";
      static constexpr const char* c_LEVEL_PASSED_ID = "LevelPassed";
      static constexpr const char* c_LEVEL_FAILED_ID = "LevelFailed";
      // The text says "LevelRetried", not "LevelRetry" as the constant suggests. Look up a
      // reported name by its text.
      static constexpr const char* c_LEVEL_RETRY_ID = "LevelRetried";
      static constexpr const char* c_SESSION_START_ID = "SessionStart";
      static constexpr const char* c_LEVEL_PLATFORMSCOUNT_ID = "PlatformsCount";
      static constexpr const char* c_LEVEL_COMPLETION_ID = "Completion";
      static constexpr const char* c_LEVEL_BOOSTCOUNT_ID = "BoostCount";
      static constexpr const char* c_LEVEL_BOOSTUSED_ID = "BoostUsed";
      static constexpr const char* c_LEVEL_PLATFORMTYPE_ID = "PlatformType";
      static constexpr const char* c_LEVEL_PLATFORMINDEX_ID = "PlatformIndex";
      static constexpr const char* c_LEVEL_BOOSTSTARTED_ID = "BoostStarted";
      static constexpr const char* c_LEVELTYPE_ID = "level_type";
      static constexpr const char* c_FEVER_COUNT_ID = "fevercount";
      static constexpr const char* c_FEVER_PLATFORM_COUNT_ID = "feverplatformcount";
      static constexpr const char* c_LEVEL_REVIVE_COUNT_ID = "reviveCount";
      static constexpr const char* c_FIRST_TRY_ID = "first_try";
      static constexpr const char* c_TRY_COUNT_ID = "try_count";
    };
    struct ExoticLevels {
      // Boss and ASMR levels have the same four endings, so code can choose between matching
      // pairs, such as "BossLevelPlay" and "AsmrLevelPlay". "ExoticLevelNumber" is a third text
      // for the number only, with no popup, play or skip beside it.
      static constexpr const char* c_BOSSLEVEL_NUMBER_ID = "BossLevelNumber";
      static constexpr const char* c_BOSSLEVEL_POPUP = "BossLevelPopUp";
      static constexpr const char* c_BOSSLEVEL_PLAY = "BossLevelPlay";
      static constexpr const char* c_BOSSLEVEL_SKIP = "BossLevelSkip";
      static constexpr const char* c_ASMRLEVEL_NUMBER_ID = "AsmrLevelNumber";
      static constexpr const char* c_ASMRLEVEL_POPUP = "AsmrLevelPopUp";
      static constexpr const char* c_ASMRLEVEL_PLAY = "AsmrLevelPlay";
      static constexpr const char* c_ASMRLEVEL_SKIP = "AsmrLevelSkip";
      static constexpr const char* c_EXOTIC_LEVEL_NUMBER_ID = "ExoticLevelNumber";
    };
    struct NavBar {
      static constexpr const char* c_NAVBAR_ID = "NavBar";
      static constexpr const char* c_NAVBAR_BUTTON_ID = "NavBarButtonType";
    };
    struct NewSkinShop {
      static constexpr const char* c_NEWSKINSHOP_ID = "NewSkinShop";
      static constexpr const char* c_NEWSKINSHOP_TAB_ID = "NewSkinShopTabID";
    };
    struct RaceMode {
      static constexpr const char* c_RACE_STARTED_ID = "RaceStarted";
      static constexpr const char* c_RACE_FINISHED_ID = "RaceFinished";
      static constexpr const char* c_DOUBLE_REWARD_ID = "double_reward";
      static constexpr const char* c_COIN_GAIN_ID = "coin_gain";
    };
    struct SingularMission {
      static constexpr const char* c_SINGULAR_MISSION_STARTED_ID = "SingularMissionStarted";
      static constexpr const char* c_SINGULAR_MISSION_COMPLETED_ID = "SingularMissionCompleted";
      static constexpr const char* c_SINGULAR_MISSION_TYPE_ID = "mission_type";
      static constexpr const char* c_SINGULAR_MISSION_COUNT_ID = "mission_count";
      static constexpr const char* c_SINGULAR_MISSION_COIN_ID = "coin";
    };
    struct LifeSystem {
      static constexpr const char* c_LIFESYSTEM_LIVESUSED_ID = "lives_used";
    };
    struct View {
      static constexpr const char* c_MAIN_VIEW_ID = "MainMenuView";
    };
    struct Currency {
      static constexpr const char* c_CURRENCY_CURRENT_AMOUNT_ID = "CurrentCurrencyAmount";
      static constexpr const char* c_ADD_CURRENCY_RV_ID = "AddCurrency";
      // The text is also the end of "CurrentCurrencyAmount" above, so a search for this part finds
      // both.
      static constexpr const char* c_CURRENCY_RV_COUNT_ID = "CurrencyAmount";
      static constexpr const char* c_CURRENCY_RV_ACTION_ID = "AddCurrencyInShopAfterRV";
      static constexpr const char* c_CURRENCY_COIN_BALANCE_ID = "coin_balance";
    };
    struct Shop {
      static constexpr const char* c_SHOP_NOTIF_ID = "ShopHasNotification";
      static constexpr const char* c_OPEN_SHOP_ID = "OpenShop";
      // Within Tracking::Shop, plain Skin means this struct and hides the outer scopes. The other
      // one has to be written as ABTests::Skin.
      struct Skin {
        static constexpr const char* c_SKIN_UNLOCKED_ID = "SkinUnlocked";
        static constexpr const char* c_SKIN_EQUIPPED_ID = "SkinEquipped";
        static constexpr const char* c_SKIN_ID = "SkinID";
        static constexpr const char* c_SKIN_NAME_ID = "SkinName";
        static constexpr const char* c_STARTING_SKIN_ID = "StartingSkinId";
        static constexpr const char* c_SKIN_TYPE_ID = "SkinType";
        static constexpr const char* c_SKIN_PAGE_INDEX_ID = "SkinPageIndex";
        static constexpr const char* c_SKIN_COST_ID = "SkinCost";
        static constexpr const char* c_SKIN_ACHIEVEMENT_ID = "SkinAchievementID";
        static constexpr const char* c_SKIN_RVWATCHED_ID = "SkinRVWatched";
        static constexpr const char* c_SKIN_RVUNLOCKCOUNT_ID = "SkinRVUnlockCount";
        static constexpr const char* c_SKIN_INCREASE_RV_ID = "SkinIncreaseRVCount";
        static constexpr const char* c_SKIN_AUTO_EQUIP_ID = "automatic_equip";
      };
    };
    struct Score {
      static constexpr const char* c_BEST_SCORE_ID = "bestScore";
    };
    struct ChestRoad {
      static constexpr const char* c_NOTHANKS_ID = "NoThanksChest";
      // The text mentions no chest, and it shares its start with "SkinUnlocked" of the shop. A
      // filter on "SkinUnlock" would mix the two.
      static constexpr const char* c_CLAIM_CHEST_ID = "SkinUnlockRV";
      static constexpr const char* c_EQUIP_CHEST_ID = "EquipChestRV";
    };
    struct SagaMap {
      static constexpr const char* c_BUTTONVISIT_ID = "SagaMapButtonVisit";
      static constexpr const char* c_PLAYCLICKED_ID = "SagaMapPlayClick";
      static constexpr const char* c_PROGRESS_ID = "SagaMapProgress";
      static constexpr const char* c_SELECTEDLEVELNUMBER_ID = "SagaMapLevelNumber";
    };
    struct ChestRoom {
      static constexpr const char* c_KEYCOLLECT_ID = "CRKeyCollect";
      static constexpr const char* c_CHESTROOMOPEN_ID = "CROpen";
      static constexpr const char* c_CHESTOPEN_ID = "CRChestOpen";
      static constexpr const char* c_CRCHEST_COINS_ID = "CRChestCoins";
    };
    struct LetterCollection {
      static constexpr const char* c_LETTERCOLLECT_ID = "LetterCollected";
      // The shortened "LetterCReward" is the complete name; a filter on "LetterCollect" finds only
      // the text above.
      static constexpr const char* c_LETTER_COLLECTION_REWARD_ID = "LetterCReward";
    };
    struct MissionsTab {
      static constexpr const char* c_UNLOCKED_MISSION_ID = "unlocked_mission_level";
      static constexpr const char* c_MISSION_START_ID = "mission_game_start";
      static constexpr const char* c_MISSION_FINISH_ID = "mission_game_finish";
      static constexpr const char* c_POWERUP_COLLECTED_ID = "powerup_collected";
      static constexpr const char* c_POWERUP_USED_ID = "powerup_used";
      static constexpr const char* c_LEVEL_ID = "level";
      // Same text as Tracking::c_GAME_COUNT_ID, again as a separate definition. Inside this
      // struct, the unqualified name means this one.
      static constexpr const char* c_GAME_COUNT_ID = "game_count";
      static constexpr const char* c_MISSION_NAME_ID = "mission_name";
      static constexpr const char* c_POWERUP_TYPE_ID = "powerup_type";
      static constexpr const char* c_ITEMS_COLLECTED_ID = "items_collected";
      static constexpr const char* c_STATUS_ID = "status";
      static constexpr const char* c_REWARD_COUNT_ID = "reward_count";
      static constexpr const char* c_COUNT_ID = "count";
      static constexpr const char* c_RV_TYPE_ID = "rv_type";
      static constexpr const char* c_GAME_LENGTH_ID = "game_length";
    };
    struct League {
      static constexpr const char* c_LEAGUE_ID = "league";
      // A word as general as "name" also turns up in unrelated code. To find its uses, search for
      // the constant, not for the text.
      static constexpr const char* c_LEAGUE_NAME = "name";
    };
  };
};

}  // namespace game
