#include "game/parts/islanddata/SymbolCollectionEvent.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "base/Log.h"
#include "game/common/Game.h"
#include "game/common/helpers/SavedRecord.h"
#include "game/common/helpers/Table.h"
#include "game/parts/texts/Formatter.h"

namespace game {
namespace {
struct SymbolThemes {
  std::vector<SymbolCollectionData> _symbolCollectionData;
  std::vector<RewardSprite> rewardSprites;
  static const base::Record& Fields();
};
RECORD_FIELDS(SymbolThemes, _symbolCollectionData, rewardSprites)

const char* KeyOf(bool isSnapshot) { return isSnapshot ? "VM_SYMBOL_EVENT_SNAPSHOT" : "VM_SYMBOL_EVENT"; }
}  // namespace

RECORD_FIELDS(RewardSprite, type, sprite)
RECORD_FIELDS(SymbolCollectionData, eventName, iconAsString, lowAmount, mediumAmount, highAmount, mainColor,
              secondColor, particleColor)
RECORD_FIELDS(SymbolEventProgress, actualEventID, currentEventIndex, currentRewardIndex, currentRewardCollected,
              IsNewEventPresented, eventStartedDateTime)
RECORD_FIELDS(SymbolCollectionEvent, actualEventID, currentEventIndex, currentRewardIndex, currentRewardCollected,
              IsUnlocked, IsNewEventPresented, IsShouldEventEnd, eventStartedDateTime, endedEvents)

// ---- steps ----

SymbolEventReward SymbolCollectionData::GetSymbolEventReward(int level) const {
  const int count = static_cast<int>(symbolEventRewards.size());
  if (count == 0) return {.effort = std::numeric_limits<int>::max()};
  if (level < count) return symbolEventRewards[static_cast<std::size_t>(std::max(level, 0))];

  const bool isCash = level % 2 == 0;
  const int pattern = std::max(isCash ? count - 1 : count - 2, 0);
  const SymbolEventReward& from = symbolEventRewards[static_cast<std::size_t>(pattern)];
  const auto grown = [power = (level - pattern) / 2](int value, float factor) {
    const float grownBy = static_cast<float>(std::pow(static_cast<double>(factor), power));
    return static_cast<int>(std::min(grownBy * static_cast<float>(value), 1e9f));
  };
  SymbolEventReward step;
  if (isCash) {
    step = {.cash = grown(from.cash, cashSeriesReward), .effort = grown(from.effort, cashSeriesEffort)};
  } else {
    step = {.energy = grown(from.energy, energySeriesReward), .effort = grown(from.effort, energySeriesEffort)};
  }
  step.effort = std::max(step.effort, 1);
  return step;
}

// ---- event ----

SymbolCollectionEvent& SymbolCollectionEvent::Instance() {
  static SymbolCollectionEvent& event = *new SymbolCollectionEvent;
  return event;
}

SymbolCollectionEvent::SymbolCollectionEvent() {
  SymbolThemes& table = ReadTable<SymbolThemes>("tables/island/symbols.json");
  symbolCollectionData_ = std::move(table._symbolCollectionData);
  rewardSprites_ = std::move(table.rewardSprites);
  if (symbolCollectionData_.empty()) symbolCollectionData_.emplace_back();
}

void SymbolCollectionEvent::InitValues() {
  IsUnlocked = false;
  actualEventID = currentRewardIndex = -1;
  currentEventIndex = currentRewardCollected = 0;
  eventStartedDateTime = Date::UtcNow();
  endedEvents.clear();
}

void SymbolCollectionEvent::LoadData(bool isSnapshot) {
  if (!isSnapshot) {  // another player may have used the game before
    IsNewEventPresented = IsShouldEventEnd = false;
    endedEvents.clear();
  }
  if (!SavedRecord::Read(KeyOf(isSnapshot), *this)) InitValues();
  currentEventIndex = std::clamp<int>(currentEventIndex, 0, static_cast<int>(symbolCollectionData_.size()) - 1);
  currentRewardCollected = std::max(currentRewardCollected, 0);
  MendStart();
  if (!IsOver()) IsShouldEventEnd = false;  // the clock was wrong
  SaveData(false);
}
void SymbolCollectionEvent::SaveData(bool isSnapshot) const { SavedRecord::Write(KeyOf(isSnapshot), *this); }
void SymbolCollectionEvent::ResetAllData() {
  InitValues();
  SaveData(false);
  SaveData(true);
}

void SymbolCollectionEvent::SetData(const std::vector<SymbolEventReward>& symbolEventRewards, float cashSeriesEffort,
                                    float cashSeriesReward, float energySeriesEffort, float energySeriesReward,
                                    int duration) {
  for (SymbolCollectionData& theme : symbolCollectionData_) {
    theme.duration = static_cast<float>(duration == 0 ? 48 : duration);
    theme.symbolEventRewards = symbolEventRewards;
    theme.cashSeriesEffort = cashSeriesEffort;
    theme.cashSeriesReward = cashSeriesReward;
    theme.energySeriesEffort = energySeriesEffort;
    theme.energySeriesReward = energySeriesReward;
  }
}
void SymbolCollectionEvent::SetData(const Economy& economy) {
  SetData(economy.symbolEventRewards, economy.cashSeriesEffort, economy.cashSeriesReward, economy.energySeriesEffort,
          economy.energySeriesReward, economy.timeSymbolEvent);
}

const std::string& SymbolCollectionEvent::GetRewardSprite(DiskLuckReward::RewardType type) const {
  static const std::string none;
  const auto found = std::ranges::find(rewardSprites_, type, &RewardSprite::type);
  if (found != rewardSprites_.end()) return found->sprite;
  LogError("Reward Sprite not found for type {}", base::NameOf(type));
  return none;
}

const SymbolCollectionData& SymbolCollectionEvent::GetSymbolEvent(int index) const {
  const int last = static_cast<int>(symbolCollectionData_.size()) - 1;
  return symbolCollectionData_[static_cast<std::size_t>(std::clamp(index, 0, last))];
}

void SymbolCollectionEvent::StartNextEvent() {
  currentRewardIndex = currentRewardCollected = 0;
  IsNewEventPresented = false;
  ++actualEventID;
  Begin();
}

void SymbolCollectionEvent::Begin() {
  IsShouldEventEnd = false;
  SaveData(false);
  OnChanged.Raise();
  OnEventStarted.Raise();
}

void SymbolCollectionEvent::Unlock() {
  if (IsUnlocked) return;
  IsUnlocked = true;
  UpdateEventData();
  if (IsShouldEventEnd) NextTheme();  // the event may have ended days ago
  constexpr double least = 4 * 3600;  // the player must have time for the first event
  const Date now = Date::UtcNow();
  if (Duration() - now.SecondsSince(eventStartedDateTime) < least) eventStartedDateTime = now;
  StartNextEvent();
}

std::vector<SymbolEventReward> SymbolCollectionEvent::Collect(int amount) {
  std::vector<SymbolEventReward> completed;
  currentRewardIndex = std::max(currentRewardIndex, 0);  // a locked event has no step yet
  currentRewardCollected += amount;
  for (;;) {
    const SymbolEventReward step = GetCurrentSymbolEvent().GetSymbolEventReward(currentRewardIndex);
    if (step.effort < 1 || currentRewardCollected < step.effort) break;
    OnEventStepCompleted.Raise(currentRewardIndex);
    currentRewardCollected -= step.effort;
    completed.push_back(step);
    ++currentRewardIndex;
    SaveData(false);
    OnChanged.Raise();
  }
  SaveData(false);
  return completed;
}

// ---- clock ----

double SymbolCollectionEvent::Duration() const {
  return std::max(std::floor(static_cast<double>(GetCurrentSymbolEvent().duration) * 3600), 1.0);
}

bool SymbolCollectionEvent::IsOver() const { return Date::UtcNow().SecondsSince(eventStartedDateTime) >= Duration(); }

void SymbolCollectionEvent::MendStart() {  // the clock may have been wrong
  if (!Date::IsKnown() || EndedTooEarly() != endedEvents.end()) return;
  eventStartedDateTime = std::min(eventStartedDateTime, Date::UtcNow());
}

// Finds the event that has ended because the clock was ahead, and would still run now. Returns the end of the list if
// there is none, or the player has got further in the current event.
std::vector<SymbolEventProgress>::const_iterator SymbolCollectionEvent::EndedTooEarly() const {
  const auto reached = [](const SymbolEventProgress& event) {
    return std::pair(event.currentRewardIndex, event.currentRewardCollected);
  };
  return std::ranges::find_if(endedEvents, [&](const SymbolEventProgress& event) {
    const double passed = Date::UtcNow().SecondsSince(event.eventStartedDateTime);
    return passed >= 0 && passed < Duration() && reached(event) >= reached(*this);
  });
}

// If several events have passed since the last one, the theme moves on once for each of them.
void SymbolCollectionEvent::NextTheme() {
  const double duration = Duration(), passed = Date::UtcNow().SecondsSince(eventStartedDateTime);
  const double turns = std::max(std::floor(passed / duration), 1.0);
  const auto themes = static_cast<double>(symbolCollectionData_.size());
  currentEventIndex = static_cast<int>(std::fmod(currentEventIndex + turns, themes));
  eventStartedDateTime = eventStartedDateTime.AddSeconds(duration * turns);
}

void SymbolCollectionEvent::UpdateEventData() {
  MendStart();
  IsShouldEventEnd = IsOver() || EndedTooEarly() != endedEvents.end();
  if (IsUnlocked || !IsShouldEventEnd) return;
  IsShouldEventEnd = false;
  NextTheme();
  OnEventStarted.Raise();
  SaveData(false);
}

std::string SymbolCollectionEvent::GetRemainingTime() {
  UpdateEventData();
  return Formatter::FormatTime(Duration() - std::max(Date::UtcNow().SecondsSince(eventStartedDateTime), 0.0));
}

void SymbolCollectionEvent::TriggerNextEvent() {
  constexpr std::size_t mostEnded = 2;  // while an event would still run, only one more can end too early
  OnEventEnded.Raise();
  if (const auto early = EndedTooEarly(); early != endedEvents.end()) {
    static_cast<SymbolEventProgress&>(*this) = *early;
    endedEvents.erase(early);
    return Begin();
  }
  if (IsOver()) endedEvents.push_back(*this);
  if (endedEvents.size() > mostEnded) endedEvents.erase(endedEvents.begin());
  NextTheme();
  StartNextEvent();
}

}  // namespace game
