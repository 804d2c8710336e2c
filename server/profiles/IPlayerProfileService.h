#pragma once
#include <string>

#include "sdk/core/MorvikTevlaServices.h"

namespace server {

// How a question about profiles ends, for services that answer one.
enum class PlayerProfileError { Success = 0, NotReady = 1, Cancelled = 2, RequestFailed = 3, InvalidArgument = 4 };

// Found in the service registry while the package runs. From any thread.
class IPlayerProfileService : public sdk::Disposable {
 public:
  virtual void ClearCache() = 0;  // of profiles that were fetched; throws base::ObjectDisposed after the end
};

// What becomes of the player's own profile on this device. Harmless after the end.
class IPlayerProfileLocalData {
 public:
  virtual ~IPlayerProfileLocalData() = default;
  virtual void AcceptOwner(const std::string& userId) = 0;  // he is signed in: another one's profile goes
  virtual void DropPersistedProfile() = 0;
};

}  // namespace server
