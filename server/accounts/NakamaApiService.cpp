#include "server/accounts/NakamaApiService.h"

#include "base/Errors.h"
#include "base/Log.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/core/IUnsyncedChangesSource.h"
#include "server/core/NakamaLogger.h"

namespace server {

std::optional<base::CancellationToken> NakamaApiService::TryGetAnnouncedScope(const std::string& userId) const {
  const auto account = handler_->TryGetAnnouncedAccount();
  return account && account->UserId == userId ? std::optional(account->Scope) : std::nullopt;
}

bool NakamaApiService::IsLoginTypeSupported(NakamaLoginType loginType) const {
  return handler_->Providers().IsSupported(loginType);
}

base::SharedTask<NakamaInitEventArgs> NakamaApiService::InitializeAsync(base::CancellationToken token) {
  return handler_->InitializeAsync(std::move(token));
}
base::SharedTask<> NakamaApiService::StartAuthentificationForDevice(base::CancellationToken token) {
  return handler_->StartAuthentificationForDevice(std::move(token));
}

base::SharedTask<LogoutResult> NakamaApiService::TryLogoutAsync(LogoutOptions options, base::CancellationToken token) {
  constexpr std::int64_t uploadMs = 5000;
  token.ThrowIfCancelled();
  if (!options.AllowOrphaningGuestAccount) {
    const std::optional<LogoutStatus> refusal = co_await lifecycle_->FindLogoutRefusalAsync(token);
    if (refusal) co_return {.Status = *refusal};
  }
  const auto block = handler_->BlockDeviceAuth();
  const base::CancellationSource patience;
  patience.CancelAfter(uploadMs);
  const base::SharedTask<> uploading = sdk::InvokeAllAsync(preLogout_, patience.Token());
  co_await base::FirstOf({uploading, base::Delay(-1, patience.Token())});
  const auto storage = sdk::MorvikTevlaServices::TryGet<IUnsyncedChangesSource>();
  const bool isUploaded = uploading.HasEnded() && !uploading.Failure() && !(storage && storage->HasUnsyncedChanges());
  handler_->Logout(options.ResetDeviceIdentity);
  const base::SharedTask<> forgetting = sdk::InvokeAllAsync(logout_);
  co_await base::Settled(forgetting);
  if (forgetting.Failure()) NakamaLogger::Auth().Exception(forgetting.Failure(), "An OnLogout subscriber failed");
  if (options.SuppressAutoAuthUntilExplicitLogin) NakamaAutoAuthSuppress::SetSuppressed(true);
  co_return {.Status = LogoutStatus::LoggedOut, .UnsyncedDataDiscarded = !isUploaded};
}

// ---- other logins ----

base::SharedTask<bool> NakamaApiService::IsLinkedAsync(NakamaLoginType loginType, base::CancellationToken token) {
  const auto authenticator = handler_->Providers().GetAuthenticator(loginType);
  if (!authenticator) {
    NakamaLogger::Linking().Error("Authenticator for {} not available.", NakamaLoginTypeNames::ToName(loginType));
    co_return false;
  }
  const base::SharedTask<bool> asking = authenticator->IsLinkedAsync(server_->GetClient<IAccountClient>(), token);
  co_await base::Settled(asking);
  if (!asking.Failure()) co_return asking.Result();
  NakamaLogger::Linking().Error("IsLinked check failed for {}: {}", NakamaLoginTypeNames::ToName(loginType),
                                base::MessageOf(asking.Failure()));
  co_return false;
}

base::SharedTask<LinkOrMergeResult> NakamaApiService::NoLinking() {
  base::NotBuilt("linking another login to the account");
  co_return LinkOrMergeResult::Failed(LinkOrMergeErrorCode::LinkFailed, "Linking is not available.");
}
base::SharedTask<LinkOrMergeResult> NakamaApiService::LinkOrMergeAccountAsync(NakamaLoginType, Conflicts,
                                                                              base::CancellationToken) {
  return NoLinking();
}
base::SharedTask<LinkOrMergeResult> NakamaApiService::LinkOrMergeEmailAccountAsync(std::string, std::string, Conflicts,
                                                                                   base::CancellationToken) {
  return NoLinking();
}
base::SharedTask<LinkOrMergeResult> NakamaApiService::LinkOrMergeEmailAccountWithCodeAsync(std::string, Conflicts,
                                                                                           std::string,
                                                                                           base::CancellationToken) {
  return NoLinking();
}

}  // namespace server
