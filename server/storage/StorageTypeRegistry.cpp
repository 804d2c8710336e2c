#include "server/storage/StorageTypeRegistry.h"

#include "server/storage/sync/ConflictResolver.h"

namespace server {

std::shared_ptr<IConflictResolver> StorageTypeRegistry::ConflictResolver() const {
  if (makeResolver_) return makeResolver_();
  return std::make_shared<RemoteConflictResolver>();
}

}  // namespace server
