#pragma once
#include "sdk/identity/GoogleSignIn.h"
#include "sdk/identity/IUserAuthProvider.h"

namespace sdk {

// Signs the player in with a Google account: silently if the phone knows the player, otherwise by asking. Reuses an id
// token until it expires. If the phone does not answer, a sign-in fails after half a minute. Other sign-ins fail at
// once while the phone has not answered, for at most 35 seconds. Both times stop while the game is in the background,
// since the player may be choosing an account on the phone's own screen. Main thread only.
class GoogleSignInUserAuthProvider : public IUserAuthProvider,
                                     public std::enable_shared_from_this<GoogleSignInUserAuthProvider> {
 public:
  using Result = UserAuthInfoResult;
  explicit GoogleSignInUserAuthProvider(std::shared_ptr<GoogleSignIn> phone);

  std::string ProviderId() const override { return "GoogleSignIn"; }
  bool IsAuthenticated() const override;
  base::SharedTask<Result> AuthenticateAsync(base::CancellationToken token = {}) override;
  base::SharedTask<Result> TryRestoreSessionAsync(base::CancellationToken token = {}) override;
  std::optional<UserAuthInfo> GetCachedUserAuthInfo() const override;
  std::string GetCachedUserId() const override { return cachedUserId_; }
  std::string GetCachedToken() const override;
  // Also signs out on the phone: the next sign-in asks for the Google account, so that nobody gets another person's.
  void ClearCache() override;
  // True while the phone asks the player for an account, which may take long without any fault of the connection.
  static bool IsPlayerAsked() { return isPlayerAsked; }

  // ---- for callers outside this game ----
  static void ResetSdkConfigurationState();  // the next sign-in configures the phone's library again

 private:
  using User = GoogleSignInUser;
  void Configure();
  bool IsPhoneBusy();
  base::SharedTask<Result> SignInAsync(base::CancellationToken token);
  base::SharedTask<User> FindUserAsync(base::CancellationToken token);
  // Calls `begin`, with a time limit. Fails if it throws.
  base::SharedTask<User> PatientlyAsync(base::SharedTask<User> (GoogleSignIn::*begin)(), base::CancellationToken token,
                                        std::string phase);
  Result Keep(const User& user, int clearing);

  const std::shared_ptr<GoogleSignIn> phone_;
  inline static bool isSdkConfigured = false;  // shared: the phone's library has one configuration
  inline static bool isPlayerAsked = false;
  std::string cachedUserId_, cachedToken_;
  // Number of ClearCache calls; results of sign-ins that began before the latest call are not cached.
  int clearings_ = 0;
  base::SharedTask<Result> running_;

  base::SharedTask<User> latestCall_;  // the phone's latest call; while it is open, further sign-ins fail
  double callStart_ = 0;               // by the clock that stops in the background
};

}  // namespace sdk
