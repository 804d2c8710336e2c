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
  std::string ProgressId() const;  // see CloudWallet
  // Brings the sections of this device together with it, replaces them, or leaves them as they are and wants them all
  // to be uploaded.
  enum class Way { Merge, Replace, Keep };
  Outcome Restore(const CloudSaveWork& work, Way way) const;
  PendingLocalReset::CloudSave ForAnotherPlayer(const CloudSaveWork& work) const;  // who comes to this device

 private:
  std::vector<std::pair<const CloudSaveCluster*, ClusterRead>> sections_;
};

}  // namespace game
