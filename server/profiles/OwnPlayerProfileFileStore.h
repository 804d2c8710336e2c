#pragma once
#include <memory>
#include <optional>

#include "base/SharedSemaphore.h"
#include "sdk/core/CompressedFileSystem.h"
#include "server/profiles/PlayerData.h"

namespace server {

// The player's own profile as an earlier release may have left it on this device. From any thread.
class IOwnPlayerProfileStore {
 public:
  virtual ~IOwnPlayerProfileStore() = default;
  virtual base::SharedTask<std::optional<PlayerData>> TryReadAsync() = 0;  // none for whatever is no profile
  virtual void Delete() = 0;                                               // soon, and after a read that has begun
};

// As a file. Damaged ones stay.
class OwnPlayerProfileFileStore : public IOwnPlayerProfileStore,
                                  public std::enable_shared_from_this<OwnPlayerProfileFileStore> {
 public:
  explicit OwnPlayerProfileFileStore(std::shared_ptr<sdk::CompressedFileSystem> fileSystem)
      : fileSystem_(base::Given(std::move(fileSystem), "fileSystem")) {}

  base::SharedTask<std::optional<PlayerData>> TryReadAsync() override;
  void Delete() override;

 private:
  base::SharedTask<> DeleteAsync();
  const std::shared_ptr<sdk::CompressedFileSystem> fileSystem_;
  base::SharedSemaphore io_{1};
};

}  // namespace server
