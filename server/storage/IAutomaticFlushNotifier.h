#pragma once

namespace server {

// A storage with an event in which the game can mark further objects as dirty before an automatic write.
// StorageAutomaticBackingCoordinator calls RaiseBeforeAutomaticFlush before each of these writes, except when it
// repeats a failed one.
class IAutomaticFlushNotifier {
 public:
  virtual ~IAutomaticFlushNotifier() = default;
  virtual void RaiseBeforeAutomaticFlush() = 0;
};

}  // namespace server
