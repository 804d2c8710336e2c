#include "game/save/sections/MissionsData.h"

#include <algorithm>
#include <iterator>
#include <set>
#include <utility>

#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/save/sections/PrefsIO.h"

namespace game {
using engine::Preferences;

RECORD_FIELDS(MissionsData::Completion, Id, Value)
RECORD_FIELDS(MissionsData::SingularEntry, Event, Progress, CurrentCount, TargetCount)
RECORD_FIELDS_WITH_BASE(MissionsData, SaveDataBase, Completed, Uncompleted, Singular, SingularCurrentEvent,
                        SingularCurrentIndex, BoosterRvCount)

static constexpr const char *currentEvent = PlayerPrefsKeys::SINGULAR_MISSION_EVENT,
                            *currentIndex = PlayerPrefsKeys::SINGULAR_MISSION_INDEX,
                            *boosterVideos = PlayerPrefsKeys::BOOSTER_VIDEOS;

static std::string CompletedKey(int id) { return PlayerPrefsKeys::MISSION_COMPLETED_PREFIX + std::to_string(id); }

static constexpr struct {
  const char* prefix;
  int MissionsData::SingularEntry::* field;
} singularKeys[] = {
    {PlayerPrefsKeys::SINGULAR_MISSION_PROGRESS_PREFIX, &MissionsData::SingularEntry::Progress},
    {PlayerPrefsKeys::SINGULAR_MISSION_COUNT_PREFIX, &MissionsData::SingularEntry::CurrentCount},
    {PlayerPrefsKeys::SINGULAR_MISSION_TARGET_PREFIX, &MissionsData::SingularEntry::TargetCount},
};

bool MissionsData::IsCompleted(int id) const {
  return std::ranges::find(Completed, id, &Completion::Id) != Completed.end();
}
bool MissionsData::IsReset(const Completion& completion) const {
  return std::ranges::find(Uncompleted, completion) != Uncompleted.end();
}

void MissionsData::AddResetMarker(const Completion& completion) {
  if (IsReset(completion)) return;
  Uncompleted.push_back(completion);
  if (std::ranges::count(Uncompleted, completion.Id, &Completion::Id) > MaxResetMarkersPerId) {
    Uncompleted.erase(std::ranges::find(Uncompleted, completion.Id, &Completion::Id));
  }
}

std::int64_t MissionsData::SingularProgress() const {
  std::int64_t sum = 0;
  for (const SingularEntry& entry : Singular) sum += entry.Progress;
  return sum;
}

bool MissionsData::HasSingularState() const {
  return !Singular.empty() || !SingularCurrentEvent.empty() || SingularCurrentIndex > 0;
}

bool MissionsData::IsEmpty() const {
  const bool counting = std::ranges::any_of(
      Singular, [](const SingularEntry& entry) { return entry.CurrentCount != 0 || entry.TargetCount != 0; });
  return Completed.empty() && Uncompleted.empty() && SingularProgress() == 0 && SingularCurrentIndex <= 0 &&
         SingularCurrentEvent.empty() && BoosterRvCount <= 0 && !counting;
}

// Returns the larger count of the two devices for the singular mission that runs on both; 0 if they run different ones.
int MissionsData::CountedWith(const MissionsData& other) const {
  if (SingularCurrentEvent != other.SingularCurrentEvent || SingularCurrentIndex != other.SingularCurrentIndex)
    return 0;
  const auto here = std::ranges::find(Singular, SingularCurrentEvent, &SingularEntry::Event);
  const auto there = std::ranges::find(other.Singular, SingularCurrentEvent, &SingularEntry::Event);
  if (here == Singular.end() || there == other.Singular.end()) return 0;
  const bool isSame = here->Progress == there->Progress && here->TargetCount == there->TargetCount;
  return isSame ? std::max(here->CurrentCount, there->CurrentCount) : 0;
}

void MissionsData::Merge(const MissionsData& other) {
  // The markers of the later device come last. Otherwise two devices would push each other's markers out in turn,
  // forever.
  std::vector<Completion> markers = other.Uncompleted;
  if (other.IsOlderThan(*this)) markers.swap(Uncompleted);
  for (const Completion& marker : markers) {
    std::erase(Uncompleted, marker);
    AddResetMarker(marker);
  }
  std::erase_if(Completed, [this](const Completion& completion) { return IsReset(completion); });
  for (const Completion& completion : other.Completed) {
    if (IsReset(completion)) continue;
    const auto known = std::ranges::find(Completed, completion.Id, &Completion::Id);
    if (known == Completed.end()) {
      Completed.push_back(completion);
    } else {  // completed on both: they must store the same value, so that a reset marker fits both
      known->Value = std::max(known->Value, completion.Value);
    }
  }
  std::ranges::sort(Completed, {}, &Completion::Id);

  const int counted = CountedWith(other);
  const std::int64_t own = SingularProgress(), others = other.SingularProgress();
  const bool isOthersLater = !HasSingularState() || IsOlderThan(other);
  if (own < others || (own == others && other.HasSingularState() && isOthersLater)) {
    Singular = other.Singular;
    SingularCurrentEvent = other.SingularCurrentEvent;
    SingularCurrentIndex = other.SingularCurrentIndex;
  }
  if (counted > 0) std::ranges::find(Singular, SingularCurrentEvent, &SingularEntry::Event)->CurrentCount = counted;
  BoosterRvCount = std::max(BoosterRvCount, other.BoosterRvCount);
}

// Keeps one completion of each mission, and no more markers than AddResetMarker does.
bool MissionsData::BringIntoRange() {
  const std::vector<Completion> completed = std::exchange(Completed, {}), markers = std::exchange(Uncompleted, {});
  for (const Completion& completion : completed) {
    if (!IsCompleted(completion.Id)) Completed.push_back(completion);
  }
  std::ranges::sort(Completed, {}, &Completion::Id);
  for (const Completion& marker : markers) AddResetMarker(marker);
  const bool changed = PrefsIO::Take(std::max(BoosterRvCount, 0), BoosterRvCount);
  return changed || Completed != completed || Uncompleted != markers;
}

// The missions that are written to preferences: all known ones, and those that only this section has.
static std::set<int> MissionIds(const MissionsData& missions) {
  std::set<int> ids(std::begin(MissionsData::KnownMissionIds), std::end(MissionsData::KnownMissionIds));
  for (const auto& completion : missions.Completed) ids.insert(completion.Id);
  return ids;
}
static std::set<std::string> SingularEvents(const MissionsData& missions) {
  std::set<std::string> events(std::begin(MissionsData::KnownSingularEvents),
                               std::end(MissionsData::KnownSingularEvents));
  for (const auto& entry : missions.Singular) {
    if (!entry.Event.empty()) events.insert(entry.Event);
  }
  return events;
}

std::vector<std::string> MissionsData::PlayerPrefsKeys() const {
  std::vector<std::string> keys = {currentEvent, currentIndex, boosterVideos};
  for (const int id : MissionIds(*this)) keys.push_back(CompletedKey(id));
  for (const std::string& event : SingularEvents(*this)) {
    for (const auto& [prefix, field] : singularKeys) keys.push_back(prefix + event);
  }
  return keys;
}

bool MissionsData::PullCompletions() {
  bool changed = false;
  for (const int id : KnownMissionIds) {
    const std::string key = CompletedKey(id);
    const auto found = std::ranges::find(Completed, id, &Completion::Id);
    if ((found != Completed.end()) == Preferences::Has(key)) continue;
    changed = true;
    if (found == Completed.end()) {
      Completed.push_back({id, Preferences::GetText(key)});
    } else {
      AddResetMarker(*found);
      Completed.erase(found);
    }
  }
  if (changed) std::ranges::sort(Completed, {}, &Completion::Id);
  return changed;
}

bool MissionsData::PullSingular(const std::string& event) {
  const auto found = std::ranges::find(Singular, event, &SingularEntry::Event);
  SingularEntry entry = found == Singular.end() ? SingularEntry{.Event = event} : *found;
  bool stored = false;
  for (const auto& [prefix, field] : singularKeys) {
    const std::string key = prefix + event;
    if (!Preferences::Has(key)) continue;
    entry.*field = Preferences::GetInt(key);
    stored = true;
  }
  if (found == Singular.end()) {
    if (stored) Singular.push_back(entry);
    return stored;
  }
  if (stored) return PrefsIO::Take(entry, *found);
  Singular.erase(found);
  return true;
}

bool MissionsData::PullCollections() {
  bool changed = PullCompletions();
  for (const char* event : KnownSingularEvents) changed |= PullSingular(event);
  return changed;
}

void MissionsData::ImportFromPlayerPrefs() {
  SingularCurrentEvent = Preferences::GetText(currentEvent);
  SingularCurrentIndex = Preferences::GetInt(currentIndex);
  BoosterRvCount = Preferences::GetInt(boosterVideos);
  Completed.clear();
  Uncompleted.clear();
  Singular.clear();
  PullCollections();
}

void MissionsData::RefreshFromPlayerPrefs() {
  bool changed = PrefsIO::Pull(currentEvent, SingularCurrentEvent);
  changed |= PrefsIO::Pull(currentIndex, SingularCurrentIndex);
  changed |= PrefsIO::Pull(boosterVideos, BoosterRvCount);
  changed |= PullCollections();
  if (changed) Changed();
}

void MissionsData::WriteToPlayerPrefs() const {
  PrefsIO::SetString(currentEvent, SingularCurrentEvent);
  PrefsIO::SetInt(currentIndex, SingularCurrentIndex);
  PrefsIO::SetInt(boosterVideos, BoosterRvCount);
  for (const int id : MissionIds(*this)) {
    const std::string key = CompletedKey(id);
    const auto found = std::ranges::find(Completed, id, &Completion::Id);
    if (found == Completed.end()) {
      Preferences::Delete(key);
    } else if (!Preferences::Has(key)) {
      Preferences::Set(key, found->Value);
    }
  }
  for (const std::string& event : SingularEvents(*this)) {
    const auto found = std::ranges::find(Singular, event, &SingularEntry::Event);
    for (const auto& [prefix, field] : singularKeys) {  // an entry exists as long as its preferences do
      const std::string key = prefix + event;
      found == Singular.end() ? Preferences::Delete(key) : Preferences::Set(key, (*found).*field);
    }
  }
}

}  // namespace game
