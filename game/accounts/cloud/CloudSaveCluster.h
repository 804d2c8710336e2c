#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Errors.h"
#include "game/accounts/cloud/CloudSaveWork.h"
#include "game/save/SaveDataBase.h"
#include "server/storage/IStorageService.h"

namespace game {
struct VortelCloudProgress;

// What the cloud has of a section.
struct ClusterRead {
  bool Known = false;  // false: nobody can tell yet, which is not the same as nothing
  bool HasData = false;
  std::shared_ptr<const SaveDataBase> Data = nullptr;
  std::string Json = {};  // what Data was read from
};

// An upload that is to be made anew at once: it has given way to what another device has written, or another object's
// file has ended the flush of all.
struct MustUploadAgain : base::InvalidOperation {
  using InvalidOperation::InvalidOperation;
};

// A section of the save and the object that takes it to the cloud. Main thread; the tasks fail as the storage does.
class CloudSaveCluster {
 public:
  using Storage = std::shared_ptr<server::IStorageService>;
  static const std::vector<CloudSaveCluster>& All();      // for ever, in the order in which they are restored
  static std::vector<const CloudSaveCluster*> Enabled();  // by the settings

  const std::string Name;
  const server::StorageType Type;
  std::unique_ptr<SaveDataBase> (*const MakeCopy)();  // an empty one, of the class that the cloud has

  bool IsWallet() const;  // whose copy is a CloudWallet

  base::SharedTask<ClusterRead> ReadAsync(Storage storage) const;
  // Ends when the server has it, and fails when it has not, whatever the reason. Without a section it is what the
  // storage has already, which may still wait for its upload. Nothing is written once the work has ended, nor over
  // anything but what the section was made from.
  // `flush` is called when the section lies in the storage, unless that keeps nothing for later; several of them may
  // wait for the same flush.
  using Flush = std::function<base::SharedTask<server::FlushResult>(std::shared_ptr<server::IStorageObject>)>;
  base::SharedTask<> WriteAsync(CloudSaveWork work, std::shared_ptr<const SaveDataBase> section, ClusterRead madeFrom,
                                Flush flush) const;

  // What earlier releases kept, which has only progress and wallet. None when there is nothing of it, or nothing that
  // can be read; fails while the server does not tell.
  static base::SharedTask<std::shared_ptr<VortelCloudProgress>> ReadLegacyAsync(Storage storage);
  ClusterRead FromLegacy(const VortelCloudProgress& legacy) const;
};

}  // namespace game
