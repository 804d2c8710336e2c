#pragma once
#include "server/offers/common/OfferBatch.h"
#include "server/offers/endless/EndlessOfferServerConfig.h"

namespace server {

// Turns the server's answers, as they came, into what the game can rely on. From any thread.
class EndlessOfferProtoMapper {
 public:
  OfferBatch<EndlessOfferServerConfig> MapConfigs(const std::string& answer);

 private:
  OfferBatchReader configs_{"endless offer config"};
};

}  // namespace server
