/*
 * Sends two debug requests over gRPC, one to reset an endless offer and one to put it at a given
 * position. Both methods check the instance id, fill the request, wait for the answer and turn its
 * failure flag into an exception. Nothing on the device changes here.
 */
#include "server/offers/endless/EndlessOffersDebugService.h"

#include "server/offers/endless/EndlessOfferProtoMapper.h"
#include "server/wire/endless_offer.pb.h"

namespace server {
namespace api = nakama::api;

static constexpr auto service = "nakama.api.EndlessOffer";
static constexpr Method<api::EndlessOfferResetDebugReq, api::EndlessOfferResetDebugResp> reset{
    service, "EndlessOfferResetDebug"};
static constexpr Method<api::EndlessOfferSetCurrentSlotDebugReq, api::EndlessOfferSetCurrentSlotDebugResp>
    setCurrentSlot{service, "EndlessOfferSetCurrentSlotDebug"};

// The id and the token are taken by value, since the coroutine goes on after the caller's
// arguments may be gone.
base::FreeTask<> GrpcEndlessOffersDebugClient::ResetAsync(std::string instanceId, base::CancellationToken token) {
  Require(instanceId, "An instance id is required.", "instanceId");
  api::EndlessOfferResetDebugReq request;
  request.set_instance_id(instanceId);
  const auto answer = co_await CallAsync(reset, request, GetUserMetadata(), token);
  EndlessOfferProtoMapper::ThrowIfEpicFailure(answer.epic_failure());
}

base::FreeTask<EndlessOfferCursor> GrpcEndlessOffersDebugClient::SetCurrentSlotAsync(std::string instanceId,
                                                                                     EndlessOfferCursor position,
                                                                                     base::CancellationToken token) {
  Require(instanceId, "An instance id is required.", "instanceId");
  api::EndlessOfferSetCurrentSlotDebugReq request;
  request.set_instance_id(instanceId);
  request.set_current_slot_id(position.CurrentSlotId);
  request.set_cycle(position.Cycle);
  const auto answer = co_await CallAsync(setCurrentSlot, request, GetUserMetadata(), token);
  // Checked before the data is read, so a failed answer does not come back as a position.
  EndlessOfferProtoMapper::ThrowIfEpicFailure(answer.epic_failure());
  co_return EndlessOfferProtoMapper::MapCursor(answer.data());
}

}  // namespace server
