#pragma once
#include "server/core/calls/Calls.h"
#include "server/core/tracking/NakamaProfiler.h"

namespace server {

// Watches each call. Logs two lines in the category "Tracking", with what was sent and with result and duration, and
// informs the profiler. Added only if the settings enable one of them.
class GrpcRequestTracker : public ICallInterceptor {
 public:
  GrpcRequestTracker(std::shared_ptr<INakamaProfiler> profiler /* may be null */, bool writesTraces);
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
