#pragma once
#include <string>

namespace server {

// Players of earlier releases signed in with another id of their device. Main thread; empty texts for none.
class StickyIdDeviceMigrator {
 public:
  // The former id, which is still to be taken off the account of that user, and one for which that was given up.
  static std::string PendingUnlink();
  static std::string PendingUnlinkUser();
  static std::string AbandonedUnlink();
  // True when an id was to be taken off the account that is gone now.
  static bool ClearPendingUnlinkForDeletedAccount(const std::string& deletedUserId);
};

}  // namespace server
