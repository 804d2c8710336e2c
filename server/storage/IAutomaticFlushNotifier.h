#pragma once

namespace server {

// A storage that raises an event before it writes automatically, so that the game can mark further objects as dirty.
class IAutomaticFlushNotifier {
 public:
  virtual ~IAutomaticFlushNotifier() = default;
  virtual void RaiseBeforeAutomaticFlush() = 0;
};

}  // namespace server
