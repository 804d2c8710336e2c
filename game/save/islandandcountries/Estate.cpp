#include "game/save/islandandcountries/Estate.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <numeric>
#include <tuple>
#include <utility>
#include <vector>

#include "base/Log.h"
#include "base/Maths.h"
#include "base/Record.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/SavedRecord.h"
#include "game/save/SaveData.h"
#include "game/save/islandandcountries/EstateCopy.h"
#include "game/save/players/DevicePlayers.h"
#include "sdk/core/Crypto.h"
#include "sdk/identity/IdentityService.h"

namespace game {
using engine::Preferences;

namespace {
constexpr const char *islandRecord = "VM_PLAYER", *worldRecord = "Morvik_WorldV3_SaveFile";

// What is read of these two records, which PlayerInfo and WorldV3SaveFile write.
struct Island {
  std::string attackTutorial;
  int currentTowerLevel = 0;
  std::vector<int> currentTowerSegmentLevels;
  std::map<std::string, int> cashResource, energyResource;
  static const base::Record& Fields();
};
RECORD_FIELDS(Island, attackTutorial, currentTowerLevel, currentTowerSegmentLevels, cashResource, energyResource)
struct Country {
  std::string country;
  int upgradeLevel = 0;
  static const base::Record& Fields();
};
RECORD_FIELDS(Country, country, upgradeLevel)
struct State {
  std::vector<Country> countryUpgradeStates;  // all countries that the player has ever won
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

// ---- how far the player is ----

// The progress of a player with one whole island or country. A player with less has none yet, but may have filled a
// part of the first country.
constexpr std::int64_t whole = 100;

// The first lessons begin again with each start, so an island counts only after them.
std::int64_t IslandProgress(const std::string& json) {
  const auto island = ReadFrom<Island>(json);
  if (island.attackTutorial != "DONE") return 0;
  const auto& buildings = island.currentTowerSegmentLevels;  // altogether, they have less than 100 levels
  return whole + whole * island.currentTowerLevel +
         std::accumulate(buildings.begin(), buildings.end(), std::int64_t(0));
}
// Countries that rivals have taken count, too: otherwise winning them again would look like progress. For the same
// reason, only the first country counts while it fills.
std::int64_t WorldProgress(EstateCopy copy) {
  const auto won = std::ssize(ReadFrom<World>(copy.texts[worldRecord]).WorldV3State.countryUpgradeStates);
  if (won > 0) return whole * won;
  const std::int64_t waiting = copy.numbers["Morvik_WorldV3_IsWinWaiting"];  // levels that fill the country at home
  const int percent = base::RoundToInt(100 * copy.shares["Morvik_WorldV3_CurrentCountryProgress"]);
  return std::clamp<std::int64_t>(percent + waiting, 0, whole - 1);
}
// 0: there is nothing to keep.
std::int64_t ProgressOf(const EstateCopy& copy) {
  const auto island = copy.texts.find(islandRecord);
  return island != copy.texts.end() ? IslandProgress(island->second) : WorldProgress(copy);
}

// ---- this device ----

// `copyKey` is IslandCopy or WorldCopy.
bool IsOf(const std::string& copyKey, const std::string& key) {
  if (key.ends_with("_DAMAGED")) return false;  // see SavedRecord
  if (copyKey == Estate::WorldCopy) return key.starts_with("Morvik_WorldV3_");
  return key.starts_with("VM_") || key == PlayerPrefsKeys::MASTER_POPUP_SHOWED;
}

EstateCopy CopyOfDevice(const std::string& copyKey) {
  EstateCopy copy;
  for (const std::string& key : Preferences::Keys()) {
    const bool isOfLesson = key.ends_with("_SNAPSHOT");  // would replace the others during the first lessons
    if (IsOf(copyKey, key) && !isOfLesson) copy.Add(key);
  }
  return copy;
}

// How far a copy is, since when, and which phone has made it. Remembers the results, since unpacking a large world map
// takes milliseconds, and a sync compares the same copies several times. Main thread only.
using Rank = std::tuple<std::int64_t, std::int64_t, std::string>;
Rank RankOf(const std::string& text) {
  static std::map<std::string, Rank>& known = *new std::map<std::string, Rank>;
  constexpr std::size_t most = 8;
  if (const auto found = known.find(text); found != known.end()) return found->second;
  if (known.size() == most) known.clear();
  const EstateCopy copy = EstateCopy::Unpack(text);
  return known[text] = {ProgressOf(copy), copy.time, copy.phone};
}

// The state of this device when it was last noted. A backup brings this record to another phone, or back to the same
// one.
struct Noted {
  std::string phone;  // the installation id
  std::int64_t time = 0;
  std::string doings;
  static const base::Record& Fields();
};
RECORD_FIELDS(Noted, phone, time, doings)

std::string NotedKey(const std::string& copyKey) { return copyKey + "_Noted"; }
Noted LastNoted(const std::string& copyKey) {
  Noted noted;
  SavedRecord::Read(NotedKey(copyKey), noted);
  return noted;
}

// Returns a hash that changes with everything that the player does on the island, or for the countries. Time and rivals
// change it only while the player is on the island.
std::string DoingsOf(EstateCopy copy) {
  const auto island = copy.texts.find(islandRecord);
  const std::string doings = island != copy.texts.end()
                                 ? island->second
                                 : base::ToJson(ReadFrom<World>(copy.texts[worldRecord])) +
                                       base::JsonOf(copy.shares["Morvik_WorldV3_CurrentCountryProgress"]) +
                                       base::JsonOf(copy.numbers["Morvik_WorldV3_IsWinWaiting"]);
  return sdk::Crypto::ToHex(sdk::Crypto::Sha1(doings));
}

void NoteOne(const std::string& copyKey) {
  constexpr std::size_t most = 100'000;  // bytes; all sections of the save share one call of the server
  const std::string before = Preferences::GetText(copyKey);
  const auto [furthest, time, maker] = RankOf(before);
  EstateCopy now = CopyOfDevice(copyKey);
  const std::int64_t progress = ProgressOf(now);
  if (progress <= 0) return;
  const Noted last = LastNoted(copyKey);
  const Noted noted{.phone = Preferences::GetText(sdk::IdentityService::InstallationKey),
                    .time = std::max(SaveData::Now(), time + 1),  // the clock may have been ahead
                    .doings = DoingsOf(now)};
  const bool isPlayed = noted.doings != last.doings;
  // The state of a backup must not replace a later one in the account.
  if (!isPlayed && (noted.phone != last.phone || Estate::IsLaterThanBackup(copyKey, before))) return;
  now.time = time;
  now.phone = maker;
  const bool isNew = progress >= furthest && now.Pack() != before;
  if (isNew || isPlayed) SavedRecord::Write(NotedKey(copyKey), noted);
  if (!isNew) return;
  now.time = noted.time;
  now.phone = noted.phone;
  const std::string text = now.Pack();
  if (text.size() > most) return base::LogWarning("[Estate] {} is too long for the cloud: {}", copyKey, text.size());
  Preferences::Set(copyKey, text);
}

// The shop is already open during the first lessons. Returns the island with the cash and energy that the player has
// bought meanwhile on this device.
std::string WithPurchases(const std::string& island, const std::string& lessons) {
  auto here = ReadFrom<Island>(lessons), sum = ReadFrom<Island>(island);
  // The lessons leave a player with about 1000 cash and at most 50 energy. Whatever exceeds that is bought.
  const std::int64_t cash = here.cashResource["amount"] - std::int64_t(1000);
  const std::int64_t energy = here.energyResource["amount"] - std::int64_t(50);
  if (cash <= 0 && energy <= 0) return island;
  const auto add = [](std::int64_t bought, std::map<std::string, int>& to) {
    constexpr std::int64_t most = 2'000'000'000;
    to["visibleAmount"] = to["amount"] = static_cast<int>(std::min(to["amount"] + std::max(bought, {}), most));
  };
  add(cash, sum.cashResource);
  add(energy, sum.energyResource);
  std::map<std::string, std::string> members;
  for (const std::string& json : {island, base::ToJson(sum)}) {
    for (const auto& [name, value] : base::JsonMembers(json)) members[name] = value;
  }
  std::string text;
  for (const auto& [name, value] : members) text += (text.empty() ? "{" : ",") + base::JsonOf(name) + ":" + value;
  return text + "}";
}

// Earlier releases stored the world map only in this file, which the game has not read yet.
bool IsWorldInFile() {
  std::error_code none;
  return !Preferences::Has(worldRecord) &&
         std::filesystem::exists(DevicePlayers::PlaceIn(engine::Files::PlayerFolder()) + "/WorldMap.json", none);
}

void SettleOne(const std::string& copyKey) {
  const std::string text = Preferences::GetText(copyKey);
  const bool isLater = Estate::IsLaterThanBackup(copyKey, text);
  const std::int64_t progress = ProgressOf(CopyOfDevice(copyKey));
  if ((progress >= whole && !isLater) || (copyKey == Estate::WorldCopy && IsWorldInFile())) return;
  EstateCopy copy = EstateCopy::Unpack(text);
  if (ProgressOf(copy) <= progress && !isLater) return;
  if (copyKey == Estate::IslandCopy && !isLater) {
    std::string& island = copy.texts[islandRecord];
    island = WithPurchases(island, Preferences::GetText(islandRecord));
  }
  for (const std::string& key : Preferences::Keys()) {
    if (IsOf(copyKey, key)) Preferences::Delete(key);
  }
  const auto take = [&copyKey](const auto& values) {
    for (const auto& [key, value] : values) {
      if (IsOf(copyKey, key)) Preferences::Set(key, value);
    }
  };
  take(copy.texts);
  take(copy.numbers);
  take(copy.shares);
  base::LogInfo("[Estate] {}: taken over from another device", copyKey);
}
}  // namespace

void Estate::Note() {
  for (const char* copyKey : {IslandCopy, WorldCopy}) NoteOne(copyKey);
}

std::string Estate::Further(const std::string& copy, const std::string& other) {
  if (copy == other) return copy;
  return std::pair(RankOf(copy), copy) < std::pair(RankOf(other), other) ? other : copy;
}

bool Estate::IsLaterThanBackup(const std::string& copyKey, const std::string& copy) {
  const auto [progress, time, phone] = RankOf(copy);
  const Noted noted = LastNoted(copyKey);
  if (phone.empty() || phone != noted.phone || time <= noted.time) return false;
  return DoingsOf(CopyOfDevice(copyKey)) == noted.doings && DoingsOf(EstateCopy::Unpack(copy)) != noted.doings;
}

void Estate::Settle() {
  Preferences::Together([] {
    for (const char* copyKey : {IslandCopy, WorldCopy}) SettleOne(copyKey);
  });
}

}  // namespace game
