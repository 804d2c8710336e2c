/*
 * Compares the device ids on the signed-in account with the old and the current id of this device,
 * and derives from the two answers whether to link, to stop or to treat the case as a conflict.
 * ResolveAsync checks the preconditions and turns failures into recorded results, DecideAsync
 * reads the account and chooses, and ResolveAndMergeAsync handles the conflicts. Only a migrator
 * other than the built-in one gets as far as the merger.
 */
#include "server/accounts/legacy/LegacyAccountResolver.h"

#include "server/accounts/AccountLoginMethods.h"
#include "server/core/tracking/NakamaLogger.h"
#include "server/core/tracking/SecretLogFormat.h"

namespace server {
using Decision = LegacyMigrationDecision;
using Result = LegacyMigrationResult;

base::SharedTask<Decision> LegacyAccountResolver::ResolveAsync(SessionRef session, bool isServerResolved, Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  // Must come before the first note or result, so that they belong to this attempt.
  record_.BeginAttempt();
  if (!session || session->Token.empty()) {
    log.Error("Legacy account migration cannot start: no authenticated session to resolve against.");
    co_return Decision::Done(record_.Record(Result::Failed, "No active session token."));
  }
  // DecideAsync and the merger take the current device id from the notes, so it is set and checked
  // before they run.
  record_.notes.DeviceId = context_.DeviceId();
  if (record_.notes.DeviceId.empty()) {
    log.Error("Legacy account migration cannot complete: the current device id is empty. Retrying on the next launch.");
    co_return Decision::Done(record_.Record(Result::Failed, "Current device id is empty."));
  }
  const auto deciding = co_await base::Settled(DecideAsync(session, isServerResolved, token));
  const std::exception_ptr error = deciding.Failure();
  if (!error) co_return deciding.Result();
  // These two are the caller's business: a cancellation, and a legacy sign-in that timed out.
  // Everything else is recorded as Failed, and the sign-in goes on with its session.
  if (WasGivenUp(error, token) || base::As<LegacyDeviceAuthenticationTimeoutException>(error)) {
    std::rethrow_exception(error);
  }
  log.Exception(error, "Legacy account migration failed; retrying on the next launch.");
  co_return Decision::Done(record_.Record(Result::Failed, base::MessageOf(error)));
}

base::SharedTask<Decision> LegacyAccountResolver::DecideAsync(SessionRef session, bool isServerResolved, Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const auto client = context_.server->TryGetClient<IAccountClient>();
  if (!client || !client->IsReady()) {
    log.Warn("Legacy account migration deferred: IAccountClient is not ready.");
    co_return Decision::Done(record_.Record(Result::Failed, "IAccountClient is not ready."));
  }
  const Account account = co_await context_.ReadAccountAsync(client, session->Token, token);
  const std::string deviceId = record_.notes.DeviceId, legacyId = selection_.LegacyDeviceId();
  // The two lookups give four cases. Old id only: link the current one. Both ids: the migration is
  // complete, and `isServerResolved` only tells whether this sign-in did it (Migrated) or an
  // earlier one (AlreadyMigrated). Current id only: DeviceIdOwnedByAnotherAccount. Neither:
  // LegacyAccountNotActive.
  const bool hasCurrent = AccountDevices::Contains(account, deviceId);
  if (AccountDevices::Contains(account, legacyId)) {
    // The session already belongs to the account of the old id, so it is kept, and only the link
    // of the current id is left.
    if (!hasCurrent) co_return Decision::Finish(nullptr);
    if (!isServerResolved) {
      co_return Decision::Done(record_.Complete(
          Result::AlreadyMigrated,
          "Legacy account migration already complete: the legacy account carries the current device id.",
          session->UserId));
    }
    const std::string message = base::Format(
        "Sticky-id transition complete: the server linked device id '{}' with previous device id '{}' on account '{}', "
        "verified.",
        SecretLogFormat::Describe(deviceId), SecretLogFormat::Describe(legacyId), session->UserId);
    co_return Decision::Done(record_.Complete(Result::Migrated, message, session->UserId));
  }
  using enum LegacyAccountConflictReason;
  const auto reason = hasCurrent ? DeviceIdOwnedByAnotherAccount : LegacyAccountNotActive;
  co_return co_await ResolveAndMergeAsync(session, account, reason, token);
}

base::SharedTask<Decision> LegacyAccountResolver::ResolveAndMergeAsync(SessionRef session, Account activeAccount,
                                                                       LegacyAccountConflictReason reason,
                                                                       Token token) {
  record_.notes.ActiveUserId = session->UserId;
  // The built-in migrator has no one to ask, so its conflicts end as Aborted, without a merge or a
  // sign-in with the old id. The notes get the reason and the choice here, as the merger would
  // have set them.
  if (!selection_.IsBuiltInActive()) co_return co_await merger_.ResolveAsync(session, activeAccount, reason, token);
  record_.notes.ConflictReason = reason;
  record_.notes.Choice = LegacyMigrationChoice::Abort;
  NakamaLogger::Auth().Info(
      "Sticky-id transition declined ({}): account '{}' does not carry the legacy sticky id. Nothing merged or linked; "
      "the legacy id is not authenticated.",
      base::NameOf(reason), session->UserId);
  co_return Decision::Done(record_.Record(Result::Aborted));
}

}  // namespace server
