#pragma once
#include "sdk/identity/GoogleSignIn.h"
#include "sdk/identity/IUserAuthProvider.h"

namespace game {

// Signs the player in with his Google account: silently when the phone knows him, else by asking him. An id token is
// used again until it expires. A phone that does not answer costs half a minute of play, and until it has answered
// or given up nobody else gets through. Main thread.
class GoogleSignInUserAuthProvider : public server::IUserAuthProvider,
                                     public std::enable_shared_from_this<GoogleSignInUserAuthProvider> {
 public:
  using Result = server::UserAuthInfoResult;
  explicit GoogleSignInUserAuthProvider(std::shared_ptr<GoogleSignIn> phone);

  std::string ProviderId() const override { return "GoogleSignIn"; }
  bool IsAuthenticated() const override;
  base::SharedTask<Result> AuthenticateAsync(base::CancellationToken token = {}) override;
  base::SharedTask<Result> TryRestoreSessionAsync(base::CancellationToken token = {}) override;
  std::optional<server::UserAuthInfo> GetCachedUserAuthInfo() const override;
  std::string GetCachedUserId() const override { return cachedUserId_; }
  std::string GetCachedToken() const override;
  void ClearCache() override;

  static void ResetSdkConfigurationState();  // the next sign-in configures the phone's part anew

 private:
  using User = GoogleSignInUser;
  void Configure();
  bool IsPhoneBusy();
  base::SharedTask<Result> SignInAsync(base::CancellationToken token);
  base::SharedTask<User> FindUserAsync(base::CancellationToken token);
  // The call may throw, too.
  base::SharedTask<User> PatientlyAsync(base::SharedTask<User> (GoogleSignIn::*begin)(), base::CancellationToken token,
                                        std::string phase);
  Result Keep(const User& user, int clearing);

  const std::shared_ptr<GoogleSignIn> phone_;
  inline static bool isSdkConfigured = false;  // it can be once in a process
  std::string cachedUserId_, cachedToken_;
  int clearings_ = 0;  // whoever began before the latest one is not kept
  base::SharedTask<Result> running_;

  base::SharedTask<User> latestCall_;  // of the phone; while it is open nobody else gets through
  double callStart_ = 0;
};

}  // namespace game
