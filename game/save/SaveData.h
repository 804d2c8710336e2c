#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Event.h"
#include "game/save/sections/SaveDataBase.h"

namespace game {
class CollectionsData;
class LeagueData;
class MissionsData;
class OnboardingData;
class ProfileData;
class ProgressData;
class RaceData;
class SkinsData;
class StatsData;
class WalletData;

// The player's progress on this device: ten sections, each with its own file. Game code changes coins and gems through
// CurrencyManager, the boosters in Wallet(), and everything else through preferences, of which the sections have
// copies. Main thread only. Do not keep a section beyond the call.
class SaveData {
 public:
  // Says how far an installation has moved from preferences to sections. From CoreMigrationVersion on, progress and
  // wallet are loaded from their files; from MigrationVersion on, all sections are.
  static constexpr const char* MigrationVersionKey = "SaveMigrationVersion";
  static constexpr int MigrationVersion = 2, CoreMigrationVersion = 1;

  // Raised on the main thread after a section was written to its file, except by Replace.
  inline static base::Event<const SaveDataBase&> Saved;

  // Each of these loads the save if it is not loaded.
  static ProgressData& Progress();
  static WalletData& Wallet();
  static SkinsData& Skins();
  static CollectionsData& Collections();
  static MissionsData& Missions();
  static RaceData& Race();
  static LeagueData& League();
  static ProfileData& Profile();
  static StatsData& Stats();
  static OnboardingData& Onboarding();
  static const std::vector<std::unique_ptr<SaveDataBase>>& All();
  static std::vector<std::string> Names();             // names of all sections; does not load the save
  static SaveDataBase* Find(const std::string& name);  // null if there is no such section
  static bool IsFresh();                               // no progress and an untouched wallet
  static void EnsureLoaded();

  // Call it when the program starts, before anything uses the save. Unloads the save, and applies the changes that
  // PendingLocalReset has stored for this start.
  static void ResetStatics();
  static void Load();  // reads all files and preferences, even if the save is loaded
  static void Unload();
  static bool IsLoaded();

  static void MarkDirty(SaveDataBase* section);
  static bool IsDirty(const SaveDataBase& section);
  // Writes all changed sections. With `refresh`, first takes over preferences that have changed.
  static void FlushLocal(bool refresh);
  // The same in the background. While another write is under way, the changes wait for the next flush.
  static void FlushSoon(bool refresh = false);
  static void Commit(SaveDataBase& section);  // stores a changed section at once, also in the preferences
  // The same for a section that was merged with another device's copy. Its time stamp stays, since nothing was won just
  // now.
  static void CommitMerged(SaveDataBase& section);

  // Overwrites the section of this type, including its stamps and preferences. Throws if the file cannot be written;
  // the next flush then tries again.
  static void Replace(const SaveDataBase& incoming);
  static void DeleteAll();  // resets all sections, with their files and preferences, to the state of the first launch

  static std::string Directory();  // the current player's, see DevicePlayers
  // Sets the first player's folder, which contains those of the others. An empty path stands for the default.
  static void SetDirectory(const std::string& path);
  static std::int64_t DeviceTime();
  inline static std::function<std::int64_t()> TimeSource = DeviceTime;  // returns Unix seconds for the stamps
  static std::int64_t Now();                                            // the time by TimeSource

 private:
  static void BeginFlush();
};

}  // namespace game
