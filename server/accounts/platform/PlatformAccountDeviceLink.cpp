#include "server/accounts/platform/PlatformAccountDeviceLink.h"

#include "server/accounts/NakamaLogout.h"
#include "server/core/calls/TimeLimit.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using Token = base::CancellationToken;

static constexpr auto tag = "PlatformAccountSwitch";

PlatformAccountDeviceLink::Client PlatformAccountDeviceLink::TryGetAccountClient(const INakamaServer& server) {
  try {
    const auto client = server.TryGetClient<IAccountClient>();
    return client && client->IsReady() ? client : nullptr;
  } catch (...) {
    NakamaLogger::Auth().WarnTag(tag, "IAccountClient is not available: {}", base::Describe(std::current_exception()));
    return nullptr;
  }
}

// Not forced: the server refuses if the device is the account's only login. Otherwise the account would be lost for
// good.
base::SharedTask<PlatformAccountDeviceLink::UnlinkOutcome> PlatformAccountDeviceLink::UnlinkAsync(
    Client client, std::string deviceId, std::string previousUserId) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  if (!client || deviceId.empty()) {
    log.WarnTag(tag, "The device was not unlinked from user {}: no account client or device id.", previousUserId);
    co_return UnlinkOutcome::StillLinked;
  }
  const auto unlink = [=](Token limit) { return client->UnlinkDeviceAsync(deviceId, false, std::move(limit)); };
  const auto unlinking =
      co_await base::Settled(WithinTimeAsync<UnlinkDeviceResult>(NakamaLogout::PreLogoutTimeout, unlink, {}));
  if (unlinking.Failure()) {
    log.WarnTag(tag, "Unlinking the device from user {} failed; the switch is aborted: {}", previousUserId,
                base::Describe(unlinking.Failure()));
    co_return UnlinkOutcome::Unknown;
  }
  const UnlinkDeviceStatus status = unlinking.Result().Status;
  if (status == UnlinkDeviceStatus::Success || status == UnlinkDeviceStatus::FailureIdNotFound) {
    co_return UnlinkOutcome::Unlinked;
  }
  log.WarnTag(tag, "Unlinking the device from user {} returned {}; the switch is aborted.", previousUserId,
              base::NameOf(status));
  co_return UnlinkOutcome::StillLinked;
}

base::SharedTask<bool> PlatformAccountDeviceLink::LinkAsync(Client client, std::string deviceId,
                                                            std::string newUserId) {
  if (!client || deviceId.empty()) co_return false;
  const auto link = [=](Token limit) { return client->LinkDeviceAsync(deviceId, std::move(limit)); };
  const auto linking = co_await base::Settled(WithinTimeAsync<void>(NakamaLogout::PreLogoutTimeout, link, {}));
  if (!linking.Failure()) co_return true;
  NakamaLogger::Auth().WarnTag(tag, "Linking the device to user {} failed; the stored session still boots it: {}",
                               newUserId, base::Describe(linking.Failure()));
  co_return false;
}

base::SharedTask<bool> PlatformAccountDeviceLink::RelinkAsync(Client client, std::string deviceId,
                                                              std::string previousUserId) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  if (co_await LinkAsync(client, deviceId, previousUserId)) {
    log.InfoTag(tag, "The device was linked back to user {} after the aborted switch.", previousUserId);
    co_return true;
  }
  log.WarnTag(
      tag, "The device could not be linked back to user {} after the aborted switch; its id may belong to no account.",
      previousUserId);
  co_return false;
}

}  // namespace server
