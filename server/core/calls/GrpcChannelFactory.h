#pragma once
#include "server/core/calls/INakamaChannelFactory.h"

namespace server {

// Channels over the network. "http" is for a test server on this device and refused for any other. The only code that
// knows the gRPC library. Made on the main thread; the end of the program ends its calls.
class GrpcChannelFactory : public INakamaChannelFactory {
 public:
  GrpcChannelFactory();
  std::shared_ptr<IChannel> CreateChannel(const std::string& url) override;
};

}  // namespace server
