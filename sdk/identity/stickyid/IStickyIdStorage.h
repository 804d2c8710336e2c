#pragma once
#include <string>

namespace game {

// Where a StickyIdService keeps its id. Main thread; on any other it is not ready.
class IStickyIdStorage {
 public:
  virtual ~IStickyIdStorage() = default;
  virtual bool IsReady() = 0;
  virtual std::string Load() = 0;                // empty for none
  virtual bool Save(const std::string& id) = 0;  // false when it may be gone with the next start
  virtual bool Delete() = 0;
};

}  // namespace game
