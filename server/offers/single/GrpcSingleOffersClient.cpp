/*
 * Sends the single offer requests over gRPC with the user's metadata and turns the answers into
 * the types of the offers code. The two reads take a batch of instance ids, receive the answer as
 * raw bytes, split it into entries and map those. The two writes concern one instance: they check
 * its id, receive a parsed answer and map it to the run state after the write.
 */
#include "server/offers/single/GrpcSingleOffersClient.h"

#include "server/offers/common/OffersLogger.h"
#include "server/wire/single_offer.pb.h"

namespace server {
namespace api = nakama::api;

// gRPC finds a method by its service and method names, so these strings must match the server's.
// The types beside them are the request and the response.
static constexpr auto service = "nakama.api.SingleOffer";
static constexpr Method<api::SingleOfferGetConfigsReq, api::SingleOfferGetConfigsResp> getConfigs{
    service, "SingleOfferGetConfigs"};
static constexpr Method<api::SingleOfferGetStatesReq, api::SingleOfferGetStatesResp> getStates{service,
                                                                                               "SingleOfferGetStates"};
static constexpr Method<api::SingleOfferMarkShownReq, api::SingleOfferMarkShownResp> markShown{service,
                                                                                               "SingleOfferMarkShown"};
static constexpr Method<api::SingleOfferRecordClaimReq, api::SingleOfferRecordClaimResp> recordClaim{
    service, "SingleOfferRecordClaim"};

// A shortfall is logged, not treated as an error: if three ids were requested and two entries came
// back, the log says 2 of 3 and the two are returned.
static OfferBatchReader::Entries ReadEntries(const std::string& answer, const char* what, std::size_t requested) {
  OfferBatchReader::Entries entries = OfferBatchReader::EntriesOf(answer);
  OffersLog().Info("Single Offers {}: {} of {} instance(s) returned", what, entries.size(), requested);
  return entries;
}

// The ids are taken by value because a coroutine outlives the caller's expression: a reference
// could dangle by the time their number is read after the wait.
base::FreeTask<SingleOffersConfigsResult> GrpcSingleOffersClient::GetConfigsAsync(std::vector<std::string> instanceIds,
                                                                                  base::CancellationToken token) {
  api::SingleOfferGetConfigsReq request;
  request.mutable_instance_ids()->Assign(instanceIds.begin(), instanceIds.end());
  // `call` is a local variable, so the coroutine keeps it until the answer has arrived.
  const auto call = StartCall(getConfigs, request, GetUserMetadata(), token);
  const Message answer = co_await call->ResponseAsync();
  co_return mapper_.MapConfigs(ReadEntries(*answer, "GetConfigs", instanceIds.size()));
}

// Takes the same path as GetConfigsAsync; only the method and the mapping differ.
base::FreeTask<SingleOffersStatesResult> GrpcSingleOffersClient::GetStatesAsync(std::vector<std::string> instanceIds,
                                                                                base::CancellationToken token) {
  api::SingleOfferGetStatesReq request;
  request.mutable_instance_ids()->Assign(instanceIds.begin(), instanceIds.end());
  const auto call = StartCall(getStates, request, GetUserMetadata(), token);
  const Message answer = co_await call->ResponseAsync();
  co_return mapper_.MapStates(ReadEntries(*answer, "GetStates", instanceIds.size()));
}

base::FreeTask<SingleOfferRunState> GrpcSingleOffersClient::MarkShownAsync(std::string instanceId,
                                                                           base::CancellationToken token) {
  // Checked before the request is built, so that nothing is sent if the check throws.
  SingleOfferProtoMapper::RequireInstanceId(instanceId);
  api::SingleOfferMarkShownReq request;
  request.set_instance_id(instanceId);
  const auto answer = co_await CallAsync(markShown, request, GetUserMetadata(), token);
  // The answer is mapped together with the id that was asked for and the method's name, so the
  // mapper need not take either from the answer.
  co_return SingleOfferProtoMapper::MapWrittenState(instanceId, markShown.name, answer);
}

// The caller supplies the claim id. To repeat a report whose answer was lost, use the same id: the
// server counts it once, whereas a new id would be another claim.
base::FreeTask<SingleOfferRunState> GrpcSingleOffersClient::RecordClaimAsync(std::string instanceId,
                                                                             std::string claimId, std::string productId,
                                                                             base::CancellationToken token) {
  SingleOfferProtoMapper::RequireInstanceId(instanceId);
  api::SingleOfferRecordClaimReq request;
  request.set_instance_id(instanceId);
  request.set_claim_id(claimId);
  request.set_product_id(productId);
  const auto answer = co_await CallAsync(recordClaim, request, GetUserMetadata(), token);
  co_return SingleOfferProtoMapper::MapWrittenState(instanceId, recordClaim.name, answer);
}

}  // namespace server
