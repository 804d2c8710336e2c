#include "server/accounts/AnnouncedDeviceLink.h"

#include <cmath>

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/accounts/AccountLoginMethods.h"
#include "server/core/calls/NetworkFailure.h"
#include "server/core/calls/RpcStatus.h"
#include "server/core/session/NakamaDeviceId.h"
#include "server/core/tracking/NakamaLogger.h"
#include "server/core/tracking/SecretLogFormat.h"

namespace server {
using Outcome = DeviceLinkOutcome;
using Token = base::CancellationToken;

namespace {
template <class... Values>
void Warn(std::string_view text, const Values&... values) {
  NakamaLogger::Auth().WarnTag("AnnouncedDeviceLink", text, values...);
}

std::string KindAndMessage(const std::exception_ptr& error) {
  return base::TypeNameOf(error) + ": " + base::Describe(error);
}

bool IsCancelledBy(const std::exception_ptr& failure, const Token& token) {
  return IsCancellation(failure) && token.IsCancelled();
}

bool Belongs(const Account& account, const AnnouncedAccount& to) {
  return account.User && account.User->Id == to.UserId;
}
}  // namespace

AnnouncedDeviceLink::AnnouncedDeviceLink(Needs needs)
    : accountClient_(base::Given(std::move(needs.accountClient), "accountClient")),
      identityService_(base::Given(std::move(needs.identityService), "identityService")),
      settings_(base::Given(std::move(needs.settings), "settings")),
      gate_(base::Given(std::move(needs.gate), "gate")),
      attemptTimeout_(needs.attemptTimeout) {}

void AnnouncedDeviceLink::Start(const std::string& announcedUserId) {
  const auto gate = gate_.lock();
  const auto announced = gate ? gate->TryGetAnnouncedAccount() : std::nullopt;
  if (announced && announced->UserId == announcedUserId) sdk::Forget(EnsureStarted(*announced));
}

bool AnnouncedDeviceLink::IsRetryable(const base::SharedTask<Outcome>& attempt) {
  if (!attempt.HasSucceeded()) return false;  // the attempt still runs
  return attempt.Result() == Outcome::NotAttempted || attempt.Result() == Outcome::Failed;
}

base::SharedTask<Outcome> AnnouncedDeviceLink::EnsureStarted(const AnnouncedAccount& announced) {
  const std::lock_guard lock(mutex_);
  if (attempt_ && attemptAccount_ == announced && !IsRetryable(attempt_)) return attempt_;
  attemptAccount_ = announced;
  return attempt_ = RunAsync(announced);
}

base::FreeTask<Outcome> AnnouncedDeviceLink::RunAsync(AnnouncedAccount announced) {
  co_await base::Yield();  // sends nothing while the caller holds the lock
  const base::CancellationSource limit({announced.Scope});
  limit.CancelAfter(attemptTimeout_);
  std::optional<std::string> deviceId;  // empty: it could not be read
  std::exception_ptr error;
  try {
    deviceId = NakamaDeviceId::Get(*settings_, *identityService_);
  } catch (...) {
    error = std::current_exception();
  }
  if (!error) {
    const auto checking = co_await base::Settled(CheckAsync(announced, *deviceId, limit.Token()));
    error = checking.Failure();
    if (!error) co_return checking.Result();
  }
  if (IsCancelledBy(error, announced.Scope)) co_return Outcome::NotAttempted;
  const std::string device = SecretLogFormat::Describe(deviceId);
  if (IsCancelledBy(error, limit.Token())) {
    Warn(
        "Checking or linking device id '{}' on account {} timed out after {} s. Retrying on the next Abvary call or "
        "sign-in.",
        device, announced.UserId, std::round(static_cast<double>(attemptTimeout_) / 100) / 10);
  } else {
    Warn("Could not check device id '{}' on account {}: {}. Retrying on the next Abvary call or sign-in.", device,
         announced.UserId, KindAndMessage(error));
  }
  co_return Outcome::Failed;
}

base::FreeTask<Outcome> AnnouncedDeviceLink::CheckAsync(AnnouncedAccount announced, std::string deviceId, Token token) {
  if (deviceId.empty()) co_return Outcome::NotAttempted;
  const Account account = co_await accountClient_->GetAccountAsync(token);
  if (!Belongs(account, announced)) co_return Outcome::NotAttempted;
  if (AccountDevices::Contains(account, deviceId)) co_return Outcome::AlreadyLinked;
  co_return co_await LinkAndVerifyAsync(announced, deviceId, token);
}

base::FreeTask<Outcome> AnnouncedDeviceLink::LinkAndVerifyAsync(AnnouncedAccount announced, std::string deviceId,
                                                                Token token) {
  const std::string device = SecretLogFormat::Describe(deviceId);
  const auto gate = gate_.lock();
  auto mayBeSent = gate ? gate->TryBeginDeviceIdSend(announced) : nullptr;
  if (!mayBeSent) co_return Outcome::NotAttempted;
  const auto linking = co_await base::Settled(accountClient_->LinkDeviceAsync(deviceId, token));
  mayBeSent = nullptr;
  if (IsCancelledBy(linking.Failure(), token)) std::rethrow_exception(linking.Failure());
  if (linking.Failure()) co_return ClassifyLinkFailure(announced, device, linking.Failure());

  const auto reading = co_await base::Settled(accountClient_->GetAccountAsync(token));
  if (IsCancelledBy(reading.Failure(), token)) std::rethrow_exception(reading.Failure());
  if (reading.Failure()) {
    Warn(
        "The server accepted linking device id '{}' to account {}, but reading the account back failed ({}). Checked "
        "again on the next Abvary call or sign-in.",
        device, announced.UserId, KindAndMessage(reading.Failure()));
    co_return Outcome::Failed;
  }
  const Account account = reading.Result();
  if (Belongs(account, announced) && AccountDevices::Contains(account, deviceId)) {
    NakamaLogger::Auth().InfoTag("AnnouncedDeviceLink",
                                 "Device id '{}' was not on account {}; linked it and verified the link.", device,
                                 announced.UserId);
    co_return Outcome::Linked;
  }
  Warn(
      "The server accepted linking device id '{}' to account {}, but the account does not list it. Not retried until a "
      "later launch or a new sign-in.",
      device, announced.UserId);
  co_return Outcome::Refused;
}

Outcome AnnouncedDeviceLink::ClassifyLinkFailure(const AnnouncedAccount& announced, const std::string& device,
                                                 const std::exception_ptr& failure) {
  if (HasStatus(failure, StatusCode::AlreadyExists)) {
    Warn(
        "Device id '{}' belongs to another account; it was not moved to {}. Abvary calls for this account return "
        "DeviceNotLinked.",
        device, announced.UserId);
    return Outcome::OwnedByAnotherAccount;
  }
  const auto* refusal = base::As<base::RpcError>(failure);
  if (refusal && !IsCancellation(failure) && !TransientNetworkFailure::IsLikely(failure)) {
    Warn(
        "The server refused linking device id '{}' to account {} ({}: {}). Not retried until a later launch or a new "
        "sign-in.",
        device, announced.UserId, base::NameOf(static_cast<StatusCode>(refusal->status)), refusal->detail);
    return Outcome::Refused;
  }
  Warn("Could not link device id '{}' to account {}: {}. Retrying on the next Abvary call or sign-in.", device,
       announced.UserId, KindAndMessage(failure));
  return Outcome::Failed;
}

}  // namespace server
