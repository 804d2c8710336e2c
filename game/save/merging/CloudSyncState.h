#pragma once
#include <string>

namespace game {
class SaveDataBase;

// Remembers the content of the wallet at its last sync with an account. The other sections of the save need no such
// record: they are merged with the cloud's copy.
class CloudSyncState {
 public:
  // Call it when the player has chosen the progress of this device. The wallet of this device then counts, whatever the
  // cloud has for this account.
  static void NoteKept(const std::string& accountId);
  static bool IsKept(const std::string& accountId);  // true after NoteKept, until the cloud has the wallet

  static void MarkSynced(const std::string& accountId, const SaveDataBase* section);
  static bool LocalChangedSinceSync(const std::string& accountId, const SaveDataBase& section);
  static void Clear(const std::string& sectionName);
};

}  // namespace game
