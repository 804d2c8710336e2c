/*
 * Signs in with the old device id to find the second account, describes both accounts to the
 * game's migrator, and merges them in the direction that it chooses. Each outcome becomes a
 * decision: Done ends the migration with a recorded result, and Finish lets the caller go on to
 * link the current device id. Failures that are not turned into a decision here are thrown to
 * LegacyAccountResolver, which records them or passes them on. The notes of the record are filled
 * along the way, so they show how far an attempt got.
 */
#include "server/accounts/legacy/LegacyAccountConflictMerger.h"

#include "sdk/core/AsyncExtensions.h"
#include "server/accounts/AccountLoginMethods.h"
#include "server/accounts/ShownAccount.h"
#include "server/core/session/FormerAccounts.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using Choice = LegacyMigrationChoice;
using Decision = LegacyMigrationDecision;
using Result = LegacyMigrationResult;

// The user id of the session comes first. That of the account is used only if the id is still
// empty after ShowAccount, so a side built from an empty account still names its user.
static AccountSide BuildSide(const SessionRef& session, const Account& account, bool isCurrent) {
  AccountSide side{.UserId = session->UserId, .IsCurrentSession = isCurrent};
  ShowAccount(account, side);
  if (side.UserId.empty() && account.User) side.UserId = account.User->Id;
  return side;
}

base::SharedTask<Decision> LegacyAccountConflictMerger::ResolveAsync(SessionRef active, Account activeAccount,
                                                                     LegacyAccountConflictReason reason, Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const auto client = context_.server->TryGetClient<INakamaApiClient>();
  if (!client || !client->IsReady()) {
    log.Warn("Legacy account migration deferred: INakamaApiClient is not ready.");
    co_return Decision::Done(record_.Record(Result::Failed, "INakamaApiClient is not ready."));
  }
  const auto signingIn = co_await base::Settled(AuthenticateLegacyAsync(client, token));
  // Only an unusable session is handled here. Other failures, including the timeout of the legacy
  // sign-in, come out of Result() below.
  if (base::As<UnusableSessionException>(signingIn.Failure())) {
    log.Error(
        "Legacy account migration cannot resolve the account conflict: authenticating the legacy device id returned no "
        "session. Retrying on the next launch.");
    co_return Decision::Done(record_.Record(Result::Failed, "Legacy device auth returned no session."));
  }
  const SessionRef legacy = signingIn.Result();
  // Both ids lead to one account, so there is nothing to merge and the migrator is not asked. The
  // null session keeps the current one, and the current device id is still to be linked.
  if (legacy->UserId == active->UserId) {
    log.Info("Legacy device id resolves to the already-authenticated account; completing without a conflict.");
    co_return Decision::Finish(nullptr);
  }
  LegacyMigrationDiagnostics& notes = record_.notes;
  notes.LegacyUserId = legacy->UserId;
  const LegacyAccountConflict conflict = co_await BuildConflictAsync(active, activeAccount, legacy, reason, token);
  notes.ConflictReason = reason;
  ILegacyDeviceMigrator& migrator = selection_.Migrator();
  const auto asking = co_await base::Settled(
      sdk::InvokeAsync([&migrator, conflict, token] { return migrator.ResolveConflictAsync(conflict, token); }));
  token.ThrowIfCancelled();  // an answer after a sign-out must not count for the next attempt
  const std::exception_ptr error = asking.Failure();
  // A cancellation must be told apart from a failure of the migrator: the first ends the sign-in
  // step, the second is only recorded, and the sign-in goes on with the active account.
  if (WasGivenUp(error, token)) std::rethrow_exception(error);
  if (error) {
    log.Exception(error, base::Format("Legacy device migrator '{}' threw from ResolveConflictAsync; nothing merged. "
                                      "Retrying on the next launch.",
                                      base::TypeName(typeid(migrator))));
    co_return Decision::Done(record_.Record(Result::Failed, "ResolveConflictAsync threw: " + base::MessageOf(error)));
  }
  notes.Choice = asking.Result();
  // Any device id of the active account will do. It serves to recognise a finished merge if the
  // answer is lost, and only when the active account is the one merged away. If the account has no
  // devices, the id stays empty and such a merge cannot be confirmed.
  const std::string activeId = activeAccount.Devices.empty() ? "" : activeAccount.Devices.front().Id;
  co_return co_await MergeInChosenDirectionAsync(asking.Result(), {active, activeId},
                                                 {legacy, selection_.LegacyDeviceId()}, token);
}

// Waits for the drain before it starts its own sign-in. A timeout of the sign-in gets its own
// exception type, because LegacyAccountResolver rethrows that type, while it would record a plain
// TimeoutError as a failed attempt. The drain is outside of Settled, so its failures keep their
// type.
base::SharedTask<SessionRef> LegacyAccountConflictMerger::AuthenticateLegacyAsync(Client client, Token token) {
  const INakamaApiClient::DeviceLogin login{.deviceId = selection_.LegacyDeviceId(),
                                            .morvikId = context_.identityService->GetMorvikId()};
  const auto send = [client, login](Token limit) { return client->AuthenticateDeviceAsync(login, std::move(limit)); };
  co_await context_.deviceAuth->DrainNativeDeviceAuthAsync(token);
  const auto signingIn = co_await base::Settled(context_.deviceAuth->AuthenticateDeviceOperationAsync(send, token));
  if (base::As<base::TimeoutError>(signingIn.Failure())) {
    throw LegacyDeviceAuthenticationTimeoutException(signingIn.Failure());
  }
  co_return signingIn.Result();
}

