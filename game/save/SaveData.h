#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Event.h"
#include "game/save/SaveDataBase.h"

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

// The player's progress on this device: ten sections, each with its file. Game code sets the wallet here and everything
// else through preferences, which the sections mirror. Main thread only; keep no section beyond the call.
class SaveData {
 public:
  // How far an installation has moved from preferences to sections. From the core version on, progress and wallet come
  // from their files; from the present one on, all do.
  static constexpr const char* MigrationVersionKey = "SaveMigrationVersion";
  static constexpr int MigrationVersion = 2, CoreMigrationVersion = 1;

  inline static base::Event<const SaveDataBase&> Saved;  // a section has reached its file

  // Each of these loads the save when it is not loaded.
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
  static std::vector<std::string> Names();             // of all sections; loads nothing
  static SaveDataBase* Find(const std::string& name);  // none when there is no such section
  static bool IsFresh();                               // no progress and an untouched wallet
  static void EnsureLoaded();

  static void ResetStatics();  // before the first scene: unloaded, and what waited for the start is done
  static void Load();          // anew, from the files and the preferences; what is new there is written soon
  static void Unload();
  static bool IsLoaded();

  static void MarkDirty(SaveDataBase* section);
  static bool IsDirty(const SaveDataBase& section);
  // Writes what is dirty. With `refresh`, what the preferences have that is new comes along.
  static void FlushLocal(bool refresh);
  static void FlushSoon(bool refresh = false);  // the same in the background
  static void Commit(SaveDataBase& section);    // makes a changed section count at once, also in the preferences
  // The same for one that was merged with another device's copy. Its time stays: nothing was won here just now.
  static void CommitMerged(SaveDataBase& section);

  // Overwrites the section of this type, stamps included. Throws when it cannot be written; it is then tried again with
  // the next flush.
  static void Replace(const SaveDataBase& incoming);
  static void DeleteAll();  // back to the first launch

  static std::string Directory();  // of the present player, see DevicePlayers
  static void SetDirectory(
      const std::string& path);  // of the first player, whose has the others'; empty: the usual one
  static std::int64_t DeviceTime();
  inline static std::function<std::int64_t()> TimeSource = DeviceTime;  // Unix seconds for the stamps
  static std::int64_t Now();                                            // what it says

 private:
  static void BeginFlush();
};

}  // namespace game
