#pragma once
#include <atomic>

namespace server {

// Allows one claim of an offer at a time. Thread-safe.
class OfferClaimPipeline {
 public:
  bool IsClaimInFlight() const { return inFlight_; }
  bool TryBegin() { return !inFlight_.exchange(true); }  // false if a claim is under way
  void End() { inFlight_ = false; }

 private:
  std::atomic<bool> inFlight_ = false;
};

}  // namespace server
