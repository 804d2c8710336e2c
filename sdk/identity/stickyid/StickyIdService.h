#pragma once
#include <optional>

#include "sdk/identity/stickyid/AndroidBackedUpGuidStorage.h"
#include "sdk/identity/stickyid/AndroidStickyIdBackup.h"
#include "sdk/identity/stickyid/AndroidStickyIdBlockStore.h"

namespace game {

struct StickyId {
  std::string id;
  bool isPersisted = false;  // else the next start may have another one
};

// The random id that names this device for as long as possible. It lies in a file that the phone backs up, with a copy
// in its Block Store. The file's counts. The copy's comes in when there is no file, or one out of a backup, which may
// be older. Main thread; on any other it is not ready.
class StickyIdService {
 public:
  // The first id takes the place of a new one while there is none.
  explicit StickyIdService(std::shared_ptr<IdentityPlugin> plugin, std::string firstId = "");

  bool IsReady();          // it may take some seconds until the Block Store has answered
  StickyId GetOrCreate();  // empty while not ready
  bool Reset();            // the next one is new; false when the old one could not be deleted

 private:
  std::string Load();
  std::string AdoptStoredId();
  void MirrorOnce(const std::string& id);
  bool IsReconcilePending();
  bool HasBlockStoreAnswered();

  AndroidStickyIdBackup backup_;
  AndroidBackedUpGuidStorage local_;
  AndroidStickyIdBlockStore blockStore_;
  std::string newId_;

  // What the Block Store has to say in this launch.
  std::optional<double> askedAt_;
  bool hasAnswered_ = false, isSilent_ = false;
  std::string storedId_, adoptedId_;
  std::optional<bool> isReconcilePending_;
  bool isMirrored_ = false;  // it has the local id, or must not get it
};

}  // namespace game
