/*
 * Puts an interceptor in front of an invoker and returns both as one new invoker, so chains grow
 * by repeated wrapping. A call with a single response goes to the interceptor, which gets `next_`
 * to pass it on.
 */
#include "server/core/calls/Calls.h"

namespace server {
namespace {
class Intercepted : public ICallInvoker {
 public:
  Intercepted(std::shared_ptr<ICallInvoker> next, std::shared_ptr<ICallInterceptor> by)
      : next_(std::move(next)), by_(std::move(by)) {}

  std::shared_ptr<ICall> Start(CallContext context, Message request) override {
    return by_->Intercept(std::move(context), std::move(request), next_);
  }
  std::shared_ptr<IDuplexCall> StartDuplex(CallContext context) override {
    // Streams go past the interceptor, since ICallInterceptor has no method for them.
    return next_->StartDuplex(std::move(context));
  }

 private:
  const std::shared_ptr<ICallInvoker> next_;
  const std::shared_ptr<ICallInterceptor> by_;
};
}  // namespace

std::shared_ptr<ICallInvoker> Intercept(std::shared_ptr<ICallInvoker> next, std::shared_ptr<ICallInterceptor> by) {
  return std::make_shared<Intercepted>(std::move(next), std::move(by));
}

}  // namespace server
