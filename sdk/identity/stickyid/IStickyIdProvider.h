#pragma once
#include <string>

namespace sdk {

// Provides an id for a StickyIdService if none is stored. Main thread only.
class IStickyIdProvider {
 public:
  virtual ~IStickyIdProvider() = default;
  virtual std::string GetStickyId() = 0;  // returns the same id until Reset
  virtual void Reset() {}
};

}  // namespace sdk
