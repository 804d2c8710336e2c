#pragma once

namespace sdk {

// Whether this installation's id comes from a backup, so that the Block Store may have a newer id. Main thread only.
class IStickyIdRestoreState {
 public:
  virtual ~IStickyIdRestoreState() = default;
  virtual bool LocalIdNeedsReconcile() = 0;
  virtual void MarkReconciled() = 0;  // call after comparing both ids; LocalIdNeedsReconcile then stays false
};

}  // namespace sdk
