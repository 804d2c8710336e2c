#include "game/save/sections/RaceData.h"

#include <algorithm>

#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/save/PrefsDates.h"
#include "game/save/sections/PrefsIO.h"

namespace game {
using engine::Preferences;

RECORD_FIELDS(RaceData::Bot, TimePerLevel, LevelTimeRemaining, LevelRemaining, Rank, Name, CountryCode, Picture)
RECORD_FIELDS_WITH_BASE(RaceData, SaveDataBase, InProgress, JustFinished, StartTimeUtc, StartLevel, EndLevel,
                        NextTimeToAsk, DidFreeTry, PlayerLevelRemaining, PlayerRank, CurrentRank, AllRacersFinished,
                        Bots, EndedRace)

static constexpr const char *startTime = PlayerPrefsKeys::RACE_START_TIME,
                            *nextTimeToAsk = PlayerPrefsKeys::RACE_NEXT_TIME_TO_ASK,
                            *didFreeTry = PlayerPrefsKeys::RACE_DID_FREE_TRY,
                            *justFinished = PlayerPrefsKeys::RACE_JUST_FINISHED;

static constexpr PrefsIO::Mirrored<RaceData> levels[] = {
    {PlayerPrefsKeys::RACE_START_LEVEL, &RaceData::StartLevel},
    {PlayerPrefsKeys::RACE_END_LEVEL, &RaceData::EndLevel},
};
// For these, a missing preference means 0 or false.
static constexpr PrefsIO::Mirrored<RaceData> standing[] = {
    {PlayerPrefsKeys::RACE_PLAYER_LEVEL_REMAINING, &RaceData::PlayerLevelRemaining},
    {PlayerPrefsKeys::RACE_PLAYER_RANK, &RaceData::PlayerRank},
    {PlayerPrefsKeys::RACE_CURRENT_RANK, &RaceData::CurrentRank},
};
static constexpr struct {
  const char* key;
  bool RaceData::* field;
} flags[] = {
    {PlayerPrefsKeys::RACE_IN_PROGRESS, &RaceData::InProgress},
    {justFinished, &RaceData::JustFinished},
    {PlayerPrefsKeys::RACE_ALL_RACERS_FINISHED, &RaceData::AllRacersFinished},
};

static constexpr struct {
  const char* suffix;
  int RaceData::Bot::* field;
} botNumbers[] = {
    {PlayerPrefsKeys::RACE_BOT_SUFFIX_TIMER_PER_LEVEL, &RaceData::Bot::TimePerLevel},
    {PlayerPrefsKeys::RACE_BOT_SUFFIX_LEVEL_TIME_REMAINING, &RaceData::Bot::LevelTimeRemaining},
    {PlayerPrefsKeys::RACE_BOT_SUFFIX_LEVEL_REMAINING, &RaceData::Bot::LevelRemaining},
    {PlayerPrefsKeys::RACE_BOT_SUFFIX_RANK, &RaceData::Bot::Rank},
};
static constexpr struct {
  const char* suffix;
  std::string RaceData::Bot::* field;
} botTexts[] = {{PlayerPrefsKeys::RACE_BOT_SUFFIX_NAME, &RaceData::Bot::Name},
                {PlayerPrefsKeys::RACE_BOT_SUFFIX_COUNTRY, &RaceData::Bot::CountryCode},
                {PlayerPrefsKeys::RACE_BOT_SUFFIX_PICTURE, &RaceData::Bot::Picture}};

static std::string BotKey(std::size_t index, const char* suffix) {
  return PlayerPrefsKeys::RACE_PREFIX_DATAS + std::to_string(index) + suffix;
}

// True if the race on this device is over, and its prize is not claimed yet. Until then, the preferences of the race
// belong to the prize.
static bool IsPrizeWaiting() { return Preferences::GetInt(justFinished) != 0; }

bool RaceData::IsEmpty() const {
  return !InProgress && !JustFinished && !DidFreeTry && !AllRacersFinished && StartTimeUtc == 0 && StartLevel == 0 &&
         EndLevel == 0 && PlayerLevelRemaining == 0 && PlayerRank == 0 && CurrentRank == 0 &&
         NextTimeToAsk == NoValue && Bots == std::vector<Bot>(Bots.size());
}

bool RaceData::WasLast(const RaceData& other) const {
  return other.StartTimeUtc > 0 && EndedRace == other.StartTimeUtc;
}

// Returns true if the race of `other` is over on this device, so that its prize is not paid twice. This is the case if
// the last race that has ended here is this race, or a later one that `other` does not know. Saves of earlier releases
// do not contain the last race. For them, it is enough that this save was changed after the start of the race, and
// offers the next race no earlier than `other`.
bool RaceData::HasEnded(const RaceData& other) const {
  if (WasLast(other)) return true;  // holds even if the clock was set back before the next race
  if (StartTimeUtc != 0 || InProgress || JustFinished || other.StartTimeUtc < 1) return false;
  if (EndedRace != 0) return EndedRace > other.StartTimeUtc && EndedRace > other.EndedRace;
  return LastUpdateTime() >= other.StartTimeUtc && NextTimeToAsk >= other.NextTimeToAsk;
}

// Returns true if this race is kept, and the race of `other` dropped. If both are the same race, keeps that of the
// device on which the player got further. The progress of the rivals does not count, since they also advance while the
// player only looks at the map.
bool RaceData::IsKeptBeside(const RaceData& other) const {
  if (StartTimeUtc == other.StartTimeUtc) {
    if (JustFinished != other.JustFinished) return JustFinished;
    // No race on either device: an offer that the player has refused on one device does not come again on the other.
    if (StartTimeUtc == 0 && NextTimeToAsk != other.NextTimeToAsk) return NextTimeToAsk > other.NextTimeToAsk;
    if (PlayerLevelRemaining != other.PlayerLevelRemaining) return PlayerLevelRemaining < other.PlayerLevelRemaining;
    return !IsOlderThan(other);
  }
  return HasEnded(other) || (StartTimeUtc > other.StartTimeUtc && !other.HasEnded(*this));
}

// Fills in the pictures, which earlier releases leave out.
static void AddFaces(const std::vector<RaceData::Bot>& known, std::vector<RaceData::Bot>& bots) {
  for (std::size_t i = 0; i < std::min(known.size(), bots.size()); ++i) {
    if (bots[i].Picture.empty()) bots[i].Picture = known[i].Picture;
  }
}

void RaceData::TakeRace(const RaceData& other) {
  InProgress = other.InProgress;
  JustFinished = other.JustFinished;
  StartTimeUtc = other.StartTimeUtc;
  PlayerLevelRemaining = other.PlayerLevelRemaining;
  PlayerRank = other.PlayerRank;
  CurrentRank = other.CurrentRank;
  AllRacersFinished = other.AllRacersFinished;
  Bots = other.Bots;
}

// Call it while a prize waits. Keeps a later race, which runs on another device.
bool RaceData::EndRace() {
  if (StartTimeUtc == 0 || StartTimeUtc > PrefsDates::ReadBinary(startTime).value_or(StartTimeUtc)) return false;
  EndedRace = StartTimeUtc;
  TakeRace({});
  return true;
}

void RaceData::Merge(const RaceData& other) {
  std::int64_t ended = std::max(EndedRace, other.EndedRace);
  if (WasLast(other)) ended = EndedRace;  // holds even if the clock was set back after a later race
  if (other.WasLast(*this)) ended = other.EndedRace;
  const bool isSameRace = StartTimeUtc == other.StartTimeUtc;
  const std::vector<Bot> here = Bots;
  if (!IsKeptBeside(other)) {
    TakeRace(other);
    StartLevel = other.StartLevel;
    EndLevel = other.EndLevel;
    NextTimeToAsk = other.NextTimeToAsk;
  }
  if (isSameRace) {
    AddFaces(here, Bots);
    AddFaces(other.Bots, Bots);
  }
  DidFreeTry |= other.DidFreeTry;
  EndedRace = ended;
}

void RaceData::ClearStamps() {
  SaveDataBase::ClearStamps();
  EndedRace = 0;
}

bool RaceData::BringIntoRange() {
  bool changed = KeepMoment(StartTimeUtc);
  changed |= KeepMoment(EndedRace);
  changed |= Bots.size() != BotCount;
  Bots.resize(BotCount);
  return changed;
}

std::vector<std::string> RaceData::PlayerPrefsKeys() const {
  std::vector<std::string> keys = {nextTimeToAsk, didFreeTry};
  PrefsIO::AddKeys(levels, keys);
  if (IsPrizeWaiting()) return keys;  // the prize must stay when the section is replaced
  keys.emplace_back(startTime);
  PrefsIO::AddKeys(standing, keys);
  for (const auto& [key, field] : flags) keys.push_back(key);
  for (std::size_t bot = 0; bot < BotCount; ++bot) {
    for (const auto& [suffix, field] : botNumbers) keys.push_back(BotKey(bot, suffix));
    for (const auto& [suffix, field] : botTexts) keys.push_back(BotKey(bot, suffix));
  }
  return keys;
}

bool RaceData::PullBots() {
  std::vector<Bot> bots(BotCount);
  for (std::size_t i = 0; i < BotCount; ++i) {
    for (const auto& [suffix, field] : botNumbers) bots[i].*field = Preferences::GetInt(BotKey(i, suffix));
    for (const auto& [suffix, field] : botTexts) bots[i].*field = Preferences::GetText(BotKey(i, suffix));
  }
  return PrefsIO::Take(bots, Bots);
}

void RaceData::ImportFromPlayerPrefs() {
  PrefsIO::Import(levels, *this);
  PrefsIO::Import(standing, *this);
  for (const auto& [key, field] : flags) this->*field = Preferences::GetInt(key) != 0;
  StartTimeUtc = PrefsDates::ReadBinary(startTime).value_or(0);
  NextTimeToAsk = Preferences::GetInt(nextTimeToAsk, NoValue);
  DidFreeTry = Preferences::GetInt(didFreeTry) != 0;
  PullBots();
  if (IsPrizeWaiting()) EndRace();
}

bool RaceData::PullRace() {
  bool changed = false;
  for (const auto& number : standing) changed |= PrefsIO::Take(Preferences::GetInt(number.key), this->*number.field);
  for (const auto& [key, field] : flags) changed |= PrefsIO::Take(Preferences::GetInt(key) != 0, this->*field);
  const std::int64_t whenUnreadable = Preferences::Has(startTime) ? StartTimeUtc : 0;
  const std::int64_t before = StartTimeUtc;
  if (PrefsIO::Take(PrefsDates::ReadBinary(startTime).value_or(whenUnreadable), StartTimeUtc)) {
    changed = true;
    if (before != 0) EndedRace = before;
  }
  return PullBots() || changed;
}

void RaceData::RefreshFromPlayerPrefs() {
  bool changed = PrefsIO::Pull(levels, *this);
  changed |= PrefsIO::Pull(nextTimeToAsk, NextTimeToAsk);
  changed |= PrefsIO::Pull(didFreeTry, DidFreeTry);
  changed |= IsPrizeWaiting() ? EndRace() : PullRace();
  if (changed) Changed();
}

void RaceData::WriteToPlayerPrefs() const {
  PrefsIO::Write(levels, *this);
  if (NextTimeToAsk != NoValue) Preferences::Set(nextTimeToAsk, NextTimeToAsk);
  PrefsIO::SetBool(didFreeTry, DidFreeTry);
  if (IsPrizeWaiting()) return;
  PrefsIO::Write(standing, *this);
  for (const auto& [key, field] : flags) PrefsIO::SetBool(key, this->*field);
  if (StartTimeUtc == 0) {
    Preferences::Delete(startTime);
  } else {
    PrefsDates::WriteBinary(startTime, StartTimeUtc);
  }
  for (std::size_t i = 0; i < Bots.size(); ++i) {
    // For a rival that takes part, also writes 0: without the preference, a rival that has arrived would start again.
    const int whenAbsent = Bots[i].TimePerLevel > 0 ? NoValue : 0;
    for (const auto& [suffix, field] : botNumbers) PrefsIO::SetInt(BotKey(i, suffix), Bots[i].*field, whenAbsent);
    for (const auto& [suffix, field] : botTexts) PrefsIO::SetString(BotKey(i, suffix), Bots[i].*field);
  }
}

}  // namespace game
