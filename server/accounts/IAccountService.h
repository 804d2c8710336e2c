#pragma once
#include <optional>
#include <string>

#include "base/SharedTask.h"
#include "server/core/session/Account.h"

namespace server {

// The account of the current session. Found in the service registry.
class IAccountService {
 public:
  virtual ~IAccountService() = default;
  virtual bool IsReady() const = 0;
  // The server says that nothing but devices leads to it. False also when the server cannot be asked, unlike the no of
  // INakamaApiService::IsLinkedAsync, and for a service that does not know.
  virtual base::SharedTask<bool> HasNoLoginAsync([[maybe_unused]] base::CancellationToken token = {}) {
    co_return false;
  }
  // What the player signs in with on every device, as a fingerprint of the Google or Apple account that the server
  // knows. Empty for a guest, and for a service that does not know; none when the server cannot be asked.
  virtual base::SharedTask<std::optional<std::string>> LoginAsync([[maybe_unused]] base::CancellationToken token = {}) {
    co_return "";
  }
  static std::string LoginOf(const std::string& googleOrAppleId);  // this fingerprint; empty for none
  // For good. The game asks INakamaApiService instead, which also signs out.
  virtual base::SharedTask<DeleteAccountResult> DeleteCurrentAccountAsync(base::CancellationToken token = {}) = 0;
};

}  // namespace server
