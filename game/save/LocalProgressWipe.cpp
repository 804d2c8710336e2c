#include "game/save/LocalProgressWipe.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "game/kits/Constants.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/kits/PlayerPrefsLong.h"
#include "game/save/DeviceProgress.h"
#include "game/save/MissionsData.h"
#include "game/save/SaveData.h"
#include "game/save/SaveFileStore.h"
#include "sdk/ads/MorvikAds.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"

namespace game {
using engine::Preferences;
using Keys = PlayerPrefsKeys;
using Known = Constants::ABTests;

namespace {
// What has a name of its own, also most of what the sections of the save have.
std::vector<std::string> Named() {
  return {Keys::VORTEL_CURRENT_LEVEL.Key(),
          Keys::VORTEL_CURRENT_MAX_LEVEL,
          Keys::VORTEL_BEST_SCORE,
          Keys::BONUSEND_PLATFORMS.Key(),
          Keys::DYNAMIC_DIFFICULTY,
          Keys::VORTEL_CURRENT_MAX_OPENNED_CHEST,
          Keys::SAGAMAP_ZONING_APPEAR_LEVEL,
          Keys::EXOTIC_BONUS_LEVELS.Key(),
          Keys::EXOTIC_BOSS_LEVELS.Key(),
          Keys::MISSION.Key(),
          Keys::EXOTIC_BONUS_CURRENT_LEVEL.Key(),
          Keys::EXOTIC_BOSS_CURRENT_LEVEL.Key(),
          Keys::EXOTIC_BONUS_TRY,
          Keys::EXOTIC_BOSS_TRY,
          Keys::EXOTIC_SHOWED_POPUP,
          Keys::VORTEL_ALREADY_PLAYED_LEVEL,
          Keys::EXOTIC_BONUS_WAS.Key(),
          Keys::EXOTIC_BOSS_WAS.Key(),
          Keys::MISSION_WAS.Key(),
          Keys::SAGAMAP_SKIP_NEXT_AUTOSTART,
          Keys::VORTEL_SESSIONS_COUNT,
          Keys::VORTEL_FAILS_COUNT,
          Keys::VORTEL_DATE_INITIALIZED,
          Keys::MISSION_SELECTED_ID,
          Keys::MISSION_LAST_SELECTED,
          Keys::VORTEL_CURRENCY,
          Keys::VORTEL_GEM,
          Keys::WALLET_CHEST_KEYS,
          Keys::BOOSTER_SHIELDS,
          Keys::BOOSTER_FEVERS,
          Keys::BOOSTER_MIDAS_HANDS,
          Keys::EVENT_HELD_BONUS_POINTS,
          Keys::EVENT_BONUS_POINTS,
          Keys::BOOSTER_VIDEOS,
          Keys::BOOSTER_LAST_SELECTED,
          Keys::SKIN_SELECTED,
          Keys::SKIN_STARTING,
          Known::Skin::c_NEW_SKIN_FIRST_SELECTION,
          Known::BuyButton::c_SKIN_PRICE_FACTOR,
          Known::RVTimer::c_CLICKED_RV_TIMER,
          Keys::VORTEL_SKIN_CURRENT,
          Keys::VORTEL_SKIN_AUTO_EQUIPED,
          Keys::VORTEL_SKIN_NEW_UNLOCKED,
          Keys::VORTEL_SKIN_UNLOCK_COUNT,
          Keys::SKIN_SHOP_VISITED,
          Keys::CHEST_KEY_LEVEL,
          Keys::CHEST_KEYS,
          Keys::LETTER_LEVEL,
          Keys::LETTERS,
          Keys::LETTERS_WORD,
          Keys::WORD_HUNT_EVENT,
          Keys::WORD_HUNT_WORDS,
          Keys::WORD_HUNT_WORD_INDEX,
          Keys::WORD_HUNT_SEEN,
          Keys::WORD_HUNT_PRIZE_CLAIMED,
          Keys::WORD_HUNT_GRANTED_SKIN,
          Keys::WORD_HUNT_GRANTED_COINS,
          Keys::WORD_HUNT_CLOSED,
          Keys::WORD_HUNT_PRIZE_PENDING,
          Keys::WORD_HUNT_PRIZE_SKIN,
          Keys::WORD_HUNT_PRIZE_COINS,
          Keys::MISSION_ONBOARDED,
          Keys::MISSION_TAB_ONBOARDED,
          Keys::MISSION_FORCE_NEW_MISSION_FEEDBACK,
          Keys::MISSION_NAVBAR_BUTTON,
          Keys::MISSION_DID_FIRST,
          Keys::EXOTIC_BONUS_DID_FIRST,
          Keys::EXOTIC_BOSS_DID_FIRST,
          Keys::SINGULAR_MISSION_EVENT,
          Keys::SINGULAR_MISSION_INDEX,
          Keys::SINGULAR_MISSION_TRACKED,
          Keys::SURVEY_SHOWN_COUNT,
          Keys::SURVEY_FIRST_SESSION,
          Keys::SURVEY_TAKEN,
          Keys::RACE_IN_PROGRESS,
          Keys::RACE_JUST_FINISHED,
          Keys::RACE_START_TIME,
          Keys::RACE_START_LEVEL,
          Keys::RACE_END_LEVEL,
          Keys::RACE_NEXT_TIME_TO_ASK,
          Keys::RACE_DID_FREE_TRY,
          Keys::RACE_PLAYER_LEVEL_REMAINING,
          Keys::RACE_PLAYER_RANK,
          Keys::RACE_CURRENT_RANK,
          Keys::RACE_ALL_RACERS_FINISHED,
          Keys::LEAGUE_CURRENT,
          Keys::LEAGUE_RANK,
          Keys::LEAGUE_MAXED,
          Keys::LEADERBOARD_RANK,
          Keys::LEADERBOARD_SCORE,
          Keys::PROFILE_NAME,
          Keys::PROFILE_FIRST_TRY_WINS,
          Keys::EXOTIC_LAST_BONUS,
          Keys::EXOTIC_LAST_BOSS,
          Keys::EXOTIC_COUNTED_LEVEL,
          Keys::LEAGUE_CHEST,
          Keys::LEAGUE_CHEST_COINS_ONLY,
          Keys::SAGAMAP_FIRST_COIN_CHEST,
          Keys::SAGAMAP_DECLINED_CHEST,
          Keys::SAGAMAP_WAITING_CHEST,
          Keys::PROFILE_PICTURE,
          Keys::LEAGUE_LADDER_VISITED,
          Keys::WORD_HUNT_FOUND,
          Keys::WORD_HUNT_LETTERS,
          Keys::WORD_HUNT_PLAIN_LETTERS};
}
constexpr const char* LongKeys[] = {Keys::VORTEL_BEST_SCORE, Keys::LEADERBOARD_SCORE};  // see PlayerPrefsLong
constexpr const char* Former[] = {"VTL_SeasonalWordHunt_DebugOverride"};  // what only earlier releases wrote
constexpr const char* SkinMenus[] = {"Skin", "Splash"};
constexpr const char* SkinPrefix = Known::Skin::c_SKIN_DATA_ID;
constexpr const char* SkinSuffixes[] = {Known::Skin::c_SKIN_UNLOCKED_ID, Known::Skin::c_SKIN_SELECTED_UNLOCKED_ID,
                                        Known::Skin::c_SKIN_RVCOUNT_ID};
constexpr struct {
  int first, last;
} SkinIdRanges[] = {{0, 199}, {1000, 1099}, {99999, 99999}};
constexpr const char* SkinChallengeNames[] = {"TwoLevelsWitoutFail", "TenAccelerators", "BonusLevelWithoutTouch",
                                              "OneBounceOnly",       "FiveBonusLevels", "ThirtyLevel",
                                              "UpsideDown",          "SixFloors"};
constexpr const char* LevelTypes[] = {"NORMAL", "ASRM", "BOSS", "ENDLESS", "MISSION", "FRUITS"};
constexpr int ChallengeSlots = 40, RaceBots = 4, LevelTryCountCap = 20000;

void DeleteNumbered(const std::string& name, int first, int last, const std::string& suffix = "") {
  for (int i = first; i <= last; ++i) Preferences::Delete(name + std::to_string(i) + suffix);
}

void DeleteTries(int levels) {
  for (const char* type : LevelTypes) DeleteNumbered(std::string(Keys::LEVEL_TRY_COUNT_PREFIX) + type + "_", 0, levels);
}

void DeleteSkins() {
  for (const auto& [first, last] : SkinIdRanges) {
    for (const char* suffix : SkinSuffixes) DeleteNumbered(SkinPrefix, first, last, suffix);
  }
  for (const char* name : SkinChallengeNames)
    Preferences::Delete(std::string(Keys::VORTEL_SKIN_ACHIEVEMENT_PREFIX) + name);
  DeleteNumbered(Keys::VORTEL_SKIN_ACHIEVEMENT_DONE_PREFIX, 4, 3 + static_cast<int>(std::size(SkinChallengeNames)));
}

void DeleteMissions() {
  const auto deleteCompleted = [](int id) { Preferences::Delete(Keys::MISSION_COMPLETED_PREFIX + std::to_string(id)); };
  deleteCompleted(0);  // of a mission without a number
  std::ranges::for_each(MissionsData::KnownMissionIds, deleteCompleted);
  for (const char* event : MissionsData::KnownSingularEvents) {
    for (const char* prefix : {Keys::SINGULAR_MISSION_PROGRESS_PREFIX, Keys::SINGULAR_MISSION_COUNT_PREFIX,
                               Keys::SINGULAR_MISSION_TARGET_PREFIX}) {
      Preferences::Delete(std::string(prefix) + event);
    }
  }
  for (const char* name : {Keys::CHALLENGE_COUNTER, Keys::CHALLENGE_DONE, Keys::CHALLENGE_REWARDED}) {
    DeleteNumbered(name, 0, ChallengeSlots - 1);
  }
}

void DeleteRace() {
  for (const char* suffix :
       {Keys::RACE_BOT_SUFFIX_TIMER_PER_LEVEL, Keys::RACE_BOT_SUFFIX_LEVEL_TIME_REMAINING,
        Keys::RACE_BOT_SUFFIX_LEVEL_REMAINING, Keys::RACE_BOT_SUFFIX_NAME, Keys::RACE_BOT_SUFFIX_COUNTRY,
        Keys::RACE_BOT_SUFFIX_RANK, Keys::RACE_BOT_SUFFIX_PICTURE}) {
    DeleteNumbered(Keys::RACE_PREFIX_DATAS, 0, RaceBots - 1, suffix);
  }
}

// One that cannot be deleted is written over instead. Throws when the device refuses that, too.
void DeleteWorld() {
  try {
    SaveFileStore::Delete(engine::Files::PlayerFolder(), "WorldMap");
  } catch (...) {
    base::LogException("[LocalProgressWipe]");
    engine::Files::Write(SaveFileStore::PathFor(engine::Files::PlayerFolder(), "WorldMap"), "{}");
  }
}
}  // namespace

const std::vector<std::string>& LocalProgressWipe::StaticKeys() {
  static const std::vector<std::string> keys = [] {
    std::vector<std::string> all = Named();
    for (const char* key : LongKeys) all.push_back(std::string(key) + PlayerPrefsLong::Suffix);
    for (const char* menu : SkinMenus) all.push_back(std::string(Keys::VORTEL_SKIN_MENU_PREFIX) + menu);
    all.insert(all.end(), std::begin(Former), std::end(Former));
    all.insert(all.end(), DeviceProgress::Keys().begin(), DeviceProgress::Keys().end());
    return all;
  }();
  return keys;
}

void LocalProgressWipe::Run() {
  const int level = std::max(Preferences::GetInt(Keys::VORTEL_CURRENT_MAX_LEVEL),
                             Preferences::GetInt(Keys::VORTEL_CURRENT_LEVEL.Key()));
  DeleteTries(std::min(level, LevelTryCountCap - 2) + 2);  // stored with the level: a start after a kill knows none
  SaveData::DeleteAll();
  SaveData::Unload();
  for (const std::string& key : StaticKeys()) Preferences::Delete(key);
  DeleteSkins();
  DeleteMissions();
  DeleteRace();
  sdk::MorvikAds::RewardedVideo::ForgetOwed();
  sdk::AnalyticsStorageHelper::Instance().ForgetPlayer();
  Preferences::SaveAnew();  // his name and his photo are nobody else's
  DeleteWorld();
}

}  // namespace game
