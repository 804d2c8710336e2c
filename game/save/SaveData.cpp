#include "game/save/SaveData.h"

#include <algorithm>
#include <exception>
#include <iterator>
#include <map>
#include <mutex>
#include <set>
#include <typeinfo>
#include <utility>

#include "base/Errors.h"
#include "base/Log.h"
#include "base/MainThread.h"
#include "base/SharedTask.h"
#include "base/Time.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/PlayerPrefsLong.h"
#include "game/save/SaveFileStore.h"
#include "game/save/SaveVisits.h"
#include "game/save/erasing/PendingLocalReset.h"
#include "game/save/islandandcountries/Estate.h"
#include "game/save/merging/CloudWallet.h"
#include "game/save/players/CurrentPlayer.h"
#include "game/save/players/DevicePlayers.h"
#include "game/save/sections/CollectionsData.h"
#include "game/save/sections/LeagueData.h"
#include "game/save/sections/MissionsData.h"
#include "game/save/sections/OnboardingData.h"
#include "game/save/sections/ProfileData.h"
#include "game/save/sections/ProgressData.h"
#include "game/save/sections/RaceData.h"
#include "game/save/sections/SkinsData.h"
#include "game/save/sections/StatsData.h"
#include "game/save/sections/WalletData.h"

namespace game {
using engine::Preferences;

namespace {
// All sections, in the order in which they are loaded and restored. `since` is the migration version from which on a
// section is loaded from its file.
template <class T>
std::unique_ptr<SaveDataBase> New() {
  return std::make_unique<T>();
}
constexpr struct Kind {
  std::unique_ptr<SaveDataBase> (*make)();
  int since;
} kinds[] = {
    {New<ProgressData>, SaveData::CoreMigrationVersion}, {New<WalletData>, SaveData::CoreMigrationVersion},
    {New<SkinsData>, SaveData::MigrationVersion},        {New<CollectionsData>, SaveData::MigrationVersion},
    {New<MissionsData>, SaveData::MigrationVersion},     {New<RaceData>, SaveData::MigrationVersion},
    {New<LeagueData>, SaveData::MigrationVersion},       {New<ProfileData>, SaveData::MigrationVersion},
    {New<StatsData>, SaveData::MigrationVersion},        {New<OnboardingData>, SaveData::MigrationVersion},
};

// Texts of sections on their way to files. Finish writes them once, and returns when they are written.
class Flush {
 public:
  struct Item {
    SaveDataBase* section;  // only used for notifications: may be destroyed by the time the file is written
    std::string name, json;
    std::exception_ptr error = nullptr;
  };
  Flush(std::string folder, std::vector<Item> items) : folder_(std::move(folder)), items_(std::move(items)) {}

  const std::vector<Item>& Finish() {
    std::call_once(written_, [this] {
      SavePreferences();
      for (Item& item : items_) Write(item);
    });
    return items_;
  }
  std::exception_ptr PreferencesError() const { return preferencesError_; }

 private:
  // Saves the preferences first. They win over the sections, so after a loss of power no section may be newer.
  void SavePreferences() {
    try {
      Preferences::SaveFrames(playerFolder_);
    } catch (...) {
      preferencesError_ = std::current_exception();
    }
  }
  void Write(Item& item) {
    try {
      SaveFileStore::Write(folder_, item.name, item.json);
    } catch (...) {
      item.error = std::current_exception();
    }
  }

