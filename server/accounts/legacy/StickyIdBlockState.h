#pragma once
#include <string>

namespace server {

// Remembers in the preferences that the current id of this device leads to another account than the player's. The
// device then signs in with the old id. Also remembers the "armed" user, who was signed in when the migration from the
// old id to the current one began (StickyIdDeviceMigrator). Main thread.
class StickyIdBlockState {
 public:
  static bool IsPinned(const std::string& currentStickyId);
  static void NoteArmed(const std::string& userId);  // `userId` may be empty, if it is unknown
  static std::string ArmedUser();
  // Call when the account of `blockedUserId` cannot get this id, because another account has it. Does nothing if the
  // armed user is somebody else than `blockedUserId`, and both are known.
  static void Record(const std::string& currentStickyId, const std::string& blockedUserId);
  static void ClearBlock();
  static void ClearArmedUser();
};

}  // namespace server
