/*
 * Signs in through the shared device login, and logs the device id only in the form that
 * SecretLogFormat gives it.
 */
#include "server/auth/NakamaAuthenticatorBase.h"

#include "server/core/tracking/NakamaLogger.h"
#include "server/core/tracking/SecretLogFormat.h"

namespace server {

void NakamaAuthenticatorBase::TellDeviceId() {
  const std::string id = SecretLogFormat::Describe(deviceLogin_.DeviceId());
  // The exchange stores the new text and hands back the old one, so an unchanged id is not
  // announced again.
  if (std::exchange(deviceId_, id) != id) NakamaLogger::Auth().InfoTag(LogTag(), "Initialized with deviceId: {}", id);
}

base::SharedTask<SessionRef> NakamaAuthenticatorBase::AuthenticateAsyncWithDeviceId(ApiClient client, Token token) {
  TellDeviceId();
  NakamaLogger::Auth().InfoTag(LogTag(), "Authenticating with device ID: {}", deviceId_);
  co_return co_await deviceLogin_.AuthenticateAsync(client, token);
}

}  // namespace server
