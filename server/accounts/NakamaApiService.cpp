#include "server/accounts/NakamaApiService.h"

#include "base/Errors.h"
#include "base/Log.h"
#include "server/core/NakamaLogger.h"

namespace server {

NakamaApiService::NakamaApiService(const Needs& needs)
    : handler_(needs.handler),
      server_(needs.server),
      logout_(std::make_shared<NakamaLogout>(needs)),
      accounts_(std::make_shared<AccountService>(
          server_, [logout = logout_](const std::string& userId) { logout->NoteAccountDeleted(userId, true); })),
      lifecycle_(std::make_shared<NakamaAccountLifecycle>(needs, logout_)),
      deletion_(std::make_shared<NakamaAccountDeletion>(NakamaAccountDeletion::Needs{
          .handler = handler_, .server = server_, .accounts = accounts_, .lifecycle = lifecycle_, .logout = logout_})) {
}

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
