#pragma once
#include "server/core/calls/Calls.h"
#include "server/core/tracking/NakamaProfiler.h"

namespace server {

// Watches each call. Logs the name and size of its request, and later the result and the duration, in the category
// "Tracking". Also informs the profiler. Added only if the settings enable the log lines or the profiler.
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
