#pragma once

namespace server {

// A storage that tells the game before it is written by itself, so that the game can add what it has not marked yet.
class IAutomaticFlushNotifier {
 public:
  virtual ~IAutomaticFlushNotifier() = default;
  virtual void RaiseBeforeAutomaticFlush() = 0;
};

}  // namespace server
