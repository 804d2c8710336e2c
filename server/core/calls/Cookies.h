#pragma once
#include <memory>

#include "server/core/calls/Calls.h"

namespace server {

// Returns an invoker that passes its calls to `next`. It remembers the cookies that the server sets, and sends them
// with later calls.
std::shared_ptr<ICallInvoker> WithCookies(std::shared_ptr<ICallInvoker> next);

}  // namespace server
