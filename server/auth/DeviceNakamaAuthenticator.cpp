#include "server/auth/DeviceNakamaAuthenticator.h"

#include "base/Errors.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

base::SharedTask<SessionRef> DeviceNakamaAuthenticator::AuthenticateAsync(ApiClient client,
                                                                          NakamaAuthenticatorInfo info, Token token) {
  if (!info.Token.empty()) {
    NakamaLogger::Auth().WarnTag(LogTag(),
                                 "AuthenticateAsync received a platform token on a device-only build (no Google "
                                 "provider). Refusing silent guest downgrade.");
    throw base::InvalidOperation(
        "Device-only Android build has no Google provider, but a platform token was provided. Install exactly one of "
        "com.google.signin or io.morvik.play.games, or authenticate with device ID only "
        "(AuthenticateAsyncWithDeviceId / Auto Auth).");
  }
  NakamaLogger::Auth().InfoTag(LogTag(), "AuthenticateAsync has no platform token on device-only; using device ID.");
  co_return co_await AuthenticateAsyncWithDeviceId(client, token);
}

base::SharedTask<LinkResult> DeviceNakamaAuthenticator::LinkAsync(AccountClient, NakamaAuthenticatorInfo, Token) {
  NakamaLogger::Auth().WarnTag(LogTag(), "Link is not supported without a Google provider package.");
  co_return LinkResult::Fail;
}

base::SharedTask<bool> DeviceNakamaAuthenticator::UnlinkAsync(AccountClient, Info, Token) {
  NakamaLogger::Auth().WarnTag(LogTag(), "Unlink is not supported without a Google provider package.");
  co_return false;
}

}  // namespace server
