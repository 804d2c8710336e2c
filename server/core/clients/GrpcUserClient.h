#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"

namespace server {

// Who is signed in, for the feature modules. Also the way to the service "UserService".
class IUserClient : public virtual INakamaClient {
 public:
  virtual std::string UserId() const = 0;  // empty when nobody is
};

class GrpcUserClient : public IUserClient, public GrpcNakamaClientBase {
 public:
  std::string UserId() const override {
    const auto server = TryServer();
    return server ? server->UserId() : "";
  }
};

}  // namespace server
