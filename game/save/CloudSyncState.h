#pragma once
#include <string>

namespace game {
class SaveDataBase;

// Remembers what the device and the cloud agreed on last, and whose copy in the cloud is to replace what is here.
//
// An account gets the mark to replace when the player switches to it; also when he is a guest in it, or the server
// leads him there by itself. Then he has not chosen it, and is asked before anything is replaced. Nothing is when what
// is here is his: he was only led away for a while.
class CloudSyncState {
 public:
  // The account whose sections replace the local ones with the next restore; empty for none. "1" stands for an account
  // that the player has switched to before its id was known.
  static std::string ReplacePendingFor();
  static void SetReplacePendingFor(const std::string& accountId);
  static bool IsReplacePendingFor(const std::string& accountId);  // this one, or the unknown one

  // The player has chosen the progress of this account (empty: one whose id is not known yet), and what is here is of
  // another one, or of a guest. Stays true until somebody's progress is in step with the cloud.
  static void NoteChoiceOf(const std::string& accountId);
  static void ForgetChoice();  // nothing has come of it
  static bool IsChosen(const std::string& accountId);
  static bool IsTakenOverBy(const std::string& accountId);
  static void NoteOwner(const std::string& accountId);  // what is on this device is his, and nothing replaces it
  static std::string Owner();                           // none while only guests have played here
  static bool IsOwner(const std::string& accountId);

  // The player has chosen what is on this device. It counts, whatever the cloud has of this account.
  static void NoteKept(const std::string& accountId);
  static bool IsKept(const std::string& accountId);  // and the cloud has not got it yet

  static void MarkSynced(const std::string& accountId, const SaveDataBase* section);
  static bool LocalChangedSinceSync(const std::string& accountId, const SaveDataBase& section);
  static void Clear(const std::string& sectionName);
};

}  // namespace game
