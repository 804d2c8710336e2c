#pragma once
#include <string>

namespace game {

// What a read of the Block Store has come to. The last three are answers.
enum class StickyIdBlockStoreState { Idle = 0, Pending = 1, Found = 2, Empty = 3, Failed = 4 };

// The copy of the sticky id that the phone's services keep when the game's data are cleared. Main thread.
class IStickyIdBlockStore {
 public:
  virtual ~IStickyIdBlockStore() = default;
  virtual bool IsAvailable() = 0;
  virtual void BeginRetrieve() = 0;
  virtual StickyIdBlockStoreState RetrieveState() = 0;  // throws what the phone throws
  virtual std::string RetrievedId() = 0;                // once it is found; throws, too
  virtual void EnsureStored(const std::string& id) = 0;
  virtual void Delete() = 0;
  virtual void RecordRestored() = 0;  // the id of this installation came from here
};

}  // namespace game
