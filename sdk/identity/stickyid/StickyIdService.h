#pragma once
#include <memory>

#include "sdk/identity/stickyid/IStickyIdProvider.h"
#include "sdk/identity/stickyid/IStickyIdStorage.h"

namespace game {

struct StickyId {
  std::string id;
  bool isPersisted = false;  // else the next start may have another one
};

// An id that is kept, or made and kept at the first use. Main thread.
class StickyIdService {
 public:
  StickyIdService(std::shared_ptr<IStickyIdProvider> provider, std::shared_ptr<IStickyIdStorage> storage);
  bool IsReady() { return storage_->IsReady(); }
  StickyId GetOrCreate();  // empty while not ready
  bool Reset();            // false when the old one could not be deleted

 private:
  const std::shared_ptr<IStickyIdProvider> provider_;
  const std::shared_ptr<IStickyIdStorage> storage_;
};

}  // namespace game
