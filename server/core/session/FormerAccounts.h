#pragma once
#include <string>

namespace server {

// What has become of accounts that are no more, for those who keep something on the device under an account's id. From
// any thread.
class FormerAccounts {
 public:
  static void SetMerged(const std::string& userId, const std::string& into);
  static void SetDeleted(const std::string& userId);
  // Whose is now what this account had: its own as long as it is there, and nobody's (empty) once it was deleted.
  static std::string SuccessorOf(std::string userId);
};

}  // namespace server
