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

// The profile of this device's player, which an earlier release may have stored here. It is not used any more, only
// deleted when the player changes. Calls after IPlayerProfileService::Dispose do nothing.
class IPlayerProfileLocalData {
 public:
  virtual ~IPlayerProfileLocalData() = default;
  // Call after a sign-in. Deletes the stored profile unless it is that of `userId`.
  virtual void AcceptOwner(const std::string& userId) = 0;
  virtual void DropPersistedProfile() = 0;  // deletes the stored profile; call at a sign-out
};

}  // namespace server
