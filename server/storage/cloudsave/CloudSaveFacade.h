#pragma once
#include <set>

#include "base/Event.h"
#include "server/storage/cloudsave/CloudSaveSync.h"
#include "server/storage/cloudsave/LegacySaveImport.h"

namespace server {

struct CloudSaveOptions {
  float FlushIntervalSeconds = 15;  // real time between checkpoints; 0: none by themselves
  bool FlushOnPause = false;
  std::set<StorageType> CriticalTypes = {};  // for the game to tell; the facade treats all alike
};

// A ready-made cloud save for a game that keeps its progress in storage objects. Until it is decided whether an older
// save is to be imported or the account has data that wins, nothing is written. Main thread.
class CloudSaveFacade : public std::enable_shared_from_this<CloudSaveFacade> {
 public:
  using Token = base::CancellationToken;
  CloudSaveFacade(std::shared_ptr<IStorageService> storage, CloudSaveOptions options,
                  std::shared_ptr<ILegacySaveReader> reader = nullptr);  // none: there is nothing to import

  const CloudSaveOptions Options;
  bool IsSynced() const { return storage_->IsSynced(); }
  bool IsDecided() const { return isDecided_; }

  // An object of this class has changed: it is written with the next of the two below. Their result is Failed, with the
  // reason, while nothing may be written.
  void MarkDirty(StorageType type);
  base::SharedTask<FlushResult> CheckpointAsync(Token token = {});
  base::SharedTask<FlushResult> FlushNowAsync();

  // ---- for the component that drives it ----

  base::Event<> DecisionTaken;
  base::SharedTask<> LoadLocalAsync(Token token = {});
  base::SharedTask<bool> PrepareAsync(bool isAuthenticated, Token token = {});  // whether it is synchronized
  base::SharedTask<> DecideNowAsync(Token token = {});                          // without waiting for the server
  void HoldUntilReload();                                                       // local data has gone: decide again
  void EndSession();                                                            // the player has signed out

 private:
  base::SharedTask<> DecideAsync(bool force, int epoch, Token token);
  base::SharedTask<bool> DecideImportAsync(bool force, int epoch, Token token);
  void Decide();
  void ReplayHeldDirty();
  bool TryMarkDirty(StorageType type);  // false: later
  static FlushResult NotSaved(std::string reason, std::exception_ptr error = nullptr);

  const std::shared_ptr<IStorageService> storage_;
  const std::shared_ptr<LegacySaveImport> import_;
  const std::shared_ptr<CloudSaveSync> sync_;
  base::SharedSemaphore decisions_{1};
  std::set<StorageType> heldDirty_, refused_;
  int session_ = 0, epoch_ = 0;  // what was begun in an earlier one counts no more
  bool isDecided_ = false;
};

}  // namespace server
