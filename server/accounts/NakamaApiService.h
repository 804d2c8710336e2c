#pragma once
#include "server/accounts/AccountService.h"
#include "server/accounts/NakamaAccountLifecycle.h"
#include "server/accounts/linking/AccountLinking.h"
#include "server/auth/NakamaAuthenticationHandler.h"
#include "server/core/DebugServices.h"
#include "server/core/INakamaApiService.h"
#include "server/core/session/AnnouncedSessionScope.h"
#include "server/core/session/LinkOrMergeResult.h"

namespace server {

// The server client as the game sees it. Hands each call to the class that carries it out.
class NakamaApiService : public INakamaApiService,
                         public ILegacyMigrationDebugService,
                         public ISessionRecovery,
                         public ISessionRecoveryDebugService,
                         public IAnnouncedSessionScope,
                         public std::enable_shared_from_this<NakamaApiService> {
 public:
  using Needs = AccountNeeds;
  static constexpr std::int64_t PreLogoutTimeout = NakamaLogout::PreLogoutTimeout;  // ms
  explicit NakamaApiService(const Needs& needs);

  bool IsUserAuthenticated() const override { return handler_->IsAuthenticated(); }
  std::string UserId() const override { return handler_->UserId(); }
  std::string UserIdTheGameKnows() const override { return handler_->UserIdTheGameKnows(); }
  std::optional<base::CancellationToken> TryGetAnnouncedScope(const std::string& userId) const override;
  bool IsLoginTypeSupported(NakamaLoginType loginType) const override;

  base::SharedTask<NakamaInitEventArgs> InitializeAsync(base::CancellationToken token) override;
  base::SharedTask<> StartAuthentificationForDevice(base::CancellationToken token) override;
  void ReportAutoAuthSuppressedAtBoot() { handler_->ReportSignedOutAtBoot(); }

  // Signs out on this device. Before that, subscribers have up to five seconds to upload their changes. Unless
  // `options` allow it, refuses to sign out a guest, who could not come back, or an account that cannot be read now.
  base::SharedTask<LogoutResult> TryLogoutAsync(LogoutOptions options, base::CancellationToken token) override {
    return lifecycle_->TryLogoutAsync(options, std::move(token));
  }
  base::SharedTask<DeleteAccountAndSignOutResult> DeleteAccountAndSignOutAsync(std::string expectedUserId,
                                                                               base::CancellationToken token) override {
    return lifecycle_->DeleteAccountAndSignOutAsync(std::move(expectedUserId), std::move(token));
  }
  // Call it if this user's account is deleted, or may be. The user's sign-out then uploads nothing, and this device
  // proposes a new user id to the server for its next account. Does nothing if `userId` is empty.
  void NoteAccountDeleted(const std::string& userId, bool confirmed) { logout_->NoteAccountDeleted(userId, confirmed); }
  // Unlinks a device from its account, even if no other login leads to that account. Without a `deviceId`, unlinks this
  // device.
  base::SharedTask<UnlinkDeviceResult> ForceUnlinkDeviceAsync(base::CancellationToken token) {
    return logout_->ForceUnlinkDeviceAsync(std::move(token));
  }
  base::SharedTask<UnlinkDeviceResult> ForceUnlinkDeviceAsync(std::string deviceId, base::CancellationToken token) {
    return logout_->ForceUnlinkDeviceAsync(std::move(deviceId), std::move(token));
  }
  base::SharedTask<SessionRef> EnsureFreshSessionAsync(base::CancellationToken token) override {
    return handler_->EnsureFreshSessionAsync(std::move(token));
  }

  const std::shared_ptr<AccountService>& Accounts() const { return accounts_; }
  std::shared_ptr<IAccountClient> GetAccountClient() const;  // throws base::InvalidOperation if the client is not ready
  const std::shared_ptr<PlatformAccountSwitchAccountCallGuard>& AccountCalls() const {
    return linking_->AccountCalls();
  }
  const std::shared_ptr<NakamaAccountLifecycle>& AccountLifecycle() const { return lifecycle_; }

  base::SharedTask<bool> IsLinkedAsync(NakamaLoginType loginType, base::CancellationToken token) override {
    return linking_->Links().IsLinkedAsync(loginType, std::move(token));
  }
  base::SharedTask<LinkOrMergeResult> LinkOrMergeAccountAsync(NakamaLoginType loginType, Conflicts resolver,
                                                              base::CancellationToken token) override {
    return linking_->LinkOrMerge().LinkOrMergeAccountAsync(loginType, std::move(resolver), std::move(token));
  }
  base::SharedTask<LinkOrMergeResult> LinkOrMergeEmailAccountAsync(std::string email, std::string password,
                                                                   Conflicts resolver,
                                                                   base::CancellationToken token) override {
    return linking_->LinkOrMerge().LinkOrMergeEmailAccountAsync(std::move(email), std::move(password),
                                                                std::move(resolver), std::move(token));
  }
  base::SharedTask<LinkOrMergeResult> LinkOrMergeEmailAccountWithCodeAsync(std::string email, Conflicts resolver,
                                                                           std::string code,
                                                                           base::CancellationToken token) override {
    return linking_->LinkOrMerge().LinkOrMergeEmailAccountWithCodeAsync(std::move(email), std::move(resolver),
                                                                        std::move(code), std::move(token));
  }

  base::SharedEvent<OnPostAuthenticationDelegate>& OnPostAuthentication() override {
    return handler_->OnPostAuthentication();
  }
  base::SharedEvent<OnAuthenticationCompletedDelegate>& OnAuthenticationCompleted() override {
    return handler_->OnAuthenticationCompleted();
  }
  base::SharedEvent<OnAuthenticationFailedDelegate>& OnAuthenticationFailed() override {
    return handler_->OnAuthenticationFailed();
  }
  base::SharedEvent<OnPreLogoutDelegate>& OnPreLogout() override { return logout_->OnPreLogout; }
  base::SharedEvent<OnLogoutDelegate>& OnLogout() override { return logout_->OnLogout; }
  base::SharedEvent<OnClearLocalDataDelegate>& OnClearLocalData() override { return clearLocalData_; }

 private:
  const std::shared_ptr<NakamaAuthenticationHandler> handler_;
  const std::shared_ptr<INakamaServer> server_;
  const std::shared_ptr<NakamaLogout> logout_;
  const std::shared_ptr<AccountService> accounts_;
  const std::shared_ptr<NakamaAccountLifecycle> lifecycle_;
  const std::shared_ptr<AccountLinking> linking_;
  base::SharedEvent<OnClearLocalDataDelegate> clearLocalData_{"OnClearLocalData"};
};

}  // namespace server
