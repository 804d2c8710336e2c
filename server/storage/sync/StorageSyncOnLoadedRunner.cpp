#include "server/storage/sync/StorageSyncOnLoadedRunner.h"

#include "sdk/core/ReaderWriterLockExecutor.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/StorageAncestorHash.h"

namespace server {

SyncOnLoadedResult StorageSyncOnLoadedRunner::Run(const std::string& before, StorageObjectRef row,
                                                  const std::string& key) {
  const std::string received = StorageAncestorHash::Compute(*row);
  if (received == before) return {row};
  StorageObjectRef fresh;  // a copy, since OnLoaded may fail halfway
  try {
    fresh = SyncedStorageSerializer::DeserializeLocalSave(row->Type(), SyncedStorageSerializer::Serialize(*row).Local);
    const std::lock_guard gate(gate_);
    const std::lock_guard lock(fresh->Content());
    fresh->OnLoaded();
  } catch (const sdk::ReentrantLockException&) {
    throw;
  } catch (...) {
    CloudStorageLogger::Service().Exception(std::current_exception(), "OnLoaded failed on the server row synced for " +
                                                                          key + "; keeping the row as received.");
    return {row};
  }
  if (StorageAncestorHash::Compute(*fresh) == received) return {row};
  return {fresh, true};
}

}  // namespace server
