#pragma once
#include <memory>
#include <optional>
#include <string>

#include "base/Cancellation.h"

namespace server {

// The account that the game was told about, for as long as its session lasts.
struct AnnouncedAccount {
  std::string UserId;
  base::CancellationToken Scope;
  bool operator==(const AnnouncedAccount&) const = default;
};

// Lets requests that carry this device's id through only for the account that the game knows. From any thread.
class IAnnouncedAccountGate {
 public:
  virtual ~IAnnouncedAccountGate() = default;
  virtual std::optional<AnnouncedAccount> TryGetAnnouncedAccount() const = 0;
  // Keep the answer until the request has ended: whoever signs out or changes the account waits for that. None means
  // that it must not be sent.
  virtual std::shared_ptr<void> TryBeginDeviceIdSend(const AnnouncedAccount& expected) = 0;
};

}  // namespace server
