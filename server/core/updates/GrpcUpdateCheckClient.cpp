/*
 * Sends the platform and the game's version to the server in one call and converts the answer into
 * an UpdateCheckResponse, checking the enum values on both sides of the call.
 */
#include "server/core/updates/GrpcUpdateCheckClient.h"

#include "base/Errors.h"
#include "server/wire/updatecheck.pb.h"

namespace server {
namespace api = nakama::api;

static constexpr Method<api::UpdateCheckRequest, api::UpdateCheckResponse> updateCheck{"nakama.api.UpdateCheck",
                                                                                       "UpdateCheck"};
static constexpr double patience = 10;

base::FreeTask<UpdateCheckResponse> GrpcUpdateCheckClient::UpdateCheck(MobilePlatform platform,
                                                                       std::string currentVersion,
                                                                       base::CancellationToken token) {
  // Checked before the request is built, so no call is made for another platform.
  if (platform != MobilePlatform::Android && platform != MobilePlatform::Ios) {
    throw base::ArgumentRangeError("The update check supports only Android and iOS.", "platform",
                                   std::to_string(static_cast<int>(platform)));
  }
  api::UpdateCheckRequest request;
  // The cast keeps the number, so both enums must number Android and iOS alike.
  request.set_platform(static_cast<api::MobilePlatform>(platform));
  request.set_current_version(currentVersion);
  const auto answer = co_await CallAsync(updateCheck, request, GetServerMetadata(), std::move(token), patience);
  const int action = answer.action();
  // 0, 1 and 2 pass on to the cast below; an answer of 3 fails the task instead.
  if (action < 0 || action > 2) {
    throw base::ArgumentRangeError("The server's answer has an unknown action.", "action", std::to_string(action));
  }
  co_return UpdateCheckResponse{answer.update_url(), static_cast<UpdateCheckAction>(action)};
}

}  // namespace server
