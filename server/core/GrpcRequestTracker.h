#pragma once
#include "server/core/Calls.h"

namespace server {

// Writes two lines for each call into the log category "Tracking": what was sent, and how it ended after what time.
// Only in the road when the settings ask for it.
class GrpcRequestTracker : public ICallInterceptor {
 public:
  std::shared_ptr<ICall> Intercept(CallContext context, Message request,
                                   const std::shared_ptr<ICallInvoker>& next) override;
};

}  // namespace server
