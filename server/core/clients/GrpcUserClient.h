#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"

namespace server {

// Tells the feature modules who is signed in.
class IUserClient : public virtual INakamaClient {
 public:
  virtual std::string UserId() const = 0;  // empty if nobody is signed in
};

class GrpcUserClient : public IUserClient, public GrpcNakamaClientBase {
 public:
  std::string UserId() const override {
    const auto server = TryServer();
    return server ? server->UserId() : "";
  }
};

}  // namespace server
