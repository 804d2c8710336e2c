#pragma once
#include "sdk/identity/stickyid/StickyIdServiceFactory.h"

namespace sdk {

// The ids that survive a reinstallation: the current id, and the id that earlier releases used for this device. Main
// thread only; on other threads it is not ready.
class StickyIdWrapper {
 public:
  StickyIdWrapper();  // for devices without a phone's services; see LocalIdentityPlugin
  explicit StickyIdWrapper(StickyIdServiceFactory::Services services) : services_(std::move(services)) {}

  StickyId Get();
  StickyId GetLegacy();  // the current id if `services` has no `legacy`
  bool IsReady();
  bool Reset();  // Get then makes a new id, GetLegacy asks the phone again; false if the id could not be deleted

 private:
  const StickyIdServiceFactory::Services services_;
};

}  // namespace sdk
