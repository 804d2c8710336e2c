#pragma once
#include <functional>
#include <memory>
#include <optional>

#include "sdk/identity/stickyid/IStickyIdBlockStore.h"
#include "sdk/identity/stickyid/IStickyIdRestoreState.h"
#include "sdk/identity/stickyid/IStickyIdStorage.h"

namespace sdk {

// Stores the sticky id in a file of the phone, with a copy in its Block Store. The file wins. The copy is used if there
// is no file, or if the file comes from a backup, which may be older. Main thread only.
class BlockStoreBackedStorage : public IStickyIdStorage {
 public:
  // Without a clock, uses the time since the start of the program.
  BlockStoreBackedStorage(std::shared_ptr<IStickyIdStorage> local, std::shared_ptr<IStickyIdBlockStore> blockStore,
                          std::shared_ptr<IStickyIdRestoreState> restoreState, std::function<double()> clock = nullptr,
                          double retrieveTimeoutSeconds = 5);
  bool IsReady() override;  // may be false for some seconds, until the Block Store has answered
  std::string Load() override;
  bool Save(const std::string& id) override;
  bool Delete() override;

 private:
  bool IsReconcilePending();
  bool IsBlockStoreSettled();
  bool HasAnswer();
  std::string Restore();
  std::string Reconcile(const std::string& local);
  void MirrorOnce(const std::string& id);

  const std::shared_ptr<IStickyIdStorage> local_;
  const std::shared_ptr<IStickyIdBlockStore> blockStore_;
  const std::shared_ptr<IStickyIdRestoreState> restoreState_;
  const std::function<double()> clock_;
  const double retrieveTimeoutSeconds_;

  // For this launch.
  std::optional<double> retrieveStartedAt_;
  bool isBlockStoreSettled_ = false, isAnswerDiscarded_ = false, isFailureLogged_ = false;
  StickyIdBlockStoreState answer_ = StickyIdBlockStoreState::Idle;
  std::string retrievedId_;
  std::optional<bool> isReconcilePending_;
  std::string adoptedId_;    // from the Block Store; replaces a missing or restored id
  bool isMirrored_ = false;  // the Block Store has the local id, or must not get it
};

}  // namespace sdk
