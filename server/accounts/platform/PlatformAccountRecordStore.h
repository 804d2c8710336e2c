#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "sdk/core/IKeychainService.h"
#include "server/core/session/NakamaLoginType.h"

namespace server {

// Remembers which platform account was signed in on the device when a player's account was linked. Stored in the
// keychain, one record for each login type. Thread-safe.
class PlatformAccountRecordStore {
 public:
  explicit PlatformAccountRecordStore(std::shared_ptr<sdk::IKeychainService> keychainService);

  void Save(NakamaLoginType loginType, const std::string& nakamaUserId, const std::string& platformUserId) const;
  // Empty if there is no record, or if it belongs to another player.
  std::optional<std::string> TryRead(NakamaLoginType loginType, const std::string& nakamaUserId) const;
  std::vector<NakamaLoginType> RecordedFor(const std::string& nakamaUserId) const;  // deletes unreadable records
  void Delete(NakamaLoginType loginType) const;
  void Clear() const;

  static std::string KeyFor(NakamaLoginType loginType);  // the record's key in the keychain
  static bool IsMalformed(const std::string& value);     // an empty value is not malformed: there is no record

 private:
  const std::shared_ptr<sdk::IKeychainService> keychain_;
};

}  // namespace server
