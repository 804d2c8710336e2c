#pragma once
#include <string>

namespace game {
class SaveDataBase;

// Remembers what the device and the cloud agreed on last, for the sections that are exchanged as a whole. Whose
// progress is on the device is known to DevicePlayers.
class CloudSyncState {
 public:
  // The player has chosen what is on this device. It counts, whatever the cloud has of this account.
  static void NoteKept(const std::string& accountId);
  static bool IsKept(const std::string& accountId);  // and the cloud has not got it yet

  static void MarkSynced(const std::string& accountId, const SaveDataBase* section);
  static bool LocalChangedSinceSync(const std::string& accountId, const SaveDataBase& section);
  static void Clear(const std::string& sectionName);
};

}  // namespace game
