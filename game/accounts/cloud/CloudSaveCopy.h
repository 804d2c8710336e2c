#pragma once
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "base/SharedTask.h"
#include "game/accounts/cloud/CloudSaveCluster.h"
#include "game/save/PendingLocalReset.h"

namespace game {
class ProgressData;

// All that the cloud has of the save, as it was when it was read.
class CloudSaveCopy {
 public:
  // None when nobody can tell yet.
  static base::SharedTask<std::optional<CloudSaveCopy>> ReadAsync(std::shared_ptr<server::IStorageService> storage);

  const ProgressData* Progress() const;  // none when the cloud has none
  bool HasOtherProgress() const;         // or another wallet than this device

  struct Outcome {
    bool isChanged = false;              // this device has something else than before
    std::set<std::string> uploads = {};  // sections with something that the cloud lacks
  };
  // Brings the sections of this device together with it, or replaces them.
  Outcome Restore(const CloudSaveWork& work, bool replaces) const;
  PendingLocalReset::CloudSave ForAnotherPlayer(const CloudSaveWork& work) const;  // who comes to this device

 private:
  std::vector<std::pair<const CloudSaveCluster*, ClusterRead>> sections_;
};

}  // namespace game
