#pragma once
#include "server/core/calls/Calls.h"
#include "server/core/tracking/NakamaProfiler.h"

namespace server {

// Watches each call that is sent. It writes two lines into the log category "Tracking", what was sent and how it ended
// after what time, and tells the profiler. Only in the road when the settings ask for one of them.
class GrpcRequestTracker : public ICallInterceptor {
 public:
  GrpcRequestTracker(std::shared_ptr<INakamaProfiler> profiler /* may be none */, bool writesTraces);
  void Start() override;
  void Stop() override;
  std::shared_ptr<ICall> Intercept(CallContext context, Message request,
                                   const std::shared_ptr<ICallInvoker>& next) override;

 private:
  struct Tracked;
  const std::shared_ptr<INakamaProfiler> profiler_;
  const bool writesTraces_;
};

}  // namespace server
