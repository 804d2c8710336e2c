#pragma once

namespace game {

// Whether this installation's id comes from a backup, which may be older than the Block Store. Main thread only.
class IStickyIdRestoreState {
 public:
  virtual ~IStickyIdRestoreState() = default;
  virtual bool LocalIdNeedsReconcile() = 0;
  virtual void MarkReconciled() = 0;  // call after comparing both ids; LocalIdNeedsReconcile then stays false
};

}  // namespace game
