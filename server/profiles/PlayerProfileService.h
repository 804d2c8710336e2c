#pragma once
#include <memory>
#include <string>

#include "base/SharedSemaphore.h"
#include "sdk/core/CompressedFileSystem.h"

namespace server {

// An earlier release may have left the player's own profile on this device. It stays only as long as he does. From any
// thread; nobody waits for it.
class PlayerProfileService : public std::enable_shared_from_this<PlayerProfileService> {
 public:
  explicit PlayerProfileService(std::shared_ptr<sdk::CompressedFileSystem> files) : files_(std::move(files)) {}

  void AcceptOwner(const std::string& userId);  // he is signed in: another one's profile goes
  void DropPersistedProfile();

 private:
  base::SharedTask<> DeleteUnlessOwnedByAsync(std::string userId);
  const std::shared_ptr<sdk::CompressedFileSystem> files_;  // may be none
  base::SharedSemaphore file_{1};
};

}  // namespace server
