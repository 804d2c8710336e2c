#pragma once
#include "sdk/identity/stickyid/IdentityPlugin.h"
#include "sdk/identity/stickyid/StickyIdService.h"

namespace game {

class StickyIdServiceFactory {
 public:
  struct Services {
    std::shared_ptr<StickyIdService> current;
    std::shared_ptr<StickyIdService> legacy;  // for the id of earlier releases
  };
  // If no id is stored, `firstId` is used instead of a new one.
  static Services Create(std::shared_ptr<IdentityPlugin> plugin, std::string firstId = "");
};

}  // namespace game
