#pragma once
#include <memory>

#include "server/core/calls/Calls.h"

namespace server {

// Adds the cookies that the server has set to all later calls. They are kept as long as the connection.
std::shared_ptr<ICallInvoker> WithCookies(std::shared_ptr<ICallInvoker> next);

}  // namespace server
