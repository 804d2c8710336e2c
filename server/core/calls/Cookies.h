#pragma once
#include <memory>

#include "server/core/calls/Calls.h"

namespace server {

// Gives the server back the cookies that it has set on this connection. They go with the connection.
std::shared_ptr<ICallInvoker> WithCookies(std::shared_ptr<ICallInvoker> next);

}  // namespace server
