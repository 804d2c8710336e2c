#pragma once
#include "sdk/identity/stickyid/IdentityPlugin.h"
#include "sdk/identity/stickyid/StickyIdService.h"

namespace game {

// Puts together what a phone knows this device by.
class StickyIdServiceFactory {
 public:
  struct Services {
    std::shared_ptr<StickyIdService> current;
    std::shared_ptr<StickyIdService> legacy;  // the id of earlier releases
  };
  // The first id takes the place of a new one while none is kept.
  static Services Create(std::shared_ptr<IdentityPlugin> plugin, std::string firstId = "");
};

}  // namespace game
