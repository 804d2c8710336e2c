#pragma once
#include <vector>

#include "game/accounts/CloudObjects.h"
#include "game/accounts/cloudsave/CloudSaveCluster.h"
#include "server/storage/StorageDefinitions.h"

namespace game {

// Returns the objects of the synced storage that hold the save, including that of earlier releases.
inline std::vector<server::StorageObjectDefinition> StoredSections() {
  std::vector<server::StorageObjectDefinition> all = {
      {.Key = "vortelprogress", .Type = server::StorageType::Of<VortelCloudProgress>()}};
  for (const CloudSaveCluster& cluster : CloudSaveCluster::All()) {
    all.push_back({.Key = "vtlsave" + cluster.Name, .Type = cluster.Type});
  }
  return all;
}

}  // namespace game
