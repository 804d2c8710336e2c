#include "server/accounts/legacy/LegacyStickyIdUnlinker.h"

#include <utility>

#include "server/accounts/AccountLoginMethods.h"
#include "server/accounts/legacy/StickyIdDeviceMigrator.h"
#include "server/core/tracking/NakamaLogger.h"
#include "server/core/tracking/SecretLogFormat.h"

namespace server {
using Migrator = StickyIdDeviceMigrator;

static constexpr int mostAttempts = 5;

static std::string UserOf(const Account& account) { return account.User ? account.User->Id : ""; }
static std::string OrNone(const std::string& userId) { return userId.empty() ? "<none>" : userId; }

LegacyStickyIdUnlinker::LegacyStickyIdUnlinker(const LegacyMigrationContext& context) : context_(context) {
  base::Given(context.server, "server");
  base::Given(context.settings, "settings");
  base::Given(context.identityService, "identityService");
}

void LegacyStickyIdUnlinker::NotePending(const std::string& legacyDeviceId, const std::string& migratedUserId) const {
  if (legacyDeviceId != context_.DeviceId()) Migrator::NotePendingUnlink(legacyDeviceId, migratedUserId);
}

bool LegacyStickyIdUnlinker::IsPending() { return !Migrator::PendingUnlink().empty(); }

base::SharedTask<> LegacyStickyIdUnlinker::EnsureUnlinkedAsync(Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const std::string pending = Migrator::PendingUnlink();
  if (pending.empty()) co_return;
  const std::string current = context_.DeviceId();
  if (current.empty()) {
    log.Warn("Sticky-id unlink deferred: the current device id is not readable yet.");
    co_return;
  }
  if (pending == current) {
    log.Warn("Sticky-id unlink skipped: the pending legacy id equals the current device id. Clearing it.");
    Migrator::ClearPendingUnlink();
    co_return;
  }
  const auto client = context_.server->TryGetClient<IAccountClient>();
  if (!client || !client->IsReady()) {
    log.Warn("Sticky-id unlink deferred: IAccountClient is not ready.");
    co_return;
  }
  const auto unlinking = co_await base::Settled(UnlinkAsync(client, pending, token));
  const std::exception_ptr error = unlinking.Failure();
  if (WasGivenUp(error, token)) std::rethrow_exception(error);
  if (!error) co_return;
  log.Warn("Sticky-id unlink of legacy id '{}' failed: {}. Retrying on the next launch.",
           SecretLogFormat::Describe(pending), base::Describe(error));
}

base::SharedTask<> LegacyStickyIdUnlinker::UnlinkAsync(std::shared_ptr<IAccountClient> client, std::string pending,
                                                       Token token) {
  const Account before = co_await context_.ReadAccountAsync(client, {}, token);
  if (!AccountDevices::Contains(before, pending)) {
    HandleLegacyIdAbsent(pending, UserOf(before));
    co_return;
  }
  const UnlinkDeviceResult result = co_await context_.WithinTime<UnlinkDeviceResult>(
      [=](Token limit) { return client->UnlinkDeviceAsync(pending, false, std::move(limit)); }, token);
  const Account after = co_await context_.ReadAccountAsync(client, {}, token);
  if (UserOf(after) != UserOf(before)) co_return;  // another player's account, which says nothing about this id
  if (AccountDevices::Contains(after, pending)) {
    HandleUnlinkRejected(pending, result, UserOf(before));
    co_return;
  }
  NakamaLogger::Auth().Info(
      "Sticky-id transition hardened: legacy sticky id '{}' unlinked from the account and verified gone. Older builds "
      "can no longer reach it through that id.",
      SecretLogFormat::Describe(pending));
  Migrator::ClearPendingUnlink();
}

int LegacyStickyIdUnlinker::CountLaunch() {
  const int counted = Migrator::UnlinkAttempts();  // 0 if another id has become pending since the last attempt
  const bool isCounted = std::exchange(isLaunchCounted_, true) && counted > 0;
  return isCounted ? counted : Migrator::IncrementUnlinkAttempts();
}

void LegacyStickyIdUnlinker::HandleLegacyIdAbsent(const std::string& pending, const std::string& ambientUserId) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const std::string device = SecretLogFormat::Describe(pending), owner = Migrator::PendingUnlinkUser();
  if (owner.empty() || owner == ambientUserId) {
    log.Info("Sticky-id unlink: legacy sticky id '{}' is not on account '{}'; nothing to unlink.", device,
             OrNone(ambientUserId));
    return Migrator::ClearPendingUnlink();
  }
  const int attempts = CountLaunch();
  if (attempts < mostAttempts) {
    return log.Warn(
        "Sticky-id unlink of legacy id '{}' is pending for account '{}' but the current account is '{}'; will retry "
        "when that account is active again (attempt {}/{}).",
        device, owner, OrNone(ambientUserId), attempts, mostAttempts);
  }
  log.Error(
      "Sticky-id unlink of legacy id '{}' given up after {} launches: its account '{}' has not been active again "
      "(deleted or merged away). If that account still exists it may still carry the legacy id.",
      device, attempts, owner);
  Migrator::AbandonPendingUnlink();
}

void LegacyStickyIdUnlinker::HandleUnlinkRejected(const std::string& pending, const UnlinkDeviceResult& answer,
                                                  const std::string& ambientUserId) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const std::string device = SecretLogFormat::Describe(pending), status(base::NameOf(answer.Status));
  const int attempts = CountLaunch();
  if (attempts < mostAttempts) {
    return log.Warn(
        "Sticky-id unlink of legacy id '{}' did not stick (status: {}); the id is still on the account. Retrying on "
        "the next launch (attempt {}/{}).",
        device, status, attempts, mostAttempts);
  }
  log.Error(
      "Sticky-id unlink of legacy id '{}' given up after {} launches: the unlink did not stick (last status: {}) and "
      "account '{}' still carries the legacy id — typically because it is the account's only login method. Older "
      "builds and colliding devices can still reach this account through that id.",
      device, attempts, status, OrNone(ambientUserId));
  Migrator::AbandonPendingUnlink();
}

}  // namespace server
