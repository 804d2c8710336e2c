#pragma once
#include <string>

namespace server {

// Found in the service registry while the package runs. From any thread.
class IPlayerProfileService {
 public:
  virtual ~IPlayerProfileService() = default;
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
