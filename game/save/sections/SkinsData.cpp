/*
 * Mirrors the skin preferences in a record and merges the records of two devices. Import and
 * refresh try each id of two fixed ranges, while writing also covers ids outside them that the
 * lists hold. Lookups of unlocked skins need ascending lists without duplicates: BringIntoRange
 * restores this order after JSON is read, and the helpers for single changes and unions preserve
 * it. A merge adds skins and raises counts but removes nothing, whereas the worn skin comes from
 * one side together with its time.
 */
#include "game/save/sections/SkinsData.h"

#include <algorithm>
#include <iterator>
#include <set>
#include <utility>

#include "engine/platform/Preferences.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/save/PrefsDates.h"
#include "game/save/sections/PrefsIO.h"

namespace game {
using engine::Preferences;

RECORD_FIELDS(SkinsData::IdCount, Id, Count)
RECORD_FIELDS_WITH_BASE(SkinsData, SaveDataBase, SelectedSkin, StartingSkinId, PriceFactor, ClickedRvTimerUtc, Unlocked,
                        SelectedUnlocked, RvCounts, SelectionTime)

static constexpr const char *selected = PlayerPrefsKeys::SKIN_SELECTED, *starting = PlayerPrefsKeys::SKIN_STARTING,
                            *priceFactor = Constants::ABTests::BuyButton::c_SKIN_PRICE_FACTOR,
                            *timer = Constants::ABTests::RVTimer::c_CLICKED_RV_TIMER;

using Ids = Constants::ABTests::Skin;
static std::string KeyOf(int id, const char* suffix) { return Ids::c_SKIN_DATA_ID + std::to_string(id) + suffix; }
std::string SkinsData::UnlockedKey(int id) { return KeyOf(id, Ids::c_SKIN_UNLOCKED_ID); }
std::string SkinsData::SelectedUnlockedKey(int id) { return KeyOf(id, Ids::c_SKIN_SELECTED_UNLOCKED_ID); }
std::string SkinsData::RvCountKey(int id) { return KeyOf(id, Ids::c_SKIN_RVCOUNT_ID); }

// Gives 0 to 63, then 1000 to 1031: 96 ids in ascending order.
static std::vector<int> ProbedIds() {
  std::vector<int> ids;
  for (int id = 0; id < SkinsData::RegularIdLimit; ++id) ids.push_back(id);
  for (int i = 0; i < SkinsData::EventIdCount; ++i) ids.push_back(SkinsData::EventIdStart + i);
  return ids;
}

static bool IsMember(const std::vector<int>& ids, int id) { return std::binary_search(ids.begin(), ids.end(), id); }

// Needs an ascending list and keeps it so: 5 goes into {3, 8} before the 8. Returns false if
// nothing had to change. When it erases, the check above has proved that `place` points at the id
// itself.
static bool SetMember(std::vector<int>& ids, int id, bool member) {
  if (IsMember(ids, id) == member) return false;
  const auto place = std::lower_bound(ids.begin(), ids.end(), id);
  member ? ids.insert(place, id) : ids.erase(place);
  return true;
}

// The inputs may be unsorted, since the set orders them and drops duplicates. With an empty second
// list it tidies a single one: {8, 3, 8} becomes {3, 8}.
static std::vector<int> Union(const std::vector<int>& one, const std::vector<int>& other) {
  std::set<int> all(one.begin(), one.end());
  all.insert(other.begin(), other.end());
  return {all.begin(), all.end()};
}

int SkinsData::GetRvCount(int id) const {
  const auto found = std::ranges::find(RvCounts, id, &IdCount::Id);
  return found == RvCounts.end() ? 0 : found->Count;
}

bool SkinsData::SetRvCount(int id, int count) {
  const auto found = std::ranges::find(RvCounts, id, &IdCount::Id);
  if (found != RvCounts.end()) return PrefsIO::Take(count, found->Count);
  // No entry is needed for 0, because GetRvCount returns 0 for a missing id.
  if (count == 0) return false;
  RvCounts.push_back({id, count});
  std::ranges::sort(RvCounts, {}, &IdCount::Id);
  return true;
}

bool SkinsData::IsEmpty() const {
  return Unlocked.empty() && SelectedUnlocked.empty() && RvCounts.empty() && SelectedSkin == NoSkin &&
         StartingSkinId == NoSkin && PriceFactor <= 0 && ClickedRvTimerUtc == 0;
}

// Sorts the lists, since lookups use binary search.
bool SkinsData::BringIntoRange() {
  bool changed = KeepMoment(ClickedRvTimerUtc);
  changed |= KeepMoment(SelectionTime);
  changed |= PrefsIO::Take(Union(Unlocked, {}), Unlocked);
  changed |= PrefsIO::Take(Union(SelectedUnlocked, {}), SelectedUnlocked);
  std::vector<IdCount> counts = RvCounts;
  // Puts the larger count first within an id, since unique keeps the first of equal ids: of (7, 2)
  // and (7, 5), the second stays. The count is negated in 64 bits, as the lowest int has no
  // positive counterpart.
  std::ranges::sort(counts, {}, [](const IdCount& entry) { return std::pair(entry.Id, -std::int64_t{entry.Count}); });
  const auto doubles = std::ranges::unique(counts, {}, &IdCount::Id);  // the larger count stays
  counts.erase(doubles.begin(), doubles.end());
  // Take stands first because `changed ||` would skip it, and leave the list untidy, after an
  // earlier correction.
  return PrefsIO::Take(counts, RvCounts) || changed;
}

void SkinsData::Merge(const SkinsData& other) {
  const std::size_t own = Unlocked.size(), others = other.Unlocked.size();
  // Earlier releases do not store when the skin was chosen.
  const bool othersSelectionWins = SelectionTime != other.SelectionTime
                                       ? SelectionTime < other.SelectionTime
                                       : own < others || (own == others && IsOlderThan(other));
  // A missing choice in `other` never replaces one made here, and a missing one here is filled
  // even if this side is newer. The time moves with the skin, so that the next merge compares the
  // right moments.
  if (other.SelectedSkin != NoSkin && (othersSelectionWins || SelectedSkin == NoSkin)) {
    SelectedSkin = other.SelectedSkin;
    SelectionTime = other.SelectionTime;
  }
  StartingSkinId = std::max(StartingSkinId, other.StartingSkinId);  // 0: no skin was given
  Unlocked = Union(Unlocked, other.Unlocked);
  SelectedUnlocked = Union(SelectedUnlocked, other.SelectedUnlocked);
  // Takes the larger count, not the sum: after an earlier merge, both sides may include the same
  // videos. 3 and 5 give 5.
  for (const auto& [id, count] : other.RvCounts) SetRvCount(id, std::max(GetRvCount(id), count));
  PriceFactor = std::max(PriceFactor, other.PriceFactor);
  ClickedRvTimerUtc = std::max(ClickedRvTimerUtc, other.ClickedRvTimerUtc);
}

void SkinsData::ClearStamps() {
  SaveDataBase::ClearStamps();
  // Without this, two devices with the same skin, chosen at different times, would count as
  // different content.
  SelectionTime = 0;
}

std::vector<std::string> SkinsData::PlayerPrefsKeys() const {
  std::vector<std::string> keys = {selected, starting, priceFactor, timer};
  for (const int id : ProbedIds()) {
    keys.insert(keys.end(), {UnlockedKey(id), SelectedUnlockedKey(id), RvCountKey(id)});
  }
  return keys;
}

bool SkinsData::PullSkins() {
  bool changed = false;
  const auto pullMember = [&](const std::string& key, std::vector<int>& ids, int id) {
    // A missing preference leaves the list as it is; one that is present with a value other than 1
    // removes the id.
    if (Preferences::Has(key)) changed |= SetMember(ids, id, Preferences::GetInt(key) == 1);
  };
  for (const int id : ProbedIds()) {
    pullMember(UnlockedKey(id), Unlocked, id);
    pullMember(SelectedUnlockedKey(id), SelectedUnlocked, id);
    const std::string count = RvCountKey(id);
    if (Preferences::Has(count)) changed |= SetRvCount(id, Preferences::GetInt(count));
  }
  return changed;
}

void SkinsData::ImportFromPlayerPrefs() {
  SelectedSkin = Preferences::GetInt(selected, NoSkin);
  StartingSkinId = Preferences::GetInt(starting, NoSkin);
  PriceFactor = Preferences::GetInt(priceFactor);
  ClickedRvTimerUtc = PrefsDates::ReadTimer(timer).value_or(0);
  // PullSkins skips missing preferences, so without clearing, old entries would survive the
  // import.
  Unlocked.clear();
  SelectedUnlocked.clear();
  RvCounts.clear();
  PullSkins();
}

void SkinsData::RefreshFromPlayerPrefs() {
  // A new player's first skin is given, not chosen. The player may have chosen another one before the first refresh.
  const bool isGift =
      StartingSkinId == NoSkin && Preferences::GetInt(selected, NoSkin) == Preferences::GetInt(starting, 0);
  bool changed = PrefsIO::Pull(selected, SelectedSkin);
  // Must directly follow the pull of the selected skin: further down, `changed` could also stem
  // from a new price factor, which is no choice of skin. A gift keeps the time 0, so that in a
  // merge it loses to a skin that was really chosen on another device.
  if (changed && !isGift) SelectionTime = MomentAfter(SelectionTime);
  changed |= PrefsIO::Pull(starting, StartingSkinId);
  changed |= PrefsIO::Pull(priceFactor, PriceFactor);
  changed |= PrefsDates::PullTimer(timer, ClickedRvTimerUtc);
  changed |= PullSkins();
  if (changed) Changed();
}

void SkinsData::WriteToPlayerPrefs() const {
  // NoSkin means that nothing is known, so the preference is left alone instead of being
  // overwritten with -1.
  if (SelectedSkin != NoSkin) Preferences::Set(selected, SelectedSkin);
  if (StartingSkinId != NoSkin) Preferences::Set(starting, StartingSkinId);
  PrefsIO::SetInt(priceFactor, PriceFactor);
  if (ClickedRvTimerUtc != 0) PrefsDates::WriteTimer(timer, ClickedRvTimerUtc);

  // Includes probed ids that no list holds, so that these are passed on as false and 0. The union
  // is in ascending order, as SetMember requires in the loop below.
  std::vector<int> ids = Union(ProbedIds(), Union(Unlocked, SelectedUnlocked));
  for (const IdCount& entry : RvCounts) SetMember(ids, entry.Id, true);
  for (const int id : ids) {
    PrefsIO::SetBool(UnlockedKey(id), IsMember(Unlocked, id));
    PrefsIO::SetBool(SelectedUnlockedKey(id), IsMember(SelectedUnlocked, id));
    PrefsIO::SetInt(RvCountKey(id), GetRvCount(id));
  }
}

}  // namespace game