  std::string folder_, playerFolder_ = engine::Files::PlayerFolder();
  std::vector<Item> items_;
  std::exception_ptr preferencesError_;
  std::once_flag written_;
};

struct Store {
  std::vector<std::unique_ptr<SaveDataBase>> sections;
  // Unloaded by a subscriber of Saved; kept for its other subscribers.
  std::vector<std::unique_ptr<SaveDataBase>> unloaded;
  std::set<SaveDataBase*> dirty;
  std::map<std::string, std::string> failing;  // the sections that could not be stored the last time, and the reasons
  std::string directory;
  std::shared_ptr<Flush> running;
  bool isTelling = false;  // Saved is being raised
  bool loaded = false;
};
Store& Stored() {
  static Store& store = *new Store;
  return store;
}

// A disk may stay full for a long time: the same failure is logged once, until storing works again.
void NoteOutcome(const std::string& name, const std::exception_ptr& error) {
  const std::string reason = error ? base::Describe(error) : "";
  if (std::exchange(Stored().failing[name], reason) == reason || !error) return;
  try {
    std::rethrow_exception(error);
  } catch (...) {
    base::LogException("[SaveData] Could not store " + name);
  }
}

void Tell(const std::vector<Flush::Item>& written) {
  const auto isThere = [](const SaveDataBase* section) {
    return std::ranges::any_of(Stored().sections, [section](const auto& one) { return one.get() == section; });
  };
  for (const auto& [section, name, json, error] : written) {
    if (!isThere(section)) return;  // a subscriber has unloaded the save
    NoteOutcome(name, error);
    if (error) {
      Stored().dirty.insert(section);
    } else {
      SaveData::Saved.Raise(*section);
    }
  }
}

// Waits until no file is being written, and raises Saved for what was written.
void Settle() {
  const std::shared_ptr<Flush> flush = std::exchange(Stored().running, nullptr);
  if (!flush) return;
  const bool wasTelling = std::exchange(Stored().isTelling, true);
  const std::vector<Flush::Item>& written = flush->Finish();
  NoteOutcome("preferences", flush->PreferencesError());
  Tell(written);
  Stored().isTelling = wasTelling;
  if (!wasTelling) Stored().unloaded.clear();
}

base::SharedTask<> WriteInBackground(std::shared_ptr<Flush> flush) {
  co_await base::OnWorker();
  flush->Finish();
  co_await base::OnMainThread();
  if (Stored().running == flush) Settle();
}

template <class T>
T& Section() {
  SaveData::EnsureLoaded();
  const auto& all = Stored().sections;
  return static_cast<T&>(
      **std::ranges::find_if(all, [](const auto& section) { return typeid(*section) == typeid(T); }));
}
}  // namespace

ProgressData& SaveData::Progress() { return Section<ProgressData>(); }
WalletData& SaveData::Wallet() { return Section<WalletData>(); }
SkinsData& SaveData::Skins() { return Section<SkinsData>(); }
CollectionsData& SaveData::Collections() { return Section<CollectionsData>(); }
MissionsData& SaveData::Missions() { return Section<MissionsData>(); }
RaceData& SaveData::Race() { return Section<RaceData>(); }
LeagueData& SaveData::League() { return Section<LeagueData>(); }
ProfileData& SaveData::Profile() { return Section<ProfileData>(); }
StatsData& SaveData::Stats() { return Section<StatsData>(); }
OnboardingData& SaveData::Onboarding() { return Section<OnboardingData>(); }

const std::vector<std::unique_ptr<SaveDataBase>>& SaveData::All() {
  EnsureLoaded();
  return Stored().sections;
}
std::vector<std::string> SaveData::Names() {
  std::vector<std::string> names;
  for (const Kind& kind : kinds) names.push_back(kind.make()->Name());
  return names;
}
SaveDataBase* SaveData::Find(const std::string& name) {
  for (const auto& section : All()) {
    if (section->Name() == name) return section.get();
  }
  return nullptr;
}
bool SaveData::IsFresh() { return Progress().IsEmpty() && Wallet().IsEmpty(); }
bool SaveData::IsLoaded() { return Stored().loaded; }
void SaveData::EnsureLoaded() {
  if (!IsLoaded()) Load();
}

void SaveData::ResetStatics() {
  Unload();
  TimeSource = DeviceTime;
  SetDirectory("");
  CurrentPlayer::ResetStatics();
  PendingLocalReset::ApplyIfPending();
  DevicePlayers::CountStart();
}

// For use if preferences were lost, or are older than the files. Merges them into the section, and writes the result
// back.
static void PutBack(SaveDataBase& section) {
  const std::unique_ptr<SaveDataBase> left = section.MakeNew();
  left->ImportFromPlayerPrefs();
  section.MergeWith(left.get());
  section.WriteToPlayerPrefs();
  SaveData::MarkDirty(&section);
}

static void LoadOne(const Kind& kind, int migrated, bool putsBack) {
  const std::unique_ptr<SaveDataBase> empty = kind.make();
  std::unique_ptr<SaveDataBase> section;
  if (migrated >= kind.since) section = SaveFileStore::ReadAs(SaveData::Directory(), empty->Name(), *empty);
  if (!section) {
    section = kind.make();
    section->ImportFromPlayerPrefs();
    SaveData::MarkDirty(section.get());
  } else if (putsBack) {
    PutBack(*section);
  } else {
    section->RefreshFromPlayerPrefs();
  }
  if (section->BringIntoRange()) {
    base::LogWarning("[SaveData] {} had impossible values, which were corrected.", section->Name());
    section->WriteToPlayerPrefs();
    PlayerPrefsKeys::InvalidatePlayerValues();
    SaveData::MarkDirty(section.get());
  }
  Stored().sections.push_back(std::move(section));
}

void SaveData::Load() {
  Unload();
  const int stored = Preferences::GetInt(MigrationVersionKey);
  // If preferences are lost, the files still count.
  const int migrated = Preferences::LackValues() ? MigrationVersion : stored;
  const bool areOlder = SaveVisits::ArePreferencesOlder(Directory());
  const bool putsBack = Preferences::LackValues() || areOlder;
  if (areOlder) base::LogWarning("[SaveData] The preferences come from an older backup than the files, merging both");
  if (putsBack) CloudWallet::ForgetShare();
  for (const Kind& kind : kinds) LoadOne(kind, migrated, putsBack);
  Stored().loaded = true;
  if (areOlder) SaveVisits::Count(Directory());  // from now on, the preferences count as usual
  if (putsBack || stored < MigrationVersion) {
    Preferences::Set(MigrationVersionKey, MigrationVersion);
    Preferences::SetComplete();
    Preferences::Save();
    PlayerPrefsKeys::InvalidatePlayerValues();
  }
  Estate::Note();  // the game may have been killed
  FlushSoon(true);
}

void SaveData::Unload() {
  Settle();
  Stored().dirty.clear();
  Stored().failing.clear();
  if (Stored().isTelling) std::ranges::move(Stored().sections, std::back_inserter(Stored().unloaded));
  Stored().sections.clear();
  Stored().loaded = false;
}

void SaveData::MarkDirty(SaveDataBase* section) {
  if (!section) return;
  section->keepsTime_ = false;
  Stored().dirty.insert(section);
}
bool SaveData::IsDirty(const SaveDataBase& section) {
  return Stored().dirty.contains(const_cast<SaveDataBase*>(&section));
}

void SaveData::BeginFlush() {
  std::vector<Flush::Item> items;
  for (const auto& section : Stored().sections) {  // ignores changed copies, which may be destroyed already
    if (!IsDirty(*section)) continue;
    section->Stamp();
    items.push_back({section.get(), section->Name(), section->Json()});
  }
  Stored().dirty.clear();
  Stored().running = std::make_shared<Flush>(Directory(), std::move(items));
}

static void Refresh() {
  for (const auto& section : Stored().sections) section->RefreshFromPlayerPrefs();
}

void SaveData::FlushLocal(bool refresh) {
  if (!IsLoaded()) return;
  Settle();
  if (refresh) Estate::Note();
  if (refresh) Refresh();
  if (Stored().dirty.empty()) return;
  BeginFlush();
  Settle();
}

void SaveData::FlushSoon(bool refresh) {
  if (!IsLoaded()) return;
  if (refresh) Refresh();
  if (Stored().running || Stored().isTelling || Stored().dirty.empty()) return;  // the next flush writes it
  BeginFlush();
  // Begins in the next frame, when the preferences of this frame are stored: after a kill, no file may be newer than
  // they are.
  base::MainThread::Post([flush = Stored().running] { base::Launch("[SaveData]", WriteInBackground(flush)); });
}

void SaveData::Commit(SaveDataBase& section) {
  section.WriteToPlayerPrefs();
  MarkDirty(&section);
  Preferences::Save();
  FlushLocal(true);
}

void SaveData::CommitMerged(SaveDataBase& section) {
  section.WriteToPlayerPrefs();
  Preferences::Save();
  section.CountWrite();
  std::vector<Flush::Item> items = {{&section, section.Name(), section.Json()}};
  const auto flush = std::make_shared<Flush>(Directory(), std::move(items));
  Settle();
  Stored().running = flush;
  Settle();
}

static void DeletePreferences(const SaveDataBase& section) {
  for (const std::string& key : section.PlayerPrefsKeys()) {
    Preferences::Delete(key);
    Preferences::Delete(key + PlayerPrefsLong::Suffix);
  }
}

// Marks the section dirty if its files cannot be deleted: the next flush will overwrite them.
static void DeleteFiles(SaveDataBase& section) {
  try {
    SaveFileStore::Delete(SaveData::Directory(), section.Name());
  } catch (...) {
    base::LogException("[SaveData] Could not delete " + section.Name());
    SaveData::MarkDirty(&section);
  }
}

// Loads the save, and waits until no file is being written. Repeats this if a subscriber of Saved unloads the save.
static void Rest() {
  for (SaveData::EnsureLoaded(); Stored().running; SaveData::EnsureLoaded()) Settle();
}

void SaveData::Replace(const SaveDataBase& incoming) {
  Rest();
  for (const auto& section : Stored().sections) {
    if (!section->IsSameType(incoming)) continue;
    base::LogInfo("[SaveData] Another copy takes the place of '{}'", section->Name());
    DeletePreferences(*section);  // otherwise values that `incoming` lacks would stay
    section->CopyFrom(incoming);
    section->WriteToPlayerPrefs();
    MarkDirty(section.get());                        // stays dirty until it is written
    if (Preferences::Save()) DeleteFiles(*section);  // on a full disk, the old files would bring back the former values
    SaveFileStore::Write(Directory(), section->Name(), section->Json());
    Stored().dirty.erase(section.get());
    return;
  }
}

void SaveData::DeleteAll() {
  Rest();
  Stored().dirty.clear();
  for (const auto& section : Stored().sections) {
    DeletePreferences(*section);
    section->CopyFrom(*section->MakeNew());
    section->WriteToPlayerPrefs();
    DeleteFiles(*section);
  }
  SaveVisits::DeleteFile(Directory());
  Preferences::Save();
  FlushLocal(false);  // overwrites files that could not be deleted: the next load would find them
}

std::string SaveData::Directory() {
  std::string& directory = Stored().directory;
  if (directory.empty()) directory = engine::Files::PlayerFolder() + "/SaveData";
  return DevicePlayers::PlaceIn(directory);
}
void SaveData::SetDirectory(const std::string& path) { Stored().directory = path; }
std::int64_t SaveData::DeviceTime() { return base::Date::UtcNow().UnixSeconds(); }
std::int64_t SaveData::Now() { return TimeSource(); }

}  // namespace game
