#pragma once
#include <string>

namespace game {

// Where a StickyIdService takes an id from when none is kept. Main thread.
class IStickyIdProvider {
 public:
  virtual ~IStickyIdProvider() = default;
  virtual std::string GetStickyId() = 0;  // the same one until Reset
  virtual void Reset() {}
};

}  // namespace game
