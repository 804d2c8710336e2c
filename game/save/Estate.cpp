#include "game/save/Estate.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <numeric>
#include <utility>
#include <vector>

#include "base/Log.h"
#include "base/Record.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/save/DevicePlayers.h"
#include "game/save/PrefsDates.h"
#include "game/save/SaveData.h"
#include "sdk/core/Compression.h"
#include "sdk/core/Crypto.h"

namespace game {
using engine::Preferences;

namespace {
struct Copy {
  std::int64_t time = 0;                     // when the copy was made, in Unix seconds
  std::map<std::string, std::string> texts;  // the preferences, by their types
  std::map<std::string, int> numbers;
  std::map<std::string, float> shares;
  static const base::Record& Fields();
};
RECORD_FIELDS(Copy, time, texts, numbers, shares)

// What is read of the records of PlayerInfo and WorldV3SaveFile.
struct Island {
  std::string attackTutorial;
  int currentTowerLevel = 0;
  std::vector<int> currentTowerSegmentLevels;
  static const base::Record& Fields();
};
RECORD_FIELDS(Island, attackTutorial, currentTowerLevel, currentTowerSegmentLevels)
struct Amount {
  int amount = 0, visibleAmount = 0;
  static const base::Record& Fields();
};
RECORD_FIELDS(Amount, amount, visibleAmount)
struct Purse {
  Amount cashResource, energyResource;
  static const base::Record& Fields();
};
RECORD_FIELDS(Purse, cashResource, energyResource)
struct Known {
  std::string country;
  static const base::Record& Fields();
};
RECORD_FIELDS(Known, country)
struct State {
  std::vector<Known> countryUpgradeStates;
  static const base::Record& Fields();
};
RECORD_FIELDS(State, countryUpgradeStates)
struct World {
  State WorldV3State;
  static const base::Record& Fields();
};
RECORD_FIELDS(World, WorldV3State)

template <class T>
T ReadFrom(const std::string& json) {
  T record;
  if (!json.empty()) base::FromJson(json, record);
  return record;
}

// The first lessons begin again with each start, so an island counts only after them.
std::int64_t IslandProgress(const std::string& json) {
  const auto own = ReadFrom<Island>(json);
  if (own.attackTutorial != "DONE") return 0;
  constexpr std::int64_t most = 100;  // more than the levels of all buildings of an island
  const auto& buildings = own.currentTowerSegmentLevels;
  return 1 + own.currentTowerLevel * most + std::accumulate(buildings.begin(), buildings.end(), std::int64_t(0));
}
// Countries that rivals have taken count, too: otherwise their return would look like progress.
std::int64_t WorldProgress(const std::string& json) {
  return std::ssize(ReadFrom<World>(json).WorldV3State.countryUpgradeStates);
}

struct Part {
  const char* copy;
  const char* record;                                   // the preference that shows how far the player is
  std::int64_t (*progress)(const std::string& record);  // 0 if there is nothing to keep
  std::vector<std::string> keys;                        // the beginnings of all keys
  std::vector<std::string> lessons;  // preferences that would replace the others during the first lessons
};
const std::vector<Part>& Parts() {
  static const std::vector<Part> parts = {
      {Estate::IslandCopy,
       "VM_PLAYER",
       IslandProgress,
       {"VM_", PlayerPrefsKeys::MASTER_POPUP_SHOWED},
       {"VM_PLAYER_SNAPSHOT", "VM_SYMBOL_EVENT_SNAPSHOT"}},
      {Estate::WorldCopy, "Morvik_WorldV3_SaveFile", WorldProgress, {"Morvik_WorldV3_"}, {}},
  };
  return parts;
}

bool IsOf(const Part& part, const std::string& key) {
  const auto isBeginning = [&key](const std::string& beginning) { return key.starts_with(beginning); };
  return std::ranges::any_of(part.keys, isBeginning) && !key.ends_with("_DAMAGED");  // see SavedRecord
}
bool IsLesson(const Part& part, const std::string& key) { return std::ranges::count(part.lessons, key) > 0; }

std::int64_t ProgressHere(const Part& part) { return part.progress(Preferences::GetText(part.record)); }
std::int64_t ProgressOf(const Copy& copy) {
  std::int64_t progress = 0;
  for (const Part& part : Parts()) {
    if (const auto record = copy.texts.find(part.record); record != copy.texts.end()) {
      progress = std::max(progress, part.progress(record->second));
    }
  }
  return progress;
}

// ---- the text of a copy ----

// Packed, since the world map is long, and since a row of the cloud would double its many quotes again and again.
std::string Pack(const Copy& copy) {
  return sdk::Crypto::ToBase64(sdk::Compress(sdk::CompressionAlgo::GZip, base::ToJson(copy)));
}
// Returns an empty copy for a damaged text.
Copy Unpack(const std::string& text) {
  constexpr std::size_t most = 4'000'000;  // bytes
  Copy copy;
  if (text.empty()) return copy;
  try {
    base::FromJson(sdk::Decompress(sdk::CompressionAlgo::GZip, sdk::Crypto::FromBase64(text), most), copy);
  } catch (const std::exception& error) {
    base::LogWarning("[Estate] A copy is damaged, and is ignored: {}", error.what());
  }
  if (!PrefsDates::IsMoment(copy.time)) copy.time = 0;
  return copy;
}

// How far a copy is, and since when. Remembers the results, since unpacking a large world map takes milliseconds, and a
// sync compares the same copies several times. Main thread only.
struct Rank {
  std::int64_t progress = 0, time = 0;
  auto operator<=>(const Rank&) const = default;
};
Rank RankOf(const std::string& text) {
  static std::map<std::string, Rank>& known = *new std::map<std::string, Rank>;
  constexpr std::size_t most = 8;
  if (const auto found = known.find(text); found != known.end()) return found->second;
  if (known.size() == most) known.clear();
  const Copy copy = Unpack(text);
  return known[text] = {ProgressOf(copy), copy.time};
}

// ---- copying ----

void Add(const std::string& key, Copy& copy) {
  // The preferences return the given value if the stored one has another type.
  if (Preferences::GetInt(key, 0) == Preferences::GetInt(key, 1)) {
    copy.numbers[key] = Preferences::GetInt(key);
  } else if (Preferences::GetFloat(key, 0) == Preferences::GetFloat(key, 1)) {
    copy.shares[key] = Preferences::GetFloat(key);
  } else {
    copy.texts[key] = Preferences::GetText(key);
  }
}

void NotePart(const Part& part) {
  constexpr std::size_t most = 100'000;  // bytes; all sections of the save share one call of the server
  const std::int64_t progress = ProgressHere(part);
  if (progress == 0) return;
  const std::string before = Preferences::GetText(part.copy);
  const Rank last = RankOf(before);
  if (progress < last.progress) return;
  Copy now;
  now.time = last.time;
  for (const std::string& key : Preferences::Keys()) {
    if (IsOf(part, key) && !IsLesson(part, key)) Add(key, now);
  }
  if (Pack(now) == before) return;
  now.time = std::max(SaveData::Now(), last.time + 1);  // the clock may have been ahead
  const std::string text = Pack(now);
  if (text.size() > most) return base::LogWarning("[Estate] {} is too long for the cloud: {}", part.copy, text.size());
  Preferences::Set(part.copy, text);
}

// The shop is already open during the first lessons. Returns the island with the cash and energy that the player has
// bought meanwhile on this device: whatever exceeds `newCash` and `newEnergy`.
std::string WithPurchases(const std::string& island, const std::string& lessons) {
  constexpr int newCash = 1000, newEnergy = 50;  // no player has more at the end of the lessons without buying
  const auto bought = ReadFrom<Purse>(lessons);
  if (bought.cashResource.amount <= newCash && bought.energyResource.amount <= newEnergy) return island;
  auto purse = ReadFrom<Purse>(island);
  const auto add = [](int more, Amount& to) {
    constexpr int most = 2'000'000'000;
    to.visibleAmount = to.amount += std::min(more, most - std::clamp(to.amount, 0, most));
  };
  add(std::max(bought.cashResource.amount, newCash) - newCash, purse.cashResource);
  add(std::max(bought.energyResource.amount, newEnergy) - newEnergy, purse.energyResource);
  const auto amounts = base::JsonMembers(base::ToJson(purse)), others = base::JsonMembers(island);
  std::map<std::string, std::string> members(amounts.begin(), amounts.end());
  members.insert(others.begin(), others.end());  // keeps the members that exist already
  std::string text;
  for (const auto& [name, value] : members) text += (text.empty() ? "{" : ",") + base::JsonOf(name) + ":" + value;
  return text + "}";
}

// Earlier releases stored the world map only in this file.
bool IsInFile(const Part& part) {
  std::error_code none;
  return part.copy == Estate::WorldCopy && !Preferences::Has(part.record) &&
         std::filesystem::exists(DevicePlayers::PlaceIn(engine::Files::PlayerFolder()) + "/WorldMap.json", none);
}

void SettlePart(const Part& part) {
  if (!Preferences::Has(part.copy) || ProgressHere(part) > 0 || IsInFile(part)) return;
  Copy copy = Unpack(Preferences::GetText(part.copy));
  if (ProgressOf(copy) == 0) return;
  if (part.copy == Estate::IslandCopy) {
    std::string& island = copy.texts[part.record];
    island = WithPurchases(island, Preferences::GetText(part.record));
  }
  for (const std::string& key : Preferences::Keys()) {
    if (IsOf(part, key)) Preferences::Delete(key);
  }
  const auto take = [&part](const auto& values) {
    for (const auto& [key, value] : values) {
      if (IsOf(part, key)) Preferences::Set(key, value);
    }
  };
  take(copy.texts);
  take(copy.numbers);
  take(copy.shares);
  base::LogInfo("[Estate] {}: taken over from another device", part.copy);
}
}  // namespace

void Estate::Note() { std::ranges::for_each(Parts(), NotePart); }

std::string Estate::Further(const std::string& copy, const std::string& other) {
  if (copy == other) return copy;
  return std::pair(RankOf(copy), copy) < std::pair(RankOf(other), other) ? other : copy;
}

void Estate::Settle() {
  Preferences::Together([] { std::ranges::for_each(Parts(), SettlePart); });
}

}  // namespace game
