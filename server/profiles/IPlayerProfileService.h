#pragma once
#include <string>

#include "sdk/core/MorvikTevlaServices.h"

namespace server {

// The result of a request for profiles. Not used yet.
enum class PlayerProfileError { Success = 0, NotReady = 1, Cancelled = 2, RequestFailed = 3, InvalidArgument = 4 };

// Keeps fetched profiles of other players. No code fetches any yet. In the service registry while the server client
// runs. Thread-safe.
class IPlayerProfileService : public sdk::Disposable {
 public:
  virtual void ClearCache() = 0;  // forgets fetched profiles; throws base::ObjectDisposed after Dispose
};

// Deletes the player's own profile, which an earlier release may have stored on this device. Calls after
// IPlayerProfileService::Dispose do nothing.
class IPlayerProfileLocalData {
 public:
  virtual ~IPlayerProfileLocalData() = default;
  virtual void AcceptOwner(const std::string& userId) = 0;  // call after a sign-in; deletes another player's profile
  virtual void DropPersistedProfile() = 0;
};

}  // namespace server
