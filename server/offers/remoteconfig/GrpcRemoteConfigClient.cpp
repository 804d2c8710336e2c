/*
 * Fetches the player's settings, sending the versions already known so that the server can leave
 * out unchanged documents. The result joins two parts of one call: the entries from the answer and
 * the refresh token from the response headers.
 */
#include "server/offers/remoteconfig/GrpcRemoteConfigClient.h"

#include "server/core/calls/RefreshSignals.h"
#include "server/wire/remote_configs.pb.h"

namespace server {
namespace api = nakama::api;

static constexpr Method<api::RemoteConfigsGetReq, api::RemoteConfigsGetResp> getConfigs{"nakama.api.RemoteConfigs",
                                                                                        "RemoteConfigsGet"};

base::FreeTask<RemoteConfigFetchResult> GrpcRemoteConfigClient::GetAsync(
    std::map<std::string, std::string> knownVersions, base::CancellationToken token) {
  api::RemoteConfigsGetReq request;
  for (const auto& [key, version] : knownVersions) {
    if (!key.empty()) (*request.mutable_known_versions())[key] = version;
  }
  const auto call = StartCall(getConfigs, request, GetUserMetadata(), token);
  const auto answer = Decode<api::RemoteConfigsGetResp>(co_await call->ResponseAsync());
  RemoteConfigFetchResult result;
  for (const auto& [key, entry] : answer.configs()) {
    // A missing value becomes nullopt, which differs from a value that is present but an empty
    // string.
    result.Entries[key] = {entry.version(), entry.has_value() ? std::optional(entry.value()) : std::nullopt};
  }
  // Settled keeps a failure to get the headers from failing the whole fetch; the token then just
  // stays empty.
  const auto headers = co_await base::Settled(call->ResponseHeadersAsync());
  if (headers.HasSucceeded()) RefreshHeader::TryGet(headers.Result(), RefreshScope, result.RefreshToken);
  co_return result;
}

}  // namespace server
