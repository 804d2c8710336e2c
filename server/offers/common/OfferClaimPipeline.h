#pragma once
#include <atomic>

namespace server {

// One claim of an offer at a time. From any thread.
class OfferClaimPipeline {
 public:
  bool IsClaimInFlight() const { return inFlight_; }
  bool TryBegin() { return !inFlight_.exchange(true); }  // false: there is one already
  void End() { inFlight_ = false; }

 private:
  std::atomic<bool> inFlight_ = false;
};

}  // namespace server
