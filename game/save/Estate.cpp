#include "game/save/Estate.h"

#include <algorithm>
#include <map>
#include <numeric>
#include <tuple>
#include <vector>

#include "base/Log.h"
#include "base/Record.h"
#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/save/SaveData.h"

namespace game {
using engine::Preferences;

namespace {
struct Copy {
  int progress = 0;
  std::int64_t time = 0;                     // when this progress was copied, in Unix seconds
  std::map<std::string, std::string> texts;  // the preferences, by their types
  std::map<std::string, int> numbers;
  std::map<std::string, float> shares;
  static const base::Record& Fields();
};
RECORD_FIELDS(Copy, progress, time, texts, numbers, shares)

// What is read of the records of PlayerInfo and WorldV3SaveFile.
struct Island {
  std::string attackTutorial;
  int currentTowerLevel = 0;
  std::vector<int> currentTowerSegmentLevels;
  static const base::Record& Fields();
};
RECORD_FIELDS(Island, attackTutorial, currentTowerLevel, currentTowerSegmentLevels)
struct Owner {
  std::vector<std::string> countries;
  static const base::Record& Fields();
};
RECORD_FIELDS(Owner, countries)
struct State {
  Owner localPlayer;
  static const base::Record& Fields();
};
RECORD_FIELDS(State, localPlayer)
struct World {
  State WorldV3State;
  static const base::Record& Fields();
};
RECORD_FIELDS(World, WorldV3State)

constexpr const char *island = "VM_PLAYER", *world = "Morvik_WorldV3_SaveFile";

template <class T>
T ReadFrom(const char* key) {
  T record;
  if (const std::string text = Preferences::GetText(key); !text.empty()) base::FromJson(text, record);
  return record;
}

// 0 until the first lessons are over: they begin again with each start.
int IslandProgress() {
  const auto own = ReadFrom<Island>(island);
  if (own.attackTutorial != "DONE") return 0;
  constexpr int most = 100;  // more than the levels of all buildings of an island
  const auto& buildings = own.currentTowerSegmentLevels;
  return 1 + own.currentTowerLevel * most + std::accumulate(buildings.begin(), buildings.end(), 0);
}
int WorldProgress() { return static_cast<int>(ReadFrom<World>(world).WorldV3State.localPlayer.countries.size()); }

struct Part {
  const char* copy;
  int (*progress)();                 // on this device; 0 if the player has nothing here
  std::vector<std::string> keys;     // the beginnings of all keys
  std::vector<std::string> lessons;  // preferences that would replace the others while the first lessons go on
};
const std::vector<Part>& Parts() {
  static const std::vector<Part> parts = {
      {Estate::IslandCopy,
       IslandProgress,
       {island, "VM_SYMBOL_EVENT", "VM_TOKENS", PlayerPrefsKeys::MASTER_POPUP_SHOWED},
       {"VM_PLAYER_SNAPSHOT", "VM_SYMBOL_EVENT_SNAPSHOT"}},
      {Estate::WorldCopy, WorldProgress, {"Morvik_WorldV3_"}, {}},
  };
  return parts;
}

bool IsOf(const Part& part, const std::string& key) {
  const auto isBeginning = [&key](const std::string& beginning) { return key.starts_with(beginning); };
  return std::ranges::any_of(part.keys, isBeginning) && std::ranges::count(part.lessons, key) == 0;
}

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

Copy Read(const std::string& text) {
  Copy copy;
  if (!text.empty()) base::FromJson(text, copy);
  return copy;
}

void NotePart(const Part& part) {
  const int progress = part.progress();
  const Copy before = Read(Preferences::GetText(part.copy));
  if (progress == 0 || progress < before.progress) return;
  Copy now;
  now.progress = progress;
  now.time = before.time;
  for (const std::string& key : Preferences::Keys()) {
    if (IsOf(part, key)) Add(key, now);
  }
  if (base::ToJson(now) == base::ToJson(before)) return;
  now.time = SaveData::Now();
  Preferences::Set(part.copy, base::ToJson(now));
}

void SettlePart(const Part& part) {
  if (part.progress() > 0) return;
  const Copy copy = Read(Preferences::GetText(part.copy));
  if (copy.progress == 0) return;
  for (const std::string& key : Preferences::Keys()) {
    if (IsOf(part, key) || std::ranges::count(part.lessons, key) > 0) Preferences::Delete(key);
  }
  for (const auto& [key, text] : copy.texts) Preferences::Set(key, text);
  for (const auto& [key, number] : copy.numbers) Preferences::Set(key, number);
  for (const auto& [key, share] : copy.shares) Preferences::Set(key, share);
  base::LogInfo("[Estate] {}: taken over from another device", part.copy);
}
}  // namespace

void Estate::Note() { std::ranges::for_each(Parts(), NotePart); }

std::string Estate::Further(const std::string& copy, const std::string& other) {
  const Copy one = Read(copy), two = Read(other);
  return std::tie(one.progress, one.time, copy) < std::tie(two.progress, two.time, other) ? other : copy;
}

void Estate::Settle() {
  SaveData::EnsureLoaded();
  Preferences::Together([] { std::ranges::for_each(Parts(), SettlePart); });
  PlayerPrefsKeys::InvalidatePlayerValues();
}

}  // namespace game
