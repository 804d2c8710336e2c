#pragma once
#include "sdk/identity/stickyid/IStickyIdProvider.h"

namespace game {

// Creates a random id, and keeps it until Reset.
class AndroidBackedUpGuidProvider : public IStickyIdProvider {
 public:
  explicit AndroidBackedUpGuidProvider(std::string firstId = "") : cachedId_(std::move(firstId)) {}
  std::string GetStickyId() override;
  void Reset() override { cachedId_.clear(); }

 private:
  std::string cachedId_;
};

}  // namespace game
