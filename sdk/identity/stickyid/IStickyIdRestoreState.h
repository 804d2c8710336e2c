#pragma once

namespace game {

// Whether the id of this installation came out of a backup, which may be older than the Block Store's. Main thread.
class IStickyIdRestoreState {
 public:
  virtual ~IStickyIdRestoreState() = default;
  virtual bool LocalIdNeedsReconcile() = 0;
  virtual void MarkReconciled() = 0;  // for good
};

}  // namespace game
