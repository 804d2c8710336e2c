#pragma once
#include <memory>

#include "sdk/identity/stickyid/IStickyIdProvider.h"
#include "sdk/identity/stickyid/IStickyIdStorage.h"

namespace sdk {

struct StickyId {
  std::string id;
  bool isPersisted = false;  // if false, the next start may have another id
};

// An id that is stored, or created and stored at the first use. Main thread only.
class StickyIdService {
 public:
  StickyIdService(std::shared_ptr<IStickyIdProvider> provider, std::shared_ptr<IStickyIdStorage> storage);
  bool IsReady() { return storage_->IsReady(); }
  StickyId GetOrCreate();  // empty while not ready
  // Deletes the stored id; the next GetOrCreate asks the provider again. Returns false if the id could not be deleted.
  bool Reset();

 private:
  const std::shared_ptr<IStickyIdProvider> provider_;
  const std::shared_ptr<IStickyIdStorage> storage_;
};

}  // namespace sdk
