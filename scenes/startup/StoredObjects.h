#pragma once
#include <vector>

#include "server/storage/StorageObject.h"

namespace scenes {

// Everything in the synced storage. Add a row for each class that is stored.
std::vector<server::StorageObjectDefinition> StoredObjects();

}  // namespace scenes
