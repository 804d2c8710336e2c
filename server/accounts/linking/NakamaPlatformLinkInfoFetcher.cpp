#include "server/accounts/linking/NakamaPlatformLinkInfoFetcher.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/auth/NakamaAuthProviderManager.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

base::SharedTask<LinkInfoFetchResult> NakamaPlatformLinkInfoFetcher::FetchAsync(
    std::shared_ptr<sdk::IIdentityService> identityService, NakamaLoginType loginType, base::CancellationToken token) {
  constexpr auto tag = "NakamaPlatformLinkInfoFetcher";
  const std::string name = NakamaLoginTypeNames::ToName(loginType);
  const sdk::LogCategory& log = NakamaLogger::Linking();
  const auto asking = co_await base::Settled(sdk::InvokeAsync([identityService, loginType, token] {
    return identityService->GetUserAuthInfoAsync(NakamaAuthProviderMapping::ToAuthProviderType(loginType), token);
  }));
  if (asking.WasCancelled()) co_return {.EarlyResult = LinkResult::Cancel};
  if (asking.HasFailed()) {
    log.ErrorTag(tag, "Failed to get {} link info: {}", name, base::MessageOf(asking.Failure()));
    co_return {.EarlyResult = LinkResult::Fail, .Failure = AccountLinkFailure::FromException(asking.Failure())};
  }
  const sdk::UserAuthInfoResult result = asking.Result();
  if (result.Success) {
    co_return {.Info = NakamaAuthenticatorInfo::FromUserAuthInfo(result.UserAuthInfo, loginType)};
  }
  if (NakamaAuthProviderMapping::IsUserCancelled(result.Error)) {
    log.WarnTag(tag, "User cancelled {} link: {}", name, result.Error);
    co_return {.EarlyResult = LinkResult::Cancel};
  }
  log.ErrorTag(tag, "Failed to get {} token: {}", name, result.Error);
  co_return {.EarlyResult = LinkResult::Fail, .Failure = AccountLinkFailure::FromIdentityError(result.Error)};
}

}  // namespace server
