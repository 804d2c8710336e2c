/*
 * Fetches the pending gifts over gRPC and copies each protobuf gift into the game's Gift type, in
 * the order of the answer. Errors of the call pass through to the caller.
 */
#include "server/liveops/gifts/GrpcGiftsClient.h"

#include "server/wire/gifts.pb.h"

namespace server {
namespace api = nakama::api;

static constexpr Method<api::GetPendingGiftsReq, api::GetPendingGiftsResp> getPendingGifts{"nakama.api.Gifts",
                                                                                           "GetPendingGifts"};

static Gift Map(const api::Gift& gift) {
  // BundleSku is set only if the gift has purchase data, so an empty optional marks a gift without
  // a purchase.
  return {.Id = gift.id(),
          .Items = {gift.items().begin(), gift.items().end()},
          .Message = gift.message(),
          .SentAtUnixSecs = gift.sent_at_unix_secs(),
          .ClaimedAtUnixSecs = gift.claimed_at_unix_secs(),
          .Type = static_cast<GiftType>(gift.type()),
          .BundleSku = gift.has_purchase_data() ? std::optional(gift.purchase_data().bundle_sku()) : std::nullopt};
}

base::FreeTask<std::vector<Gift>> GrpcGiftsClient::GetPendingGiftsAsync(base::CancellationToken token) {
  const auto answer = co_await CallAsync(getPendingGifts, api::GetPendingGiftsReq(), GetUserMetadata(), token);
  std::vector<Gift> gifts;
  // If the answer has no data, protobuf returns a default message here, and the result is an empty
  // list.
  for (const api::Gift& gift : answer.data().gifts()) gifts.push_back(Map(gift));
  co_return gifts;
}

}  // namespace server