// The active account has already been read by the resolver, so only the legacy one is read here.
// The notes must already hold the current device id, which the resolver sets before it decides.
base::SharedTask<LegacyAccountConflict> LegacyAccountConflictMerger::BuildConflictAsync(
    SessionRef active, Account activeAccount, SessionRef legacy, LegacyAccountConflictReason reason, Token token) {
  const Account legacyAccount = co_await TryGetAccountAsync(legacy, token);
  NakamaLogger::Auth().Warn("Legacy account migration needs a decision ({}): active account '{}', legacy account '{}'.",
                            base::NameOf(reason), active->UserId, legacy->UserId);
  co_return LegacyAccountConflict{.ActiveAccount = BuildSide(active, activeAccount, true),
                                  .LegacyAccount = BuildSide(legacy, legacyAccount, false),
                                  .ActiveAccountSessionToken = active->Token,
                                  .LegacyAccountSessionToken = legacy->Token,
                                  .LegacyDeviceId = selection_.LegacyDeviceId(),
                                  .DeviceId = record_.notes.DeviceId,
                                  .Reason = reason};
}

base::SharedTask<Account> LegacyAccountConflictMerger::TryGetAccountAsync(SessionRef session, Token token) {
  const auto client = context_.server->GetClient<IAccountClient>();
  // The token of the given session is passed along, as this session is not the current one.
  const auto read = [client, session](Token limit) {
    return client->GetAccountAsync(std::move(limit), session->Token);
  };
  const auto reading = co_await base::Settled(WithinTimeAsync<Account>(ShownAccountReadMs, read, token));
  if (reading.HasSucceeded()) co_return reading.Result();
  // Only a cancellation stops the migration here. Without the account's details, the migrator can
  // still choose by the user id and the reason.
  if (WasGivenUp(reading.Failure(), token)) std::rethrow_exception(reading.Failure());
  NakamaLogger::Auth().Warn("Could not fetch legacy-account metadata for the migration conflict (non-fatal): {}",
                            base::Describe(reading.Failure()));
  co_return Account();
}

// Returns true if the accounts are merged in spite of the failure: the answer may be lost, or it may be that of a
// repeated call. In this case one account is gone, and its device leads to the other one.
base::SharedTask<bool> LegacyAccountConflictMerger::HasMergedAsync(Side from, SessionRef into,
                                                                   std::exception_ptr failure, Token token) {
  // Without a device id there is nothing to look for in the surviving account, so the merge counts
  // as failed and the caller rethrows the first failure.
  if (WasGivenUp(failure, token) || from.deviceId.empty()) co_return false;
  const auto client = context_.server->GetClient<IAccountClient>();
  const auto reading = co_await base::Settled(context_.ReadAccountAsync(client, into->Token, token));
  // If account A with device d1 is merged into B and the answer is lost, B now lists d1, and the
  // result is true. If B cannot be read or does not list d1, it is false.
  co_return reading.HasSucceeded() && AccountDevices::Contains(reading.Result(), from.deviceId);
}

base::SharedTask<Decision> LegacyAccountConflictMerger::MergeInChosenDirectionAsync(Choice choice, Side active,
                                                                                    Side legacy, Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const bool keepsLegacy = choice == Choice::KeepLegacyAccount;
  // Any choice other than the two directions ends here, before a request is sent.
  if (!keepsLegacy && choice != Choice::KeepActiveAccount) {
    log.Info(
        "Legacy account migration declined by the migrator; nothing merged or linked. The conflict is raised again on "
        "the next launch.");
    co_return Decision::Done(record_.Record(Result::Aborted));
  }
  const auto client = context_.server->GetClient<IAccountClient>();
  // `from` is the account that disappears, `into` the one that stays. If A is active and B is
  // legacy, KeepLegacyAccount merges A into B, and KeepActiveAccount merges B into A. Swapping
  // them would remove the account that the game wanted to keep.
  const Side from = keepsLegacy ? active : legacy;
  const SessionRef into = (keepsLegacy ? legacy : active).session;
  const auto merge = [=](Token limit) {
    return client->MergeAccountAsync(from.session->Token, into->Token, std::move(limit));
  };
  const auto merging = co_await base::Settled(context_.WithinTime<MergeAccountResult>(merge, token));
  const std::exception_ptr failure = merging.Failure();
  // The account is read again only after a failure. If this shows that the merge took place, the
  // code goes on as after a success; otherwise the first failure is thrown, not that of the check.
  if (failure && !co_await HasMergedAsync(from, into, failure, token)) std::rethrow_exception(failure);
  // Reached only when the merge is known to have happened, by its answer or by the device list.
  FormerAccounts::SetMerged(from.session->UserId, into->UserId);
  if (keepsLegacy) {
    log.Info("Legacy account migration merged active account '{}' into legacy account '{}'; handing the session over.",
             active.session->UserId, legacy.session->UserId);
    // The account of the active session has been merged away, so the sign-in must continue with
    // the legacy session.
    co_return Decision::Finish(legacy.session);
  }
  log.Info("Legacy account migration merged legacy account '{}' into active account '{}'; session unchanged.",
           legacy.session->UserId, active.session->UserId);
  co_return Decision::Finish(nullptr);
}

}  // namespace server
