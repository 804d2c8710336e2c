#pragma once
#include <optional>
#include <string>

#include "base/SharedTask.h"
#include "server/core/session/Account.h"

namespace server {

// The account of the current session. Registered in the service registry.
class IAccountService {
 public:
  virtual ~IAccountService() = default;
  virtual bool IsReady() const = 0;
  // Returns true only if the server says that the account has no linked login, so that only its devices can sign in to
  // it. Returns false if the server cannot be asked. Ask this, not INakamaApiService::IsLinkedAsync, whose false may
  // mean "no link" or "no answer". The default implementation returns false.
  virtual base::SharedTask<bool> HasNoLoginAsync([[maybe_unused]] base::CancellationToken token = {}) {
    co_return false;
  }
  // Returns a fingerprint of the Google or Apple account that is linked to the player's account. It is the same on
  // every device, and empty if neither is linked. If both are linked, returns `known` if that is one of them. Returns
  // nothing if the server cannot be asked. The default implementation returns an empty text.
  virtual base::SharedTask<std::optional<std::string>> LoginAsync([[maybe_unused]] std::string known = "",
                                                                  [[maybe_unused]] base::CancellationToken token = {}) {
    co_return "";
  }
  static std::string LoginOf(const std::string& googleOrAppleId);  // returns this fingerprint; empty for an empty id
  // Deletes the account for good. The game calls INakamaApiService instead, which also signs out.
  virtual base::SharedTask<DeleteAccountResult> DeleteCurrentAccountAsync(base::CancellationToken token = {}) = 0;
};

}  // namespace server
