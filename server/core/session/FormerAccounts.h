#pragma once
#include <string>

namespace server {

// Stores on this device what happened to accounts that no longer exist. For code that stores something on the device
// under an account's id. Thread-safe.
class FormerAccounts {
 public:
  static void SetMerged(const std::string& userId, const std::string& into);
  static void SetDeleted(const std::string& userId);
  // Returns the account that now owns the data of `userId`: that account itself while it exists, or the one that it was
  // merged into. Empty if it was deleted.
  static std::string SuccessorOf(std::string userId);
};

}  // namespace server
