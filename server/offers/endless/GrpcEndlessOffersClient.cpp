/*
 * Turns the two calls for endless offers into gRPC requests and maps the answers to the types of
 * the offers code. Reading configs passes the undecoded answer to the mapper, while a sync gets a
 * decoded answer and checks it for a reported failure before using its position. Both are
 * coroutines that take their arguments by value, so the arguments outlive each suspension.
 */
#include "server/offers/endless/GrpcEndlessOffersClient.h"

#include "server/offers/endless/EndlessOffersLogger.h"
#include "server/wire/endless_offer.pb.h"

namespace server {
namespace api = nakama::api;

static constexpr Method<api::EndlessOfferGetConfigsReq, api::EndlessOfferGetConfigsResp> getConfigs{
    "nakama.api.EndlessOffer", "EndlessOfferGetConfigs"};
static constexpr Method<api::EndlessOfferSyncReq, api::EndlessOfferSyncResp> sync{"nakama.api.EndlessOffer",
                                                                                  "EndlessOfferSync"};

static constexpr double patience = 30;  // seconds; a sync waits for the answer

base::FreeTask<OfferBatch<EndlessOfferServerConfig>> GrpcEndlessOffersClient::GetConfigsAsync(
    std::vector<std::string> instanceIds, base::CancellationToken token) {
  api::EndlessOfferGetConfigsReq request;
  request.mutable_instance_ids()->Assign(instanceIds.begin(), instanceIds.end());
  const auto call = StartCall(getConfigs, request, GetUserMetadata(), token);
  const Message answer = co_await call->ResponseAsync();
  // Reads a member after the suspension, so the client must stay alive until the task has ended.
  co_return mapper_.MapConfigs(*answer);
}

base::FreeTask<EndlessOfferCursor> GrpcEndlessOffersClient::SyncAsync(std::string instanceId,
                                                                      EndlessOfferCursor position,
                                                                      base::CancellationToken token) {
  if (instanceId.empty()) throw base::ArgumentError("An instance id is required.", "instanceId");
  // Refers to the coroutine's own copy of the position, so it stays valid across the wait below.
  const std::string& slot = position.CurrentSlotId;
  EndlessOffersLog().Info("Sync -> instance '{}' reporting slot '{}' cycle {}", instanceId,
                          slot.empty() ? "<empty: read only>" : slot, position.Cycle);
  api::EndlessOfferSyncReq request;
  request.set_instance_id(instanceId);
  request.set_current_slot_id(slot);
  request.set_cycle(position.Cycle);
  const auto answer = co_await CallAsync(sync, request, GetUserMetadata(), token, patience);
  // Without data, protobuf returns its default instance, with an empty slot id and cycle 0.
  // Reading it is allowed, but only has_data() tells it from a stored position.
  const api::EndlessOfferData& stored = answer.data();
  EndlessOffersLog().Info("Sync <- instance '{}' stored slot '{}' cycle {} (epicFailure: {})", instanceId,
                          answer.has_data() ? stored.current_slot_id() : "<none>", stored.cycle(),
                          answer.epic_failure() ? "True" : "False");
  // Must come before the mapping, or a failed answer would be returned as the player's position.
  // The log line above comes first, so that failed answers are logged too.
  EndlessOfferProtoMapper::ThrowIfEpicFailure(answer.epic_failure());
  co_return EndlessOfferProtoMapper::MapCursor(stored);
}

}  // namespace server
