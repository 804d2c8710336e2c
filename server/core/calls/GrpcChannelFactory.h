#pragma once
#include "server/core/calls/INakamaChannelFactory.h"

namespace server {

// Creates channels over the network. "http" is allowed only for a test server on this device. The only code that uses
// the gRPC library. Create it on the main thread; the end of the program ends its calls.
class GrpcChannelFactory : public INakamaChannelFactory {
 public:
  GrpcChannelFactory();
  std::shared_ptr<IChannel> CreateChannel(const std::string& url) override;
};

}  // namespace server
