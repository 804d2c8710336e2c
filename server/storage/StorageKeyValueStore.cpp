#include "server/storage/StorageKeyValueStore.h"

namespace server {
RECORD_FIELDS(StorageKeyValueStore, StringValues, IntValues, DoubleValues, BoolValues)
}  // namespace server
