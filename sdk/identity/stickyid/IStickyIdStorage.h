#pragma once
#include <string>

namespace sdk {

// Stores the id of a StickyIdService. Main thread only; on other threads it is not ready.
class IStickyIdStorage {
 public:
  virtual ~IStickyIdStorage() = default;
  virtual bool IsReady() = 0;
  virtual std::string Load() = 0;                // empty if there is none
  virtual bool Save(const std::string& id) = 0;  // false if the id may be lost at the next start
  virtual bool Delete() = 0;
};

}  // namespace sdk
