#pragma once
#include "sdk/identity/stickyid/IStickyIdProvider.h"

namespace sdk {

// Returns a random id, the same one until Reset. If `firstId` is not empty, it is the id until the first Reset.
class AndroidBackedUpGuidProvider : public IStickyIdProvider {
 public:
  explicit AndroidBackedUpGuidProvider(std::string firstId = "") : cachedId_(std::move(firstId)) {}
  std::string GetStickyId() override;
  void Reset() override { cachedId_.clear(); }

 private:
  std::string cachedId_;
};

}  // namespace sdk
