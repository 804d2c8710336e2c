#pragma once
#include <string>

namespace sdk {

// The progress of reading the Block Store. Found, Empty and Failed are its results.
enum class StickyIdBlockStoreState { Idle = 0, Pending = 1, Found = 2, Empty = 3, Failed = 4 };

// The copy of the sticky id that the phone's services keep even if the game's data are cleared. Main thread only.
class IStickyIdBlockStore {
 public:
  virtual ~IStickyIdBlockStore() = default;
  virtual bool IsAvailable() = 0;
  virtual void BeginRetrieve() = 0;
  virtual StickyIdBlockStoreState RetrieveState() = 0;  // throws what the phone throws
  virtual std::string RetrievedId() = 0;                // call once the state is Found; throws what the phone throws
  virtual void EnsureStored(const std::string& id) = 0;
  virtual void Delete() = 0;
  virtual void RecordRestored() = 0;  // call when this installation has taken its id from the Block Store
};

}  // namespace sdk
