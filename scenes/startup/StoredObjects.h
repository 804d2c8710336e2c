#pragma once
#include <vector>

#include "server/storage/StorageObject.h"

namespace scenes {

// Everything that the synced storage keeps. A feature adds a row for each class that it stores.
std::vector<server::StorageObjectDefinition> StoredObjects();

}  // namespace scenes
