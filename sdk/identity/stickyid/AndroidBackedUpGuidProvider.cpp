#include "sdk/identity/stickyid/AndroidBackedUpGuidProvider.h"

#include "sdk/core/Uuid.h"

namespace sdk {

std::string AndroidBackedUpGuidProvider::GetStickyId() {
  if (cachedId_.empty()) cachedId_ = NewUuid();
  return cachedId_;
}

}  // namespace sdk
