#pragma once
#include "sdk/identity/stickyid/IdentityPlugin.h"
#include "sdk/identity/stickyid/StickyIdService.h"

namespace sdk {

class StickyIdServiceFactory {
 public:
  struct Services {
    std::shared_ptr<StickyIdService> current;
    std::shared_ptr<StickyIdService> legacy;  // for the id of earlier releases
  };
  // If no id is stored, `current` uses `firstId` instead of creating one. Empty: creates one.
  static Services Create(std::shared_ptr<IdentityPlugin> plugin, std::string firstId = "");
};

}  // namespace sdk
