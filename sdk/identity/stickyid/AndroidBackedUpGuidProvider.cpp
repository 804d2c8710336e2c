#include "sdk/identity/stickyid/AndroidBackedUpGuidProvider.h"

#include "sdk/core/Uuid.h"

namespace game {

std::string AndroidBackedUpGuidProvider::GetStickyId() {
  if (cachedId_.empty()) cachedId_ = sdk::NewUuid();
  return cachedId_;
}

}  // namespace game
