#pragma once
#include <string>

namespace server {

// Today's id of this device leads to another account than the player's: then the device signs in with the old one. Kept
// in the preferences, together with the user whose launch began the way from one id to the other. Main thread.
class StickyIdBlockState {
 public:
  static bool IsPinned(const std::string& currentStickyId);
  static void NoteArmed(const std::string& userId);  // empty when nobody knows
  static std::string ArmedUser();
  // Only for the account that the way began with.
  static void Record(const std::string& currentStickyId, const std::string& blockedUserId);
  static void ClearBlock();
  static void ClearArmedUser();
};

}  // namespace server
