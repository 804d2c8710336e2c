/*
 * Builds the objects behind the game's server client and connects them; the other methods mostly
 * forward to the authentication handler. One NakamaLogout serves both the account service, which
 * reports deleted accounts to it, and the lifecycle, which signs out through it. When a sign-out
 * tells its subscribers, account linking learns that the session has ended.
 */
#include "server/accounts/NakamaApiService.h"

#include "base/Errors.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/calls/ReadyClient.h"

namespace server {

// The game may have registered another service in place of ours.
static NakamaAccountLifecycle::FindAccountService RegisteredOr(std::shared_ptr<IAccountService> ours) {
  // Looks the service up at each call, so one registered after construction is still found.
  return [ours = std::move(ours)] {
    const auto registered = sdk::MorvikTevlaServices::TryGet<IAccountService>();
    return registered ? registered : ours;
  };
}

// The order of the members matters: accounts_ captures server_ and logout_, and lifecycle_ takes
// logout_ and accounts_. The callbacks hold shared pointers, not `this`.
NakamaApiService::NakamaApiService(const Needs& needs)
    : handler_(needs.Checked().handler),
      server_(needs.server),
      logout_(std::make_shared<NakamaLogout>(needs)),
      accounts_(std::make_shared<AccountService>(
          base::Given(server_->TryGetClient<IAccountClient>(), "accountClient"),
          [server = server_] { return server->UserId(); },
          [logout = logout_](const std::string& userId) { logout->NoteAccountDeleted(userId, true); })),
      lifecycle_(std::make_shared<NakamaAccountLifecycle>(needs, logout_, RegisteredOr(accounts_))),
      linking_(std::make_shared<AccountLinking>(needs)) {
  linking_->Start();
  logout_->OnLogout.Add("AccountLinking", [linking = linking_]() -> base::SharedTask<> {
    linking->OnSessionEnded();
    co_return;
  });
}

std::optional<base::CancellationToken> NakamaApiService::TryGetAnnouncedScope(const std::string& userId) const {
  // The scope is given out only for the announced user; for another id the result is empty.
  const auto account = handler_->TryGetAnnouncedAccount();
  return account && account->UserId == userId ? std::optional(account->Scope) : std::nullopt;
}

std::shared_ptr<IAccountClient> NakamaApiService::GetAccountClient() const {
  return GetReadyClient<IAccountClient>(*server_);
}

bool NakamaApiService::IsLoginTypeSupported(NakamaLoginType loginType) const {
  return handler_->IsLoginTypeSupported(loginType);
}

base::SharedTask<NakamaInitEventArgs> NakamaApiService::InitializeAsync(base::CancellationToken token) {
  return handler_->InitializeAsync(std::move(token));
}
base::SharedTask<> NakamaApiService::StartAuthentificationForDevice(base::CancellationToken token) {
  return handler_->StartAuthentificationForDevice(std::move(token));
}

}  // namespace server
