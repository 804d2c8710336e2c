#pragma once
#include <string>

#include "sdk/analytics/Properties.h"

namespace server {

// An analytics event: the player has reached a further step of a live feature. Each feature with such an event derives
// an interface of its own for its trackers.
class ILiveOpsStepReachedEvent {
 public:
  virtual ~ILiveOpsStepReachedEvent() = default;
  virtual const std::string& EventName() const = 0;
  virtual const sdk::Properties& ToLiveOpsStepReachedParameters() const = 0;
};

class LiveOpsStepReachedEvent : public virtual ILiveOpsStepReachedEvent {
 public:
  LiveOpsStepReachedEvent(std::string eventName, sdk::Properties parameters)
      : eventName_(std::move(eventName)), parameters_(std::move(parameters)) {}
  const std::string& EventName() const override { return eventName_; }
  const sdk::Properties& ToLiveOpsStepReachedParameters() const override { return parameters_; }

 private:
  const std::string eventName_;
  const sdk::Properties parameters_;
};

}  // namespace server
