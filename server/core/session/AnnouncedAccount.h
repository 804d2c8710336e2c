#pragma once
#include <memory>
#include <optional>
#include <string>

#include "base/Cancellation.h"

namespace server {

// The account that the game knows, since OnAuthenticationCompleted has announced it, and a token that is cancelled when
// its session ends.
struct AnnouncedAccount {
  std::string UserId;
  base::CancellationToken Scope;
  bool operator==(const AnnouncedAccount&) const = default;
};

// Allows requests with this device's id only for the account that the game knows. Thread-safe.
class IAnnouncedAccountGate {
 public:
  virtual ~IAnnouncedAccountGate() = default;
  virtual std::optional<AnnouncedAccount> TryGetAnnouncedAccount() const = 0;
  // Keep the returned object until the request has ended: a sign-out or a change of the account waits some seconds for
  // it. If it is null, do not send the request.
  virtual std::shared_ptr<void> TryBeginDeviceIdSend(const AnnouncedAccount& expected) = 0;
};

}  // namespace server
