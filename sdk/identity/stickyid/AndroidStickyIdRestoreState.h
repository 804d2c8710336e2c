#pragma once
#include "sdk/identity/stickyid/AndroidStickyIdBackup.h"
#include "sdk/identity/stickyid/IStickyIdRestoreState.h"

namespace sdk {

// Stores in the file of the phone's backup agent whether a restored id was already compared with the Block Store.
class AndroidStickyIdRestoreState : public IStickyIdRestoreState {
 public:
  explicit AndroidStickyIdRestoreState(std::shared_ptr<AndroidStickyIdBackup> backup)
      : backup_(base::Given(std::move(backup), "backup")) {}
  bool LocalIdNeedsReconcile() override;
  void MarkReconciled() override;

 private:
  const std::shared_ptr<AndroidStickyIdBackup> backup_;
};

}  // namespace sdk
