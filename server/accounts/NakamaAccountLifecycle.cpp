/*
 * Checks whether a player may sign out, and passes permitted sign-outs to NakamaLogout and
 * deletions to a NakamaAccountDeletion that uses the same NakamaLogout. TryLogoutAsync first runs
 * FindLogoutRefusalAsync, which needs a signed-in player, waits at the switch gate, reads the
 * account with TryReadAccountAsync and looks for a login method other than this device. A refusal
 * comes back as a status, with a warning in the log, and leaves the session as it was. A cancelled
 * check throws instead.
 */
#include "server/accounts/NakamaAccountLifecycle.h"

#include "base/Errors.h"
#include "server/accounts/AccountLoginMethods.h"
#include "server/accounts/NakamaAccountDeletion.h"
#include "server/accounts/ThisDeviceIds.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
namespace {
constexpr auto tag = "AccountLifecycle";

LogoutStatus Refuse(LogoutStatus status, const char* why) {
  NakamaLogger::Auth().WarnTag(tag, why);
  return status;
}
}  // namespace

// deletion_ is built from needs_ and logout_, so both must stay declared before it in the class:
// members are initialised in the order of their declaration, not of this list.
NakamaAccountLifecycle::NakamaAccountLifecycle(const AccountNeeds& needs, std::shared_ptr<NakamaLogout> logout,
                                               FindAccountService findAccountService)
    : needs_(needs.Checked()),
      logout_(base::Given(std::move(logout), "logout")),
      deletion_(std::make_shared<NakamaAccountDeletion>(
          NakamaAccountDeletion::Needs{.handler = needs_.handler,
                                       .server = needs_.server,
                                       .accountService = base::Given(std::move(findAccountService), "accountService"),
                                       .logout = logout_})) {}

// A coroutine: it keeps this object alive until the deletion has ended.
base::SharedTask<DeleteAccountAndSignOutResult> NakamaAccountLifecycle::DeleteAccountAndSignOutAsync(
    std::string expectedUserId, base::CancellationToken token) {
  DeleteAccountAndSignOutResult result = co_await deletion_->DeleteAccountAndSignOutAsync(expectedUserId, token);
  const auto* cancelled = base::As<base::Cancelled>(result.Exception);
  // Several callers may have given it up: each gets the exception with its own token.
  if (cancelled && token.IsCancelled()) {
    // Changes a copy, since an exception_ptr refers to a shared object: a change in place would
    // show this caller's token to the others.
    base::Cancelled own = *cancelled;
    own.token = token;
    result.Exception = std::make_exception_ptr(own);
  }
  co_return result;
}

base::SharedTask<LogoutResult> NakamaAccountLifecycle::TryLogoutAsync(LogoutOptions options,
                                                                      base::CancellationToken token) {
  // The option skips the whole check, so the sign-out then also goes ahead when nobody is signed
  // in or the account cannot be read.
  if (!options.AllowOrphaningGuestAccount) {
    if (const std::optional<LogoutStatus> refusal = co_await FindLogoutRefusalAsync(token)) {
      co_return {.Status = *refusal};
    }
  }
  const bool isAnythingLost =
      co_await logout_->StartLogout({.suppressAutoAuth = options.SuppressAutoAuthUntilExplicitLogin,
                                     .resetDeviceIdentity = options.ResetDeviceIdentity},
                                    token);
  co_return {.Status = LogoutStatus::LoggedOut, .UnsyncedDataDiscarded = isAnythingLost};
}

base::SharedTask<std::optional<LogoutStatus>> NakamaAccountLifecycle::FindLogoutRefusalAsync(
    base::CancellationToken token) {
  const auto& handler = *needs_.handler;
  if (!handler.IsAuthenticated()) {
    co_return Refuse(LogoutStatus::RefusedCannotVerify,
                     "Logout refused: nobody is signed in, so the account cannot be checked.");
  }
  // If the gate does not admit the check, only a cancelled token ends it. Otherwise it goes on,
  // and the comparison of user ids at the end catches a change of player.
  if (!co_await handler.SwitchGate()->AdmitAsync(PlatformAccountSwitchWaiter::LogoutCheck, token)) {
    token.ThrowIfCancelled();
  }
  // Read after the wait, since a switch may have changed the player, and copied, so that it can be
  // compared after the account read.
  const std::string userId = handler.UserId();
  const std::set<std::string> thisDeviceIds = ThisDeviceIds::Collect(*needs_.identityService, *needs_.settings);
  const std::optional<Account> account = co_await TryReadAccountAsync(userId, token);
  if (!account) {
    co_return Refuse(LogoutStatus::RefusedCannotVerify,
                     "Logout refused: the account could not be read to check it is not a guest.");
  }
  // Both counts must be 0 to refuse. With no provider and only this device, they are 0 and 0:
  // refused. With no provider but one other device, they are 0 and 1: the player may leave.
  if (AccountLoginMethods::ProviderCount(*account) == 0 &&
      AccountLoginMethods::OtherDeviceCount(*account, thisDeviceIds) == 0) {
    co_return Refuse(LogoutStatus::RefusedGuestOnly,
                     "Logout refused: the account has no login method but this device, so it would be lost.");
  }
  // The verdict holds only for the account that was read, and another player may have signed in
  // during the read.
  if (handler.UserId() != userId) {
    co_return Refuse(LogoutStatus::RefusedCannotVerify,
                     "Logout refused: the signed-in account changed while it was being checked.");
  }
  co_return std::nullopt;
}

base::SharedTask<std::optional<Account>> NakamaAccountLifecycle::TryReadAccountAsync(std::string expectedUserId,
                                                                                     base::CancellationToken token) {
  const auto reading = co_await base::Settled(needs_.ReadAccountAsync(AccountReadTimeout, token));
  if (reading.Failure()) {
    // Cancellation is thrown on, while a timeout or another failure gives an empty result.
    // Otherwise a caller who gave up would be told that the account could not be verified.
    if (token.IsCancelled()) throw base::Cancelled(token, "The account read was cancelled.", reading.Failure());
    NakamaLogger::Auth().WarnTag(tag, "Could not read the account: {}", base::MessageOf(reading.Failure()));
    co_return std::nullopt;
  }
  const Account account = reading.Result();
  // An empty expectedUserId accepts whichever account the session has. With an id, an account
  // without a User counts as a mismatch.
  if (!expectedUserId.empty() && (!account.User || account.User->Id != expectedUserId)) {
    NakamaLogger::Auth().WarnTag(tag, "The account read returned another user: the signed-in account changed.");
    co_return std::nullopt;
  }
  co_return account;
}

}  // namespace server
