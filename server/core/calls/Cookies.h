#pragma once
#include <memory>

#include "server/core/calls/Calls.h"

namespace server {

// Remembers the cookies that the server sets, and sends them with all later calls of this connection.
std::shared_ptr<ICallInvoker> WithCookies(std::shared_ptr<ICallInvoker> next);

}  // namespace server
