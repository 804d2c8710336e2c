#pragma once
#include <set>

#include "base/Event.h"
#include "spare/server/CloudSaveSync.h"
#include "spare/server/LegacySaveImport.h"

namespace server {

// The facade only holds these options; the code that calls it follows them.
struct CloudSaveOptions {
  float FlushIntervalSeconds = 15;  // real time between automatic checkpoints; 0: none
  bool FlushOnPause = false;
  std::set<StorageType> CriticalTypes = {};  // for the game's own use
};

// A ready-made cloud save for a game that stores its progress in storage objects. Writes nothing until it is decided
// whether the save from before the storage (LegacySaveImport) is imported, or the account has data that wins. Main
// thread only.
class CloudSaveFacade : public std::enable_shared_from_this<CloudSaveFacade> {
 public:
  using Token = base::CancellationToken;
  CloudSaveFacade(std::shared_ptr<IStorageService> storage, CloudSaveOptions options,
                  std::shared_ptr<ILegacySaveReader> reader = nullptr);  // null: there is no older save to import

  // ---- for callers outside this game ----
  const CloudSaveOptions Options;
  bool IsSynced() const { return storage_->IsSynced(); }
  bool IsDecided() const { return isDecided_; }

  // MarkDirty marks the object of this class as changed. CheckpointAsync and FlushNowAsync both write the changed
  // objects to the device and the server, or return Failed with a reason while nothing may be written. Simultaneous
  // calls of FlushNowAsync share one flush.
  void MarkDirty(StorageType type);
  base::SharedTask<FlushResult> CheckpointAsync(Token token = {});
  base::SharedTask<FlushResult> FlushNowAsync();

  base::Event<> DecisionTaken;
  base::SharedTask<> LoadLocalAsync(Token token = {});
  // Synchronizes the storage if the player is signed in, then tries to decide. Returns whether the storage is
  // synchronized.
  base::SharedTask<bool> PrepareAsync(bool isAuthenticated, Token token = {});
  void HoldUntilReload();  // call when local data was deleted: the next PrepareAsync decides again

  base::SharedTask<> DecideNowAsync(Token token = {});  // decides even if the server cannot be asked
  void EndSession();                                    // call when the player has signed out

 private:
  base::SharedTask<> DecideAsync(bool force, int epoch, Token token);
  base::SharedTask<bool> DecideImportAsync(bool force, int epoch, Token token);
  void Decide();
  void ReplayHeldDirty();
  bool TryMarkDirty(StorageType type);  // false: try again later
  static FlushResult NotSaved(std::string reason, std::exception_ptr error = nullptr);

  const std::shared_ptr<IStorageService> storage_;
  const std::shared_ptr<LegacySaveImport> import_;
  const std::shared_ptr<CloudSaveSync> sync_;
  base::SharedSemaphore decisions_{1};
  std::set<StorageType> heldDirty_, refused_;
  int session_ = 0, epoch_ = 0;  // work that began in an earlier session or epoch is ignored
  bool isDecided_ = false;
};

}  // namespace server
