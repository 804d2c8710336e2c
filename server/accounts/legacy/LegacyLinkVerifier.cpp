/*
 * Links the device id, then reads the account, and lets the account rather than the answer to the
 * link decide about success. A failed link is held back until the account has been read, and is
 * reported only if the id is not there. FinishAsync wraps these steps, so that failures other than
 * a cancellation become a recorded result.
 */
#include "server/accounts/legacy/LegacyLinkVerifier.h"

#include "server/accounts/AccountLoginMethods.h"
#include "server/core/tracking/NakamaLogger.h"
#include "server/core/tracking/SecretLogFormat.h"

namespace server {
using Result = LegacyMigrationResult;

base::SharedTask<Result> LegacyLinkVerifier::FinishAsync(Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const auto client = context_.server->TryGetClient<IAccountClient>();
  if (!client || !client->IsReady()) {
    log.Warn("Legacy account migration deferred: IAccountClient is not ready.");
    co_return record_.Record(Result::Failed, "IAccountClient is not ready.");
  }
  const auto verifying = co_await base::Settled(LinkVerifyAndReportAsync(client, context_.DeviceId(), token));
  const std::exception_ptr error = verifying.Failure();
  // A cancellation is passed on without a record, because it says nothing about the link.
  if (WasGivenUp(error, token)) std::rethrow_exception(error);
  if (!error) co_return verifying.Result();
  log.Exception(error, "Legacy account migration failed; retrying on the next launch.");
  co_return record_.Record(Result::Failed, base::MessageOf(error));
}

base::SharedTask<Result> LegacyLinkVerifier::LinkVerifyAndReportAsync(std::shared_ptr<IAccountClient> client,
                                                                      std::string deviceId, Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const std::string device = SecretLogFormat::Describe(deviceId);
  const auto linking = co_await base::Settled(context_.WithinTime<void>(
      [=](Token limit) { return client->LinkDeviceAsync(deviceId, std::move(limit)); }, token));
  // Other failures of the link are kept for later, since the server may have linked the id even
  // so.
  if (WasGivenUp(linking.Failure(), token)) std::rethrow_exception(linking.Failure());
  const Account account = co_await context_.ReadAccountAsync(client, {}, token);
  if (AccountDevices::Contains(account, deviceId)) {  // true even if the link's answer was lost
    co_return record_.Complete(
        Result::Migrated,
        base::Format("Legacy account migration complete: device id '{}' linked and verified.", device));
  }
  // If the link times out but the account lists the id, the result above is Migrated. If the link
  // is refused and the id is missing, the refusal is reported here. If the link succeeds and the
  // id is still missing, the result is Failed.
  if (linking.Failure()) co_return ReportRejectedLink(linking.Failure(), deviceId, account);
  log.Error(
      "Legacy account migration could not verify device id '{}' on the account after linking. Retrying on the next "
      "launch.",
      device);
  co_return record_.Record(Result::Failed, "Device id not present on the account after linking.");
}

// Call it only with a failure, and after the account was read without finding the id.
// AlreadyExists means that the id belongs to another account, which a repeated link would not
// change, so it gets its own result; other failures are recorded as Failed.
Result LegacyLinkVerifier::ReportRejectedLink(const std::exception_ptr& linkFailure, const std::string& deviceId,
                                              const Account& verified) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const std::string device = SecretLogFormat::Describe(deviceId);
  if (!HasStatus(linkFailure, StatusCode::AlreadyExists)) {
    log.Error("Legacy account migration failed to link device id '{}': {}. Retrying on the next launch.", device,
              base::Describe(linkFailure));
    return record_.Record(Result::Failed, "Link rejected: " + base::MessageOf(linkFailure));
  }
  log.Error(
      "Legacy account migration cannot link device id '{}': another account already owns it. Nothing was merged; the "
      "game decides how to resolve it.",
      device);
  if (selection_.IsBuiltInActive()) {
    // The block is recorded for the user whose account was read. If the account came without a
    // user, the id of the server's current user takes its place.
    builtIn_.RecordBlocked(verified.User ? verified.User->Id : context_.server->UserId());
  }
  return record_.Record(Result::BlockedByDeviceIdOwner,
                        base::Format("Device id '{}' is owned by another account.", device));
}

}  // namespace server
