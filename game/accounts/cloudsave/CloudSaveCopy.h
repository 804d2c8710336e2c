#pragma once
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "base/SharedTask.h"
#include "game/accounts/cloudsave/CloudSaveCluster.h"
#include "game/save/erasing/PendingLocalReset.h"

namespace game {
class ProgressData;

// The cloud's copies of the save's sections, as they were when ReadAsync read them. Leaves out sections that the
// settings exclude from the cloud.
class CloudSaveCopy {
 public:
  // Empty if the cloud cannot be read yet.
  static base::SharedTask<std::optional<CloudSaveCopy>> ReadAsync(CloudSaveWork work);

  const ProgressData* Progress() const;  // null if the cloud has none
  bool HasProgress() const;              // also true if the cloud's progress cannot be read
  bool HasOtherProgress() const;         // progress or wallet differ from those on this device

  // Returns true if Restore with Way::Merge would change the local save. Changes nothing.
  bool HasNews(const CloudSaveWork& work) const;

  struct Outcome {
    bool isChanged = false;              // the local save has changed
    std::set<std::string> uploads = {};  // sections with content that the cloud lacks
  };
  std::string ProgressId() const;  // identifies the progress in the account; may be empty, see CloudWallet
  // Merges the local sections with the cloud's, replaces them by the cloud's, or keeps them all and lists them in
  // `uploads`.
  enum class Way { Merge, Replace, Keep };
  Outcome Restore(const CloudSaveWork& work, Way way) const;
  // Returns the cloud's sections as the save of another player, who takes over this device.
  PendingLocalReset::CloudSave ForAnotherPlayer(const CloudSaveWork& work) const;

 private:
  std::vector<std::pair<const CloudSaveCluster*, ClusterRead>> sections_;
  bool isPartUnknown_ = false;  // progress or wallet are left out, see ClusterRead::IsBlocked
};

}  // namespace game
