#pragma once
#include "server/core/GrpcNakamaClientBase.h"

// For tools of testers, which change single offers on the server. Found in the service registry while the module runs,
// when it was started with it.
namespace server {

class ISingleOffersDebugClient : public virtual INakamaClient {};
class GrpcSingleOffersDebugClient : public GrpcNakamaClientBase, public ISingleOffersDebugClient {};

class ISingleOffersDebugService {
 public:
  virtual ~ISingleOffersDebugService() = default;
};
class SingleOffersDebugService : public ISingleOffersDebugService {
 public:
  explicit SingleOffersDebugService(std::shared_ptr<ISingleOffersDebugClient> debugClient)
      : debugClient(base::Given(std::move(debugClient), "debugClient")) {}

  const std::shared_ptr<ISingleOffersDebugClient> debugClient;
};

}  // namespace server
