#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Errors.h"
#include "game/accounts/cloudsave/CloudSaveWork.h"
#include "game/save/sections/SaveDataBase.h"
#include "server/storage/IStorageService.h"

namespace game {
struct VortelCloudProgress;

// The cloud's copy of a section.
struct ClusterRead {
  bool Known = false;    // false: the server could not be asked, and may have a copy
  bool HasData = false;  // false while Known is true: the cloud has no readable copy
  std::shared_ptr<const SaveDataBase> Data = nullptr;
  std::string Json = {};  // the stored text, even if it is unreadable
  // True if at least one value could not be read. `Data` then has what this device knows about these values, and the
  // next upload replaces the whole text. HasData is false if nothing of value could be read.
  bool IsDamaged = false;
  // True while Known is true: the cloud's row itself is damaged, or of a later release. The storage can neither read
  // nor write it, so this section is left out, as if the settings had switched it off.
  bool IsBlocked = false;
};

// Thrown by WriteAsync if the caller must read, merge and upload again at once: another device has written its copy
// meanwhile, or the flush has ended early because it could not write the file of another object.
struct MustUploadAgain : base::InvalidOperation {
  using InvalidOperation::InvalidOperation;
};

// A section of the save, and the object that carries it to the cloud. Main thread only. The tasks fail with the
// exceptions of the storage.
class CloudSaveCluster {
 public:
  using Storage = std::shared_ptr<server::IStorageService>;
  static const std::vector<CloudSaveCluster>& All();      // in the order in which they are restored; lives forever
  static std::vector<const CloudSaveCluster*> Enabled();  // those that the settings switch on

  const std::string Name;
  const server::StorageType Type;
  std::unique_ptr<SaveDataBase> (*const MakeCopy)();  // makes an empty section of the class that the cloud stores

  bool IsWallet() const;  // the cloud's copy is a CloudWallet

  base::SharedTask<ClusterRead> ReadAsync(CloudSaveWork work) const;
  // Puts `section` into the storage, and then calls `flush` to upload it. Several calls may wait for the same flush.
  // Ends when the server has the section, and fails if the server does not get it, for any reason. If `section` is
  // null, uploads what the storage already holds. If `madeFrom` is damaged, the new copy keeps its text for support.
  // Fails before it writes anything if `work` is cancelled, or if the storage no longer holds `madeFrom`, the copy with
  // which `section` was merged. Uploads the section at once, without `flush`, if
  // CloudStorageSettingsAsset::enableObjectCache is off.
  using Flush = std::function<base::SharedTask<server::FlushResult>(std::shared_ptr<server::IStorageObject>)>;
  base::SharedTask<> WriteAsync(CloudSaveWork work, std::shared_ptr<const SaveDataBase> section, ClusterRead madeFrom,
                                Flush flush) const;

  // Reads the save of earlier releases, which has only progress and wallet. Returns null if there is none, or if it is
  // unreadable. Fails while the server does not answer.
  static base::SharedTask<std::shared_ptr<VortelCloudProgress>> ReadLegacyAsync(Storage storage);
  ClusterRead FromLegacy(const VortelCloudProgress& legacy) const;

 private:
  std::shared_ptr<SaveDataBase> LastKnown(const CloudSaveWork& work) const;
};

}  // namespace game
