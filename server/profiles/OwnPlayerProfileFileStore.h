#pragma once
#include <memory>
#include <optional>

#include "base/SharedSemaphore.h"
#include "sdk/core/CompressedFileSystem.h"
#include "server/profiles/PlayerData.h"

namespace server {

// The player's own profile, as an earlier release may have stored it on this device. Thread-safe.
class IOwnPlayerProfileStore {
 public:
  virtual ~IOwnPlayerProfileStore() = default;
  virtual base::FreeTask<std::optional<PlayerData>> TryReadAsync() = 0;  // empty if there is no readable profile
  virtual void Delete() = 0;  // waits in the background for a read that has begun
};

// A store in a file. A damaged file stays until Delete is called.
class OwnPlayerProfileFileStore : public IOwnPlayerProfileStore,
                                  public std::enable_shared_from_this<OwnPlayerProfileFileStore> {
 public:
  explicit OwnPlayerProfileFileStore(std::shared_ptr<sdk::CompressedFileSystem> fileSystem)
      : fileSystem_(base::Given(std::move(fileSystem), "fileSystem")) {}

  base::FreeTask<std::optional<PlayerData>> TryReadAsync() override;
  void Delete() override;

 private:
  base::FreeTask<> DeleteAsync();
  const std::shared_ptr<sdk::CompressedFileSystem> fileSystem_;
  base::SharedSemaphore io_{1};
};

}  // namespace server
