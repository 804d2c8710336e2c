#pragma once
#include <memory>

#include "server/core/calls/Calls.h"

namespace server {

// Returns the server's cookies to it with each call. They are kept as long as the connection.
std::shared_ptr<ICallInvoker> WithCookies(std::shared_ptr<ICallInvoker> next);

}  // namespace server
