#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "sdk/core/IKeychainService.h"
#include "server/core/session/NakamaLoginType.h"

namespace server {

// Who was signed in on the device's platform when an account was linked to it: in the keychain, one for each login
// type, whichever player it was. From any thread.
class PlatformAccountRecordStore {
 public:
  explicit PlatformAccountRecordStore(std::shared_ptr<sdk::IKeychainService> keychainService);

  void Save(NakamaLoginType loginType, const std::string& nakamaUserId, const std::string& platformUserId) const;
  // None when there is no record, or another player's.
  std::optional<std::string> TryRead(NakamaLoginType loginType, const std::string& nakamaUserId) const;
  std::vector<NakamaLoginType> RecordedFor(const std::string& nakamaUserId) const;  // deletes unreadable ones
  void Delete(NakamaLoginType loginType) const;
  void Clear() const;

  static std::string KeyFor(NakamaLoginType loginType);  // in the keychain
  static bool IsMalformed(const std::string& value);     // nothing at all is merely no record

 private:
  const std::shared_ptr<sdk::IKeychainService> keychain_;
};

}  // namespace server
