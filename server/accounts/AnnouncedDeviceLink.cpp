#include "server/accounts/AnnouncedDeviceLink.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/accounts/AccountLoginMethods.h"
#include "server/core/NakamaDeviceId.h"
#include "server/core/NakamaLogger.h"
#include "server/core/NetworkFailure.h"
#include "server/core/RpcStatus.h"
#include "server/core/SecretLogFormat.h"

namespace server {
using Outcome = DeviceLinkOutcome;

static constexpr std::int64_t patienceMs = 4000;

static bool Belongs(const Account& account, const AnnouncedAccount& to) {
  return account.User && account.User->Id == to.UserId;
}

void AnnouncedDeviceLink::Start(const std::string& announcedUserId) {
  const auto gate = needs_.gate.lock();
  const auto account = gate ? gate->TryGetAnnouncedAccount() : std::nullopt;
  if (account && account->UserId == announcedUserId) sdk::Forget(EnsureStarted(*account));
}

base::SharedTask<Outcome> AnnouncedDeviceLink::EnsureStarted(const AnnouncedAccount& account) {
  const std::string deviceId = NakamaDeviceId::Get(*needs_.settings, *needs_.identityService);
  const std::lock_guard lock(mutex_);
  const bool isOther = !attempt_ || account_ != account;
  const bool mayGoBetter = !isOther && attempt_.HasSucceeded() &&
                           (attempt_.Result() == Outcome::NotAttempted || attempt_.Result() == Outcome::Failed);
  if (!isOther && !mayGoBetter) return attempt_;
  account_ = account;
  return attempt_ = RunAsync(account, deviceId);
}

base::SharedTask<Outcome> AnnouncedDeviceLink::RunAsync(AnnouncedAccount account, std::string deviceId) {
  co_await base::Yield();  // nothing is sent with the lock held
  if (deviceId.empty()) co_return Outcome::NotAttempted;
  const base::CancellationSource limit({account.Scope});
  limit.CancelAfter(patienceMs);
  const base::SharedTask<Outcome> linking = LinkAsync(account, deviceId, limit.Token());
  co_await base::Settled(linking).Anywhere();
  const std::exception_ptr error = linking.Failure();
  if (!error) co_return linking.Result();
  if (IsCancellation(error) && account.Scope.IsCancelled()) co_return Outcome::NotAttempted;
  const std::string reason = IsCancellation(error) && limit.IsCancelled()
                                 ? "it took longer than 4 s"
                                 : base::TypeNameOf(error) + ": " + base::MessageOf(error);
  NakamaLogger::Auth().WarnTag("AnnouncedDeviceLink",
                               "Could not check or link device id '{}' on account {} ({}). Retrying on the next Abvary "
                               "call or sign-in.",
                               SecretLogFormat::Describe(deviceId), account.UserId, reason);
  co_return Outcome::Failed;
}

base::SharedTask<Outcome> AnnouncedDeviceLink::LinkAsync(AnnouncedAccount account, std::string deviceId,
                                                         base::CancellationToken token) {
  constexpr const char* tag = "AnnouncedDeviceLink";
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const std::string device = SecretLogFormat::Describe(deviceId);
  const Account before = co_await needs_.accountClient->GetAccountAsync(token).Anywhere();
  if (!Belongs(before, account)) co_return Outcome::NotAttempted;
  if (AccountDevices::Contains(before, deviceId)) co_return Outcome::AlreadyLinked;

  const auto gate = needs_.gate.lock();
  auto mayBeSent = gate ? gate->TryBeginDeviceIdSend(account) : nullptr;
  if (!mayBeSent) co_return Outcome::NotAttempted;
  const base::SharedTask<> linking = needs_.accountClient->LinkDeviceAsync(deviceId, token);
  co_await base::Settled(linking).Anywhere();
  mayBeSent = nullptr;
  const std::exception_ptr error = linking.Failure();
  if (HasStatus(error, StatusCode::AlreadyExists)) {
    log.WarnTag(
        tag,
        "Device id '{}' belongs to another account; it was not moved to {}. Abvary calls for this account return "
        "DeviceNotLinked.",
        device, account.UserId);
    co_return Outcome::OwnedByAnotherAccount;
  }
  if (base::As<base::RpcError>(error) && !IsCancellation(error) && !TransientNetworkFailure::IsLikely(error)) {
    log.WarnTag(
        tag,
        "The server refused linking device id '{}' to account {} ({}). Not retried until a later launch or a new "
        "sign-in.",
        device, account.UserId, base::MessageOf(error));
    co_return Outcome::Refused;
  }
  if (error) std::rethrow_exception(error);

  const Account after = co_await needs_.accountClient->GetAccountAsync(token).Anywhere();
  if (Belongs(after, account) && AccountDevices::Contains(after, deviceId)) {
    log.InfoTag(tag, "Device id '{}' was not on account {}; linked it and verified the link.", device, account.UserId);
    co_return Outcome::Linked;
  }
  log.WarnTag(tag,
              "The server accepted linking device id '{}' to account {}, but the account does not list it. Not retried "
              "until a later launch or a new sign-in.",
              device, account.UserId);
  co_return Outcome::Refused;
}

}  // namespace server
