/*
 * Carries testers' changes of a single offer run to the server: one call resets the run, the other
 * writes the given progress and returns the state with which the server answers. Both require an
 * instance id before they build a request, and turn the answer's failure flag into an exception.
 * The offers held by the running game are not touched here.
 */
#include "server/offers/single/SingleOffersDebugService.h"

#include "server/offers/single/SingleOfferProtoMapper.h"
#include "server/wire/single_offer.pb.h"

namespace server {
namespace api = nakama::api;

static constexpr auto service = "nakama.api.SingleOffer";
static constexpr Method<api::SingleOfferResetDebugReq, api::SingleOfferResetDebugResp> reset{service,
                                                                                             "SingleOfferResetDebug"};
static constexpr Method<api::SingleOfferSetStateDebugReq, api::SingleOfferSetStateDebugResp> setState{
    service, "SingleOfferSetStateDebug"};

// The id is taken by value, because it is needed again after the wait, when the caller's string
// may be gone.
base::FreeTask<> GrpcSingleOffersDebugClient::ResetAsync(std::string instanceId, base::CancellationToken token) {
  SingleOfferProtoMapper::RequireInstanceId(instanceId);
  api::SingleOfferResetDebugReq request;
  request.set_instance_id(instanceId);
  const auto answer = co_await CallAsync(reset, request, GetUserMetadata(), token);
  SingleOfferProtoMapper::ThrowIfEpicFailure(instanceId, answer.epic_failure());
}

base::FreeTask<SingleOfferRunState> GrpcSingleOffersDebugClient::SetStateAsync(std::string instanceId,
                                                                               SingleOfferDebugState state,
                                                                               base::CancellationToken token) {
  SingleOfferProtoMapper::RequireInstanceId(instanceId);
  api::SingleOfferSetStateDebugReq request;
  request.set_instance_id(instanceId);
  // A missing time is left out of the request, while the count and the end flag are set in every
  // request. A default state thus asks for no display, no claim, a count of 0 and no forced end.
  if (state.FirstShownAt) request.set_first_shown_unix(state.FirstShownAt->UnixSeconds());
  if (state.LastClaimedAt) request.set_last_claim_unix(state.LastClaimedAt->UnixSeconds());
  request.set_claim_count(state.ClaimCount);
  request.set_end_now(state.EndNow);
  const auto answer = co_await CallAsync(setState, request, GetUserMetadata(), token);
  co_return SingleOfferProtoMapper::MapWrittenState(instanceId, setState.name, answer);
}

}  // namespace server
