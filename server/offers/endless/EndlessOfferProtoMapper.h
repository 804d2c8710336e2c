#pragma once
#include "server/offers/common/OfferBatch.h"
#include "server/offers/endless/EndlessOfferServerConfig.h"

namespace nakama::api {
class EndlessOfferData;
}

namespace server {

// Converts the server's raw answers into checked values. Thread-safe.
class EndlessOfferProtoMapper {
 public:
  OfferBatch<EndlessOfferServerConfig> MapConfigs(const std::string& answer);  // `answer`: the unparsed message
  static EndlessOfferCursor MapCursor(const nakama::api::EndlessOfferData& stored);
  static void ThrowIfEpicFailure(bool hasFailed);  // `hasFailed` is the answer's field epic_failure

 private:
  OfferBatchReader configs_{"Failed to map the endless offer config for instance"};
};

}  // namespace server
