#pragma once
#include <memory>
#include <string>

#include "server/core/calls/Calls.h"

namespace server {

// One connection to a server. Sends the calls of its invokers.
class IChannel {
 public:
  virtual ~IChannel() = default;
  virtual std::shared_ptr<ICallInvoker> CreateCallInvoker() = 0;
  virtual base::SharedTask<> ShutdownAsync() = 0;  // cancels its calls and ends when they have ended
};

// NakamaServer creates a channel with it for each connection. Tests use a factory without a network.
class INakamaChannelFactory {
 public:
  virtual ~INakamaChannelFactory() = default;
  virtual std::shared_ptr<IChannel> CreateChannel(const std::string& url) = 0;  // "https://grpc.example.com:443"
};

}  // namespace server
