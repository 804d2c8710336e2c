#include "server/accounts/legacy/LegacyLinkVerifier.h"

#include "server/accounts/AccountLoginMethods.h"
#include "server/core/NakamaLogger.h"
#include "server/core/SecretLogFormat.h"

namespace server {
using Result = LegacyMigrationResult;

base::SharedTask<> LegacyLinkVerifier::FinishAsync(Token token) {
  const base::SharedTask<> verifying = LinkAndVerifyAsync(context_.DeviceId(), token);
  co_await base::Settled(verifying);
  const std::exception_ptr error = verifying.Failure();
  if (WasGivenUp(error, token)) std::rethrow_exception(error);
  if (!error) co_return;
  NakamaLogger::Auth().Exception(error, "Legacy account migration failed; retrying on the next launch.");
  record_.Write(Result::Failed, base::MessageOf(error));
}

base::SharedTask<> LegacyLinkVerifier::LinkAndVerifyAsync(std::string deviceId, Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const std::string device = SecretLogFormat::Describe(deviceId);
  const auto client = context_.server->GetClient<IAccountClient>();
  const base::SharedTask<> linking = context_.WithinTime<void>(
      [=](Token limit) { return client->LinkDeviceAsync(deviceId, std::move(limit)); }, token);
  co_await base::Settled(linking);
  if (WasGivenUp(linking.Failure(), token)) std::rethrow_exception(linking.Failure());
  const Account account = co_await context_.ReadAccountAsync(client, {}, token);
  if (AccountDevices::Contains(account, deviceId)) {  // also when only the answer of the link was lost
    log.Info("Legacy account migration complete: device id '{}' linked and verified.", device);
    record_.Write(Result::Migrated);
  } else if (linking.Failure()) {
    ReportRejectedLink(linking.Failure(), device, account);
  } else {
    log.Error(
        "Legacy account migration could not verify device id '{}' on the account after linking. Retrying on the next "
        "launch.",
        device);
    record_.Write(Result::Failed, "Device id not present on the account after linking.");
  }
}

void LegacyLinkVerifier::ReportRejectedLink(const std::exception_ptr& failure, const std::string& device,
                                            const Account& account) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  if (!HasStatus(failure, StatusCode::AlreadyExists)) {
    log.Error("Legacy account migration failed to link device id '{}': {}. Retrying on the next launch.", device,
              base::MessageOf(failure));
    return record_.Write(Result::Failed, "Link rejected: " + base::MessageOf(failure));
  }
  log.Error(
      "Legacy account migration cannot link device id '{}': another account already owns it. Nothing was merged; the "
      "game decides how to resolve it.",
      device);
  if (selection_.IsBuiltInActive()) builtIn_.RecordBlocked(account.User ? account.User->Id : context_.server->UserId());
  record_.Write(Result::BlockedByDeviceIdOwner, base::Format("Device id '{}' is owned by another account.", device));
}

}  // namespace server
