#pragma once
#include "server/offers/common/OfferBatch.h"
#include "server/offers/single/SingleOfferServerConfig.h"

namespace server {

// Thrown if the server has no SingleOfferRunState of this player for the offer. The server will not create one later.
struct SingleOfferUnknownRunException : base::Error {
  explicit SingleOfferUnknownRunException(const std::string& instanceId)
      : Error("No single offer run for instance '" + instanceId + "'."), InstanceId(instanceId) {}
  std::string InstanceId;
};

using SingleOffersConfigsResult = OfferBatch<SingleOfferServerConfig>;
using SingleOffersStatesResult = OfferBatch<SingleOfferRunState>;

// Converts the server's answers into checked values. Thread-safe.
class SingleOfferProtoMapper {
 public:
  SingleOffersConfigsResult MapConfigs(const OfferBatchReader::Entries& answer);
  SingleOffersStatesResult MapStates(const OfferBatchReader::Entries& answer);

  // These throw a base::Error if the value is invalid.
  static SingleOfferRunState MapRunState(const OfferBatchReader::Entry& entry);
  // Converts the answer to a call that has changed the state. `endpoint` is the name of the call.
  template <class Response>
  static SingleOfferRunState MapWrittenState(const std::string& instanceId, const char* endpoint,
                                             const Response& answer) {
    ThrowIfEpicFailure(instanceId, answer.epic_failure());
    if (!answer.has_state()) ThrowNoState(instanceId, endpoint);
    return MapRunState({instanceId, answer.state().SerializeAsString()});
  }
  static void ThrowIfEpicFailure(const std::string& instanceId, bool hasFailed);
  static void RequireInstanceId(const std::string& instanceId);

 private:
  [[noreturn]] static void ThrowNoState(const std::string& instanceId, const char* endpoint);

  OfferBatchReader configs_{"Failed to map the single offer config for instance"};
  OfferBatchReader states_{"Failed to map the single offer run state for instance"};
};

}  // namespace server
