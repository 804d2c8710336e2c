#include "game/levels/nextlevel/LevelChoice.h"

#include <algorithm>
#include <utility>

#include "engine/platform/Preferences.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/levels/nextlevel/ExoticLevelSchedule.h"
#include "game/save/sections/ProgressData.h"

namespace game {
using engine::Preferences;
using Keys = PlayerPrefsKeys;

namespace {
struct Kind {
  LevelType type;
  PlayerPrefsBoolAccessor& chosen;
  PlayerPrefsIntAccessor& won;  // 1 if the last level was of this type and was won; for a mission, also if it was not
  const char* everWon;
};
const Kind boss = {LevelType::BOSS, Keys::EXOTIC_BOSS_LEVELS, Keys::EXOTIC_BOSS_WAS, Keys::EXOTIC_BOSS_DID_FIRST};
const Kind bonus = {LevelType::ASRM, Keys::EXOTIC_BONUS_LEVELS, Keys::EXOTIC_BONUS_WAS, Keys::EXOTIC_BONUS_DID_FIRST};
const Kind mission = {LevelType::MISSION, Keys::MISSION, Keys::MISSION_WAS, Keys::MISSION_DID_FIRST};
const Kind* const kinds[] = {&boss, &bonus, &mission};  // if several are chosen, the first one comes next

PlayerPrefsIntAccessor& NumberOf(LevelType exotic) {
  return exotic == LevelType::BOSS ? Keys::EXOTIC_BOSS_CURRENT_LEVEL : Keys::EXOTIC_BONUS_CURRENT_LEVEL;
}
const char* LostTries(LevelType exotic) {
  return exotic == LevelType::BOSS ? Keys::EXOTIC_BOSS_TRY : Keys::EXOTIC_BONUS_TRY;
}
const char* KeyOfLastTaken(LevelType exotic) {
  return exotic == LevelType::BOSS ? Keys::EXOTIC_LAST_BOSS : Keys::EXOTIC_LAST_BONUS;
}

void Forget(PlayerPrefsBoolAccessor& chosen) {
  if (!chosen.Exists()) return;
  chosen.Set(false);  // Delete alone would leave the value in the accessor's cache
  chosen.Delete();
}
}  // namespace

// ---- the next level ----

int LevelChoice::Index() { return std::max(Keys::VORTEL_CURRENT_LEVEL.Get(0), 0); }
LevelType LevelChoice::Type() {
  for (const Kind* kind : kinds) {
    if (kind->chosen.Get(false)) return kind->type;
  }
  return LevelType::NORMAL;
}
bool LevelChoice::IsExotic() { return Type() == LevelType::BOSS || Type() == LevelType::ASRM; }
MissionChoice LevelChoice::Mission() {
  if (!Keys::MISSION.Exists()) return MissionChoice::None;
  return Keys::MISSION.Get(false) ? MissionChoice::Chosen : MissionChoice::Requested;
}
int LevelChoice::Number(LevelType exotic) { return NumberOf(exotic).Get(0); }

// ---- choosing ----

void LevelChoice::SetNumber(LevelType exotic, int number) { NumberOf(exotic).Set(number); }
void LevelChoice::Choose(LevelType type) {
  for (const Kind* kind : kinds) {
    if (kind->type == type) {
      kind->chosen.Set(true);
    } else {
      Forget(kind->chosen);
    }
  }
}
void LevelChoice::RequestMission() {
  GiveUp();  // leaves a boss or bonus level, so that it is offered again after the mission
  Choose(LevelType::NORMAL);
  Keys::MISSION.Set(false);
}

void LevelChoice::Confirm(bool isNewestLevel) {
  const LevelType wanted = std::exchange(*selected, LevelType::NORMAL);
  if (wanted != LevelType::NORMAL) return Choose(wanted);
  Forget(Keys::MISSION);  // also if the mission was requested but never began
  if (!isNewestLevel) GiveUp();
}

void LevelChoice::DropSwitchedOff() {
  const KWZRemoteConfig& config = Config<KWZRemoteConfig>();
  // Calls GiveUp, so that the level is offered again if the configuration switches its type on again.
  if (Type() == LevelType::BOSS ? !config.BossLevels : !config.BonusLevels) GiveUp();
  if (!config.BossLevels) Forget(Keys::EXOTIC_BOSS_LEVELS);
  if (!config.BonusLevels) Forget(Keys::EXOTIC_BONUS_LEVELS);
  if (!Config<KWZMissionConfig>().Mission) Forget(Keys::MISSION);
}

// ---- the end of a level ----

void LevelChoice::Begin() {
  for (const Kind* kind : kinds) kind->won.Set(0);
}
void LevelChoice::Finish() {
  const LevelType type = Type();
  for (const Kind* kind : kinds) {
    if (kind->type != type) continue;
    Preferences::Set(kind->everWon, 1);
    kind->won.Set(1);
    Forget(kind->chosen);
    if (kind != &mission) Preferences::Set(LostTries(type), 0);
  }
}
LevelType LevelChoice::LastWon() {
  for (const Kind* kind : kinds) {
    if (kind->won.Get(0) == 1) return kind->type;
  }
  return LevelType::NORMAL;
}

void LevelChoice::CountLostTry() {
  if (!IsExotic()) return;
  const char* const tries = LostTries(Type());
  Preferences::Set(tries, Preferences::GetInt(tries, 0) + 1);
}
void LevelChoice::GiveUpIfHard() {
  if (IsExotic() && Preferences::GetInt(LostTries(Type()), 0) >= 2) GiveUp();
}
// Returns true if the newest bonus or boss level that the player has reached comes after this one.
static bool IsOlderThanNewest(LevelType exotic, int number) {
  int level = Preferences::GetInt(Keys::VORTEL_CURRENT_MAX_LEVEL, 0);
  const auto isAny = [](int index) {
    return ExoticLevelSchedule::IsScheduled(index, LevelType::BOSS) ||
           ExoticLevelSchedule::IsScheduled(index, LevelType::ASRM);
  };
  while (level > 0 && !isAny(level)) --level;
  return number < ExoticLevelSchedule::CountBefore(level, exotic);
}
void LevelChoice::TryAgain() {
  if (!IsExotic()) return;
  const int level = Preferences::GetInt(Keys::VORTEL_CURRENT_MAX_LEVEL, 0);
  const bool hasOffer = Preferences::GetInt(Keys::EXOTIC_PUT_OFF_LEVEL, level) == level - 1;
  if (hasOffer && !IsOlderThanNewest(Type(), Number(Type()))) return GiveUp();
  Preferences::Set(LostTries(Type()), 0);
}
void LevelChoice::GiveUp() {
  if (!IsExotic()) return;
  Preferences::Set(LostTries(Type()), 0);
  if (const auto last = LastTaken(Type())) SetLastTaken(Type(), *last - 1);  // the level waits on the map again
  // The answer to the newest offer stays when the player leaves an older level.
  if (!IsOlderThanNewest(Type(), Number(Type()))) {
    Preferences::Set(Keys::EXOTIC_SHOWED_POPUP, Preferences::GetInt(Keys::EXOTIC_SHOWED_POPUP, 1) - 1);
  }
  Keys::VORTEL_CURRENT_LEVEL.Set(Preferences::GetInt(Keys::VORTEL_CURRENT_MAX_LEVEL, 0));
  Choose(LevelType::NORMAL);
}

// ---- the offer ----

bool LevelChoice::IsOfferAnswered() {
  return Preferences::GetInt(Keys::EXOTIC_SHOWED_POPUP, 0) >= Keys::VORTEL_CURRENT_LEVEL.Get(0);
}
void LevelChoice::AnswerOffer() { Preferences::Set(Keys::EXOTIC_SHOWED_POPUP, Keys::VORTEL_CURRENT_LEVEL.Get(0)); }

std::optional<int> LevelChoice::LastTaken(LevelType exotic) {
  constexpr int notCounted = ProgressData::NotCounted;  // also stored by saves from releases without this number
  const int last = Preferences::GetInt(KeyOfLastTaken(exotic), notCounted);
  return last == notCounted ? std::nullopt : std::optional(last);
}
void LevelChoice::SetLastTaken(LevelType exotic, int number) { Preferences::Set(KeyOfLastTaken(exotic), number); }

}  // namespace game
