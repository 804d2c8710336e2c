#include "game/home/races/Race.h"

#include <algorithm>

#include "base/DeviceClock.h"
#include "base/Log.h"
#include "base/Random.h"
#include "base/Time.h"
#include "engine/platform/Preferences.h"
#include "game/common/config/Config.h"
#include "game/common/config/RaceConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/Table.h"
#include "game/run/flow/LevelBreak.h"
#include "game/save/PrefsDates.h"
#include "game/save/SaveData.h"
#include "game/save/sections/RaceData.h"

namespace game {
using engine::Preferences;
using Keys = PlayerPrefsKeys;
constexpr const char* unknownName = "Disconnected Player";

RECORD_FIELDS(RaceRules, raceLenght, changeRacerTimerPerLevelEveryLevel, freeTryMultiplier, coinPerRank, coinReward)

namespace {
struct RewardsTable {
  RaceRules raceMode;
  static const base::Record& Fields();
};
RECORD_FIELDS(RewardsTable, raceMode)

std::string KeyOf(std::size_t racer, const char* suffix) {
  return Keys::RACE_PREFIX_DATAS + std::to_string(racer) + suffix;
}

int RandomTime() {
  const KWZRaceModeRemoteConfig& config = Config<KWZRaceModeRemoteConfig>();
  const float least = config.RaceModeRacersMinTimePerLevel;
  const float most = std::max(least, config.RaceModeRacersMaxTimePerLevel);
  return std::max(1, static_cast<int>(base::Random::Shared().Between(least, most)));
}
}  // namespace

const RaceRules& RaceRules::Get() {
  static const RaceRules& rules = ReadTable<RewardsTable>("tables/rewards.json").raceMode;
  return rules;
}

// ---- stored state ----

bool Race::IsInProgress() { return Preferences::GetInt(Keys::RACE_IN_PROGRESS) != 0; }
bool Race::IsOver() { return Preferences::GetInt(Keys::RACE_JUST_FINISHED) != 0; }
bool Race::HasRacedBefore() { return Preferences::GetInt(Keys::RACE_DID_FREE_TRY) != 0; }
int Race::StartLevel() { return Preferences::GetInt(Keys::RACE_START_LEVEL, Keys::VORTEL_CURRENT_LEVEL.Get(0)); }

// With an unknown date, the start is stored as a time in 1970. In this case the ten minutes count from the moment when
// the date is known.
static void StoreStart() {
  constexpr std::int64_t year = 365 * 86400;
  const std::int64_t now = base::Date::UtcNow().UnixSeconds();
  PrefsDates::WriteBinary(Keys::RACE_START_TIME, base::DeviceClock::IsExact() ? now : now % year);
}
static bool IsOf1970(std::int64_t seconds) { return base::Date::FromUnixSeconds(seconds).Year() == 1970; }
static void CorrectStart() {
  const auto start = PrefsDates::ReadBinary(Keys::RACE_START_TIME);
  if (start && IsOf1970(*start) && base::DeviceClock::IsExact()) StoreStart();
}

bool Race::IsTooOld() {
  const auto start = PrefsDates::ReadBinary(Keys::RACE_START_TIME);
  if (!start || IsOf1970(*start)) return false;
  return base::Date::UtcNow().UnixSeconds() - *start > LongestMinutes * 60;
}

bool Race::HasTimedOut() { return IsOver() && Preferences::GetInt(Keys::RACE_PLAYER_LEVEL_REMAINING) > 0; }

int Race::NextLevelToAsk() {
  const int first = Config<KWZRaceModeRemoteConfig>().RaceModeAskStart - 1;
  const int newest = Preferences::GetInt(Keys::VORTEL_CURRENT_MAX_LEVEL, 0);  // races begin only at new levels
  return std::max({first, newest, Preferences::GetInt(Keys::RACE_NEXT_TIME_TO_ASK, first)});
}

// ---- running a race ----

void Race::SetCourse(int level) {
  Preferences::Set(Keys::RACE_START_LEVEL, level);
  Preferences::Set(Keys::RACE_END_LEVEL, level + RaceRules::Get().raceLenght);
}

Race Race::Begin(int level, const std::vector<PlayerProfile>& rivals) {
  const KWZRaceModeRemoteConfig& config = Config<KWZRaceModeRemoteConfig>();
  const int length = RaceRules::Get().raceLenght;
  DeleteRacersDatas();
  SetCourse(level);
  Preferences::Set(Keys::RACE_NEXT_TIME_TO_ASK, level + config.RaceModeAskLevelCountOnAccepted);
  LevelBreak::Accept(LevelBreak::Screen::Race);
  StoreStart();
  const float slowness = HasRacedBefore() ? 1 : RaceRules::Get().freeTryMultiplier;
  Preferences::Set(Keys::RACE_DID_FREE_TRY, 1);

  Race race;
  race.playerLevelRemaining = length;
  for (std::size_t i = 0; i < RacerCount; ++i) {
    Racer& racer = race.racers[i];
    if (i < rivals.size()) racer.profile = rivals[i];
    racer.timePerLevel = racer.levelTimeRemaining = static_cast<int>(static_cast<float>(RandomTime()) * slowness);
    racer.levelRemaining = length;
  }
  std::string names;
  for (const Racer& racer : race.racers) names += (names.empty() ? "" : ", ") + racer.profile.Name;
  base::LogInfo("Race: from level {}, against {}", level + 1, names);
  race.Save();
  Preferences::Set(Keys::RACE_JUST_FINISHED, 0);
  Preferences::Set(Keys::RACE_IN_PROGRESS, 1);
  return race;
}

void Race::Refuse(int level) {
  const int usual = Config<KWZRaceModeRemoteConfig>().RaceModeAskLevelCountOnRefused;
  Preferences::Set(Keys::RACE_NEXT_TIME_TO_ASK, level + LevelBreak::Refuse(LevelBreak::Screen::Race, usual));
}

void Race::Tick(const std::function<void(int racer)>& wonLevel) {
  int running = 0;
  for (int i = 0; i < RacerCount; ++i) {
    Racer& racer = racers[static_cast<std::size_t>(i)];
    if (racer.levelRemaining <= 0) continue;
    ++running;
    if (--racer.levelTimeRemaining > 0) continue;
    --racer.levelRemaining;
    if (racer.levelRemaining > 0) {
      racer.levelTimeRemaining = racer.timePerLevel;
    } else {
      racer.rank = ++currentRank_;
    }
    wonLevel(i);
  }
  if (running > 0) return;
  allRacersFinished = true;
  SaveRacerDatas();
}

void Race::ChangePace(int racer) {
  Racer& changed = racers[static_cast<std::size_t>(racer)];
  changed.timePerLevel = RandomTime();
  if (changed.levelRemaining > 0) changed.levelTimeRemaining = changed.timePerLevel;
  Preferences::Set(KeyOf(static_cast<std::size_t>(racer), Keys::RACE_BOT_SUFFIX_TIMER_PER_LEVEL), changed.timePerLevel);
}

void Race::WinLevel() {
  if (playerLevelRemaining <= 0) return;
  if (--playerLevelRemaining == 0) {
    playerRank = ++currentRank_;
    ForceRacersEnd();
    RaceOver();
  }
  Save();
}

void Race::GiveUp(int level) {
  // Without Refuse, which would count a refusal: the player had accepted this race.
  const int usual = Config<KWZRaceModeRemoteConfig>().RaceModeAskLevelCountOnRefused;
  Preferences::Set(Keys::RACE_NEXT_TIME_TO_ASK, level + usual);
  ForceRacersEnd();
  RaceOver();
  Save();
}

// Gives the remaining rivals the ranks behind the player, in their order.
void Race::ForceRacersEnd() {
  base::LogInfo("Forcing Racers Ranks");
  for (Racer& racer : racers) {
    if (racer.rank == 0) racer.rank = ++currentRank_;
  }
  allRacersFinished = true;
}

void Race::RaceOver() {
  base::LogInfo("Race Over");
  Preferences::Set(Keys::RACE_IN_PROGRESS, 0);
  Preferences::Set(Keys::RACE_JUST_FINISHED, 1);
}

void Race::End() {
  RaceData& save = SaveData::Race();
  save.RefreshFromPlayerPrefs();  // the save must know that this race is over before its preferences are deleted
  DeleteRacersDatas();
  Preferences::Delete(Keys::RACE_IN_PROGRESS);
  Preferences::Delete(Keys::RACE_JUST_FINISHED);
  if (save.InProgress) save.WriteToPlayerPrefs();  // the player has begun another race on another device
}

int Race::GetRacerProgress(int racer) const {
  return RaceRules::Get().raceLenght - racers.at(static_cast<std::size_t>(racer)).levelRemaining;
}

// ---- storing ----

void Race::DeleteRacersDatas() {
  base::LogInfo("[RaceModeManager] Deleting Racers Datas");
  for (const char* key : {Keys::RACE_START_TIME, Keys::RACE_PLAYER_LEVEL_REMAINING, Keys::RACE_PLAYER_RANK,
                          Keys::RACE_CURRENT_RANK, Keys::RACE_ALL_RACERS_FINISHED}) {
    Preferences::Delete(key);
  }
  for (std::size_t i = 0; i < RacerCount; ++i) {
    for (const char* suffix :
         {Keys::RACE_BOT_SUFFIX_TIMER_PER_LEVEL, Keys::RACE_BOT_SUFFIX_LEVEL_TIME_REMAINING,
          Keys::RACE_BOT_SUFFIX_LEVEL_REMAINING, Keys::RACE_BOT_SUFFIX_NAME, Keys::RACE_BOT_SUFFIX_COUNTRY,
          Keys::RACE_BOT_SUFFIX_RANK, Keys::RACE_BOT_SUFFIX_PICTURE}) {
      Preferences::Delete(KeyOf(i, suffix));
    }
  }
}

void Race::SaveRacerDatas() const {
  base::LogInfo("[RaceModeManager] Saving Racers Datas");
  Preferences::Set(Keys::RACE_CURRENT_RANK, currentRank_);
  Preferences::Set(Keys::RACE_ALL_RACERS_FINISHED, allRacersFinished ? 1 : 0);
  for (std::size_t i = 0; i < RacerCount; ++i) {
    const Racer& racer = racers[i];
    Preferences::Set(KeyOf(i, Keys::RACE_BOT_SUFFIX_TIMER_PER_LEVEL), racer.timePerLevel);
    Preferences::Set(KeyOf(i, Keys::RACE_BOT_SUFFIX_LEVEL_TIME_REMAINING), racer.levelTimeRemaining);
    Preferences::Set(KeyOf(i, Keys::RACE_BOT_SUFFIX_LEVEL_REMAINING), racer.levelRemaining);
    Preferences::Set(KeyOf(i, Keys::RACE_BOT_SUFFIX_RANK), racer.rank);
  }
}

void Race::Save() const {
  SaveRacerDatas();
  Preferences::Set(Keys::RACE_PLAYER_LEVEL_REMAINING, playerLevelRemaining);
  Preferences::Set(Keys::RACE_PLAYER_RANK, playerRank);
  for (std::size_t i = 0; i < RacerCount; ++i) {
    const PlayerProfile& profile = racers[i].profile;
    Preferences::Set(KeyOf(i, Keys::RACE_BOT_SUFFIX_NAME), profile.Name);
    Preferences::Set(KeyOf(i, Keys::RACE_BOT_SUFFIX_COUNTRY), profile.Country ? profile.Country->Code : "US");
    Preferences::Set(KeyOf(i, Keys::RACE_BOT_SUFFIX_PICTURE), profile.Picture);
  }
}

Race Race::Load() {
  CorrectStart();
  Race race;
  const int length = RaceRules::Get().raceLenght;
  const auto readRank = [](const std::string& key) { return std::clamp(Preferences::GetInt(key), 0, RacerCount + 1); };
  race.currentRank_ = readRank(Keys::RACE_CURRENT_RANK);
  race.allRacersFinished = Preferences::GetInt(Keys::RACE_ALL_RACERS_FINISHED) == 1;
  race.playerLevelRemaining = std::clamp(Preferences::GetInt(Keys::RACE_PLAYER_LEVEL_REMAINING), 0, length);
  race.playerRank = readRank(Keys::RACE_PLAYER_RANK);
  bool knowsAll = true;
  for (std::size_t i = 0; i < RacerCount; ++i) {
    Racer& racer = race.racers[i];
    const auto read = [i](const char* suffix, int otherwise) {
      return Preferences::GetInt(KeyOf(i, suffix), otherwise);
    };
    const int storedTime = read(Keys::RACE_BOT_SUFFIX_TIMER_PER_LEVEL, 0);
    const int fullTime = racer.timePerLevel = storedTime > 0 ? storedTime : RandomTime();
    racer.levelTimeRemaining = std::clamp(read(Keys::RACE_BOT_SUFFIX_LEVEL_TIME_REMAINING, fullTime), 0, fullTime);
    racer.levelRemaining = std::clamp(read(Keys::RACE_BOT_SUFFIX_LEVEL_REMAINING, length), 0, length);
    racer.rank = readRank(KeyOf(i, Keys::RACE_BOT_SUFFIX_RANK));
    const std::string name = Preferences::GetText(KeyOf(i, Keys::RACE_BOT_SUFFIX_NAME), unknownName);
    knowsAll &= !name.empty() && name != unknownName;
    const std::string country = Preferences::GetText(KeyOf(i, Keys::RACE_BOT_SUFFIX_COUNTRY), "US");
    racer.profile = PlayerProfileGenerator::GetProfile(name, country);
    racer.profile.Picture = Preferences::GetText(KeyOf(i, Keys::RACE_BOT_SUFFIX_PICTURE));
  }
  const std::vector<PlayerProfile> others = PlayerProfileGenerator::GetRandomProfiles(RacerCount);
  for (std::size_t i = 0; i < std::min(others.size(), race.racers.size()); ++i) {
    PlayerProfile& profile = race.racers[i].profile;
    if (!knowsAll) profile.Name = others[i].Name;
    if (profile.Picture.empty()) profile.Picture = others[i].Picture;  // missing in earlier releases
    // Keeps the same rivals from now on.
    Preferences::Set(KeyOf(i, Keys::RACE_BOT_SUFFIX_NAME), profile.Name);
    Preferences::Set(KeyOf(i, Keys::RACE_BOT_SUFFIX_PICTURE), profile.Picture);
  }
  return race;
}

}  // namespace game
