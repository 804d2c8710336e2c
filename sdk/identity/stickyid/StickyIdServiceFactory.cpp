#include "sdk/identity/stickyid/StickyIdServiceFactory.h"

#include "base/Errors.h"
#include "sdk/identity/stickyid/AndroidBackedUpGuidProvider.h"
#include "sdk/identity/stickyid/AndroidBackedUpGuidStorage.h"
#include "sdk/identity/stickyid/AndroidLegacyStickyIdStorage.h"
#include "sdk/identity/stickyid/AndroidStickyIdBlockStore.h"
#include "sdk/identity/stickyid/AndroidStickyIdRestoreState.h"
#include "sdk/identity/stickyid/BlockStoreBackedStorage.h"

namespace sdk {

StickyIdServiceFactory::Services StickyIdServiceFactory::Create(std::shared_ptr<IdentityPlugin> plugin,
                                                                std::string firstId) {
  base::Given(plugin, "plugin");
  const auto former = std::make_shared<AndroidLegacyStickyIdProvider>(plugin);
  const auto backup = std::make_shared<AndroidStickyIdBackup>(plugin);
  const auto storage =
      std::make_shared<BlockStoreBackedStorage>(std::make_shared<AndroidBackedUpGuidStorage>(plugin, backup),
                                                std::make_shared<AndroidStickyIdBlockStore>(plugin, backup),
                                                std::make_shared<AndroidStickyIdRestoreState>(backup));
  return {.current = std::make_shared<StickyIdService>(
              std::make_shared<AndroidBackedUpGuidProvider>(std::move(firstId)), storage),
          .legacy = std::make_shared<StickyIdService>(former, std::make_shared<AndroidLegacyStickyIdStorage>(former))};
}

}  // namespace sdk
