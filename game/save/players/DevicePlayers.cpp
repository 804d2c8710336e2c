#include "game/save/players/DevicePlayers.h"

#include <algorithm>
#include <filesystem>
#include <string_view>
#include <utility>

#include "base/Log.h"
#include "base/ParseNumber.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/SavedRecord.h"
#include "game/save/players/EarlierOwners.h"
#include "game/save/sections/ProgressData.h"
#include "game/save/sections/WalletData.h"

namespace game {
using engine::Preferences;

namespace {
constexpr const char *currentKey = "VTL_Player", *nextKey = "VTL_NextPlayer", *residentKey = "VTL_ResidentPlayer";
// Beyond this number, the player who left first is forgotten, but never the resident or a guest. Each waiting player
// makes every start about a millisecond longer, mostly because of the photo.
constexpr std::size_t MostWaiting = 20;
const std::string drawer = "player ";

// A star stands for any ending of the key.
constexpr std::string_view ofDevice[] = {
    "player *", "VTL_NextPlayer", "VTL_ResidentPlayer", "VTL_PendingLocalReset*", "VTL_HasLinkedAccount",
    PlayerPrefsKeys::MASTER_PAID_ORDERS,
    // settings, permissions and answered questions of this phone
    "soundsOn", "vortelHaptics", "VibrationOn", "FpsController_qualityLevel", "Privacy*", "AppRater.*",
    "NotificationManager.*", "VortelWorldMap_*", "ReachedDate", "ArcadeCrossPromo.*", "ScreenShotNumber",
    "Morvik_DynamicLeaderboard_CountryCode",
    // settings of testers
    "trustedUser", "accessButton", "MissionsDebug", "MissionsForced", "Vortel_Debug*", "Morvik_Debug*",
    "VTL_DynamicDifficulty_ForceAssist", "VTL_DynamicDifficulty_DebugOverrides", "io.morvik.nakama.debugger.*",
    // of the SDK and the server client
    "PreferencesLackValues", "LatestDate", "MorvikTevla*", "MORVIK_*", "Activity_Days", "GameRoundId", "RvUsed",
    "lyr_*", "attribution_data_key", "session_start_date_key", "first_ad_sessions_key", "prev_ad_session_key",
    "total_ads_revenue_key", "fs_click_count_key", "rv_click_count_key", "identity.*", "keychain.*", "nakama.*",
    "vtl.nakama.*", "CloudSave.*", "TrustedTime_*", "simulated.*"};
// These begin like keys of the SDK, but hold what the player has won and watched.
constexpr std::string_view ofPlayer[] = {"MorvikTevla_Level", "MorvikTevla_HighScore",
                                         "MorvikTevla.RewardedVideo.Owed"};

bool Matches(std::string_view key, std::string_view entry) {
  return entry.ends_with('*') ? key.starts_with(entry.substr(0, entry.size() - 1)) : key == entry;
}

std::string DrawerOf(int number) { return drawer + std::to_string(number) + "/"; }
std::string PlaceOf(int number, const std::string& folder) {
  return number == 1 ? folder : folder + "/" + drawer + std::to_string(number);
}
std::string SectionsOf(int number) { return PlaceOf(number, engine::Files::PlayerFolder() + "/SaveData"); }

// `place` is DrawerOf a waiting player, or empty for the current player.
DevicePlayer Read(const std::string& place) {
  DevicePlayer player;
  SavedRecord::Read(place + currentKey, player);
  EarlierOwners::ReadMarks(Preferences::GetText(place + currentKey), place, player);
  player.number = std::max(player.number, 1);
  return player;
}
void Store(const std::string& key, const DevicePlayer& player) { SavedRecord::Write(key, player); }

// Returns the waiting players. The player who left last comes first.
std::vector<DevicePlayer> Waiting() {
  std::vector<DevicePlayer> all;
  const std::string end = std::string("/") + currentKey;
  for (const std::string& key : Preferences::Keys()) {
    if (key.starts_with(drawer) && key.ends_with(end)) all.push_back(Read(key.substr(0, key.rfind('/') + 1)));
  }
  std::ranges::sort(all, std::greater(), &DevicePlayer::left);
  return all;
}

// The preferences of a player suffice if the files are missing.
void CopyFiles(int from, int to) {
  namespace fs = std::filesystem;
  const auto copy = [](const fs::path& file, const fs::path& folder) {
    std::error_code error;
    fs::create_directories(folder, error);
    fs::copy_file(file, folder / file.filename(), fs::copy_options::overwrite_existing, error);
    if (error) base::LogWarning("[DevicePlayers] Could not copy {}: {}", file.string(), error.message());
  };
  std::error_code none;
  for (const auto& entry : fs::directory_iterator(SectionsOf(from), none)) {
    if (entry.is_regular_file(none)) copy(entry.path(), SectionsOf(to));
  }
  const std::string &folder = engine::Files::PlayerFolder(), world = PlaceOf(from, folder) + "/WorldMap.json";
  for (const std::string& file : {world, world + ".bak"}) {
    if (fs::exists(file, none)) copy(file, PlaceOf(to, folder));
  }
}
void DeleteFiles(int number) {
  namespace fs = std::filesystem;
  std::error_code error;
  for (const auto& entry : fs::directory_iterator(SectionsOf(number), error)) {
    // The first player's folder contains the folders of the other players.
    if (!entry.is_directory(error)) fs::remove(entry.path(), error);
  }
  const std::string world = PlaceOf(number, engine::Files::PlayerFolder()) + "/WorldMap.json";
  for (const std::string& file : {world, world + ".bak"}) fs::remove(file, error);
  if (error) base::LogWarning("[DevicePlayers] Could not delete all files of player {}: {}", number, error.message());
}
void Forget(const DevicePlayer& waiting) {
  Preferences::Together([&] {
    for (const std::string& key : Preferences::Keys()) {
      if (key.starts_with(DrawerOf(waiting.number))) Preferences::Delete(key);
    }
  });
  DeleteFiles(waiting.number);
  base::LogInfo("[DevicePlayers] the progress of player {} is deleted from this device", waiting.number);
}

int Resident() { return Preferences::GetInt(residentKey, 1); }

// True if the present player has won nothing and has no login to come back with, as after a deleted account. Nobody
// would miss such a player.
bool IsNobody(const DevicePlayer& present) {
  if (!present.HasNoAccount() || Preferences::LackValues()) return false;
  ProgressData progress;
  WalletData wallet;
  progress.ImportFromPlayerPrefs();
  wallet.ImportFromPlayerPrefs();
  const bool knowsIsland = Preferences::GetInt(PlayerPrefsKeys::MASTER_POPUP_SHOWED) != 0;
  return progress.IsEmpty() && wallet.IsEmpty() && !knowsIsland;
}
std::int64_t NextTurn() {
  const std::vector<DevicePlayer> waiting = Waiting();
  return waiting.empty() ? 1 : waiting.front().left + 1;
}
}  // namespace

bool DevicePlayers::IsOfDevice(const std::string& key) {
  const auto isIn = [&key](const auto& list) {
    return std::ranges::any_of(list, [&key](std::string_view entry) { return Matches(key, entry); });
  };
  return isIn(ofDevice) && !isIn(ofPlayer);
}

DevicePlayer DevicePlayers::Current() { return Read(""); }
void DevicePlayers::SetCurrent(const DevicePlayer& player) {
  Store(currentKey, player);
  Preferences::Save();
}
std::string DevicePlayers::PlaceIn(const std::string& folder) { return PlaceOf(Current().number, folder); }

std::optional<DevicePlayer> DevicePlayers::FindWaiting(const std::string& login, const std::string& account) {
  const std::vector<DevicePlayer> waiting = Waiting();
  const auto find = [&](const auto& isMeant) {
    const auto found = std::ranges::find_if(waiting, isMeant);
    return found == waiting.end() ? std::nullopt : std::optional(*found);
  };
  if (const auto known = find([&](const DevicePlayer& player) { return player.IsKnownAs(login); })) return known;
  return find([&](const DevicePlayer& player) { return !account.empty() && player.account == account; });
}

static std::optional<DevicePlayer> WaitingResident() {
  const std::vector<DevicePlayer> waiting = Waiting();
  const auto found = std::ranges::find(waiting, Resident(), &DevicePlayer::number);
  return found == waiting.end() ? std::nullopt : std::optional(*found);
}
std::optional<DevicePlayer> DevicePlayers::WaitingGuest() {
  const std::optional<DevicePlayer> resident = WaitingResident();
  return resident && resident->HasNoAccount() ? resident : std::nullopt;
}

int DevicePlayers::HighestLevel(const DevicePlayer& player) {
  const std::string place = player.number == Current().number ? "" : DrawerOf(player.number);
  return Preferences::GetInt(place + PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL);
}
bool DevicePlayers::HasWonWithAccount(const DevicePlayer& player) {
  return HighestLevel(player) > player.joinedAtLevel;
}

// Returns the player who gets the device when the current player leaves it. If the resident does not wait, this is the
// guest who left last: guests have no login to come back with.
static std::optional<DevicePlayer> Successor() {
  if (const std::optional<DevicePlayer> resident = WaitingResident()) return resident;
  const std::vector<DevicePlayer> waiting = Waiting();
  const auto guest = std::ranges::find_if(waiting, &DevicePlayer::HasNoAccount);
  return guest == waiting.end() ? std::nullopt : std::optional(*guest);
}

// ---- another player ----

DevicePlayer DevicePlayers::New() {
  int highest = std::max(Current().number, Resident());
  for (const DevicePlayer& player : Waiting()) highest = std::max(highest, player.number);
  return {.number = highest + 1};
}

void DevicePlayers::RequestChange(DevicePlayer next, const std::vector<Preference>& news) {
  next.isUnsaved = true;  // the player has just signed in
  Preferences::Together([&] {
    const std::string place = DrawerOf(next.number);
    Store(place + currentKey, next);
    for (const auto& [key, value] : news) Preferences::Set(place + key, value);
    Preferences::Set(nextKey, next.number);
  });
  Preferences::Save();
}

void DevicePlayers::LeaveCopy(const DevicePlayer& current) {
  DevicePlayer copy = Current();
  const int former = copy.number;
  copy.number = New().number;
  copy.left = NextTurn();
  copy.choice = {};
  const std::string place = DrawerOf(copy.number);
  Preferences::Together([&] {
    for (const std::string& key : Preferences::Keys()) {
      if (!IsOfDevice(key)) Preferences::Copy(key, place + key);
    }
    Store(place + currentKey, copy);
    Store(currentKey, current);
    if (Resident() == former) Preferences::Set(residentKey, copy.number);
  });
  Preferences::Save();
  CopyFiles(former, copy.number);
  base::LogInfo("[DevicePlayers] a copy of player {} waits as player {}", former, copy.number);
}

bool DevicePlayers::IsResidentAway() { return WaitingResident().has_value(); }
void DevicePlayers::CountStart() {
  // A player whose number of starts exceeds the resident's by more than this becomes the resident.
  constexpr int loan = 3;
  DevicePlayer player = Current();
  ++player.starts;
  const std::optional<DevicePlayer> resident = WaitingResident();
  if (resident && resident->CanComeBack() && player.starts > resident->starts + loan) StayResident();
  SetCurrent(player);
}
bool DevicePlayers::RequestResident() {
  const std::optional<DevicePlayer> next = Successor();
  if (!next || (!IsResidentAway() && Current().HasNoAccount())) return false;
  Preferences::Together([&] {
    Preferences::Set(residentKey, next->number);
    Preferences::Set(nextKey, next->number);
  });
  Preferences::Save();
  return true;
}
void DevicePlayers::StayResident() { Preferences::Set(residentKey, Current().number); }
void DevicePlayers::ForgetRequest() { Preferences::Delete(nextKey); }
bool DevicePlayers::IsChangeRequested() { return Preferences::Has(nextKey); }

bool DevicePlayers::ApplyRequest() {
  if (!IsChangeRequested()) return false;
  const int next = Preferences::GetInt(nextKey);
  DevicePlayer leaving = Current();
  const bool isAnother = next != leaving.number && Preferences::Has(DrawerOf(next) + currentKey);
  const bool waits = !IsNobody(leaving);
  leaving.left = NextTurn();
  Preferences::Together([&] {
    Preferences::Delete(nextKey);
    if (!isAnother) return;
    Store(currentKey, leaving);
    const std::vector<std::string> keys = Preferences::Keys();
    for (const std::string& key : keys) {
      if (IsOfDevice(key)) continue;
      waits ? Preferences::Rename(key, DrawerOf(leaving.number) + key) : Preferences::Delete(key);
    }
    if (!waits && Resident() == leaving.number) Preferences::Set(residentKey, next);
    const std::string place = DrawerOf(next);
    for (const std::string& key : keys) {
      if (key.starts_with(place)) Preferences::Rename(key, key.substr(place.size()));
    }
  });
  Preferences::Save();
  if (!isAnother) return false;
  base::LogInfo("[DevicePlayers] player {} plays, player {} {}", next, leaving.number,
                waits ? "waits" : "had no progress and is removed from this device");
  if (!waits) DeleteFiles(leaving.number);
  std::vector<DevicePlayer> visitors = Waiting();
  std::erase_if(visitors,
                [](const DevicePlayer& player) { return player.number == Resident() || player.HasNoAccount(); });
  for (std::size_t i = MostWaiting; i < visitors.size(); ++i) Forget(visitors[i]);
  return true;
}

std::string DevicePlayers::PlaceOfWaiting(const std::function<bool(const std::string& place)>& isMeant) {
  for (const DevicePlayer& player : Waiting()) {
    if (isMeant(DrawerOf(player.number))) return DrawerOf(player.number);
  }
  return "";
}

void DevicePlayers::Erase() {
  const int number = Current().number;
  const std::optional<DevicePlayer> next = Successor();
  Preferences::Together([&] {
    for (const std::string& key : Preferences::Keys()) {
      if (!IsOfDevice(key)) Preferences::Delete(key);
    }
    Store(currentKey, {.number = number});
    Preferences::Set(residentKey, next ? next->number : number);
    next ? Preferences::Set(nextKey, next->number) : Preferences::Delete(nextKey);
  });
}

// ---- for EarlierOwners ----

bool DevicePlayers::IsKnown() { return Preferences::Has(currentKey); }

int DevicePlayers::LatestNumber() {
  namespace fs = std::filesystem;
  int latest = 1;
  const auto written = [](int number) {
    std::error_code none;
    const fs::file_time_type time = fs::last_write_time(SectionsOf(number) + "/progress.json", none);
    return none ? fs::file_time_type::min() : time;
  };
  std::error_code none;
  for (const auto& entry : fs::directory_iterator(SectionsOf(1), none)) {
    const std::string name = entry.path().filename();
    if (!name.starts_with(drawer)) continue;
    const int number = static_cast<int>(base::ParseNumber(name.substr(drawer.size())).value_or(1));
    if (written(number) > written(latest)) latest = number;
  }
  return latest;
}

std::string DevicePlayers::KeyOfWaiting(const std::string& account, const std::string& key) {
  std::optional<DevicePlayer> player = FindWaiting("", account);
  if (!player) {
    player = New();
    player->account = account;
    player->left = NextTurn();
    Store(DrawerOf(player->number) + currentKey, *player);
  }
  return DrawerOf(player->number) + key;
}

}  // namespace game
