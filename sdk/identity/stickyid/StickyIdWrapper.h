#pragma once
#include "sdk/identity/stickyid/StickyIdServiceFactory.h"

namespace game {

// The ids that outlive an installation: the one of today, and the one by which earlier releases knew this device. Main
// thread; on any other it is not ready.
class StickyIdWrapper {
 public:
  StickyIdWrapper();  // of the phone that the game runs on
  explicit StickyIdWrapper(StickyIdServiceFactory::Services services) : services_(std::move(services)) {}

  StickyId Get();
  StickyId GetLegacy();  // today's when there is no other
  bool IsReady();
  bool Reset();  // both; false when one could not be deleted

 private:
  const StickyIdServiceFactory::Services services_;
};

}  // namespace game
