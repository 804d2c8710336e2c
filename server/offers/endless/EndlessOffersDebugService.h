#pragma once
#include "server/core/GrpcNakamaClientBase.h"

// For tools of testers, which change endless offers on the server. Found in the service registry while the module runs.
namespace server {

class IEndlessOffersDebugClient : public virtual INakamaClient {};
class GrpcEndlessOffersDebugClient : public GrpcNakamaClientBase, public IEndlessOffersDebugClient {};

class IEndlessOffersDebugService {
 public:
  virtual ~IEndlessOffersDebugService() = default;
};
class EndlessOffersDebugService : public IEndlessOffersDebugService {
 public:
  explicit EndlessOffersDebugService(std::shared_ptr<IEndlessOffersDebugClient> debugClient)
      : debugClient(base::Given(std::move(debugClient), "debugClient")) {}

  const std::shared_ptr<IEndlessOffersDebugClient> debugClient;
};

}  // namespace server
