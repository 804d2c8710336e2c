#pragma once
#include "sdk/identity/stickyid/StickyIdServiceFactory.h"

namespace game {

// The ids that survive a reinstallation: the current id, and the id that earlier releases used for this device. Main
// thread only; on other threads it is not ready.
class StickyIdWrapper {
 public:
  StickyIdWrapper();  // uses the phone on which the game runs
  explicit StickyIdWrapper(StickyIdServiceFactory::Services services) : services_(std::move(services)) {}

  StickyId Get();
  StickyId GetLegacy();  // the current id if there is no legacy id
  bool IsReady();
  bool Reset();  // resets both; false if one could not be deleted

 private:
  const StickyIdServiceFactory::Services services_;
};

}  // namespace game
