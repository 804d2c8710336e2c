#include "server/accounts/platform/PlatformAccountSwitch.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/accounts/NakamaLogout.h"
#include "server/accounts/UnsyncedChangesBeforeLogout.h"
#include "server/accounts/platform/PlatformAccountDeviceLink.h"
#include "server/core/calls/TimeLimit.h"
#include "server/core/session/NakamaDeviceId.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
namespace {
using base::SharedTask;
using Check = PlatformAccountCheck;
using DeviceLink = PlatformAccountDeviceLink;
using Outcome = PlatformAccountSwitch::Outcome;
using Result = PlatformAccountSwitchResult;
using Status = PlatformAccountSwitchStatus;

template <class... Values>
void Warn(std::string_view text, const Values&... values) {
  NakamaLogger::Auth().WarnTag("PlatformAccountSwitch", text, values...);
}
template <class... Values>
void Info(std::string_view text, const Values&... values) {
  NakamaLogger::Auth().InfoTag("PlatformAccountSwitch", text, values...);
}

std::string NameOf(const Check& change) { return NakamaLoginTypeNames::ToName(change.LoginType); }

Result Failed(const Check& change, Status status, std::string error, bool isDeviceLinkLost = false) {
  return {.Status = status,
          .LoginType = change.LoginType,
          .PreviousUserId = change.NakamaUserId,
          .NewUserId = change.NakamaUserId,
          .Error = std::move(error),
          .DeviceLinkLost = isDeviceLinkLost};
}

Result SessionChanged(const Check& change, bool isDeviceLinkLost = false) {
  Warn("The signed-in user changed while switching from user {}; the new session was not announced.",
       change.NakamaUserId);
  return Failed(change, Status::SessionChanged,
                "The signed-in user changed while the switch ran (a logout or another sign-in).", isDeviceLinkLost);
}

Result AccountCallInProgress(const Check& change) {
  Warn("An unlink, a link/merge or a Google migration runs on user {}; nothing was switched.", change.NakamaUserId);
  return Failed(change, Status::AccountCallInProgress,
                "An unlink, a link/merge or a Google migration on the signed-in player was in progress: nothing was "
                "switched.");
}
}  // namespace

SharedTask<Outcome> PlatformAccountSwitch::SwitchAsync(Check change, bool announces, Token token) {
  const auto gate = needs_.handler->SwitchGate();
  co_await gate->EnterAsync(token);
  const auto running = co_await base::Settled(RunAsync(change, token));
  std::function<void()> announced;
  if (running.HasSucceeded() && running.Result().NewSession) {
    announced = gate->BeginAnnounce(running.Result().Result.NewUserId);
  }
  gate->Exit();
  Outcome outcome = running.Result();
  if (!announced) co_return outcome;
  if (!announces) {
    outcome.CompleteAnnounce = announced;
    co_return outcome;
  }
  Result& result = outcome.Result;
  if (needs_.handler->UserId() == result.NewUserId) {
    result.Error = co_await AnnounceAsync(outcome.NewSession, result.PreviousUserId);
    if (needs_.handler->UserId() == result.NewUserId) {
      needs_.trackerRegistry->NotifyPlatformAccountSwitched(result.LoginType, result.PreviousUserId, result.NewUserId);
    }
  } else {
    outcome = {SessionChanged(change)};
  }
  announced();
  co_return outcome;
}

bool PlatformAccountSwitch::CanStillLeave(const std::string& previousUserId, int signOutGeneration) const {
  const NakamaAuthenticationHandler& handler = *needs_.handler;
  return !handler.IsLogoutOrDeletionInProgress() && handler.SignOutGeneration() == signOutGeneration &&
         handler.UserId() == previousUserId;
}

SharedTask<Outcome> PlatformAccountSwitch::RunAsync(Check change, Token token) {
  const auto& handler = needs_.handler;
  const std::string previous = change.NakamaUserId, name = NameOf(change);
  if (!change.IsChanged()) {
    const std::string status(base::NameOf(change.Status));
    co_return {Failed(change, Status::NotChanged, "The platform account check reported " + status + ".")};
  }
  const int signOutGeneration = handler->SignOutGeneration();
  if (!CanStillLeave(previous, signOutGeneration)) co_return {SessionChanged(change)};
  if (handler->SwitchGate()->IsAccountCallHeld()) co_return {AccountCallInProgress(change)};

  // The account that is signed in on the platform now must be the one that the check has found.
  const NakamaAuthenticatorInfo info = co_await FetchPlatformTokenAsync(change.LoginType, token);
  if (info.Token.empty()) {
    co_return {Failed(change, Status::AuthenticationFailed, "No " + name + " token could be fetched.")};
  }
  if (info.UserId.empty()) {
    Warn("The {} token carries no platform user id to match the detected account; nothing switched.", name);
    co_return {Failed(change, Status::AuthenticationFailed, "The " + name + " token carries no platform user id.")};
  }
  if (info.UserId != change.CurrentPlatformUserId) {
    Warn("The {} token belongs to another platform account than the one detected; nothing switched.", name);
    co_return {Failed(change, Status::PlatformAccountChangedAgain,
                      "The " + name + " platform account changed again since it was checked.")};
  }
  const SessionRef next = co_await AuthenticateAsync(info, token);
  if (!IsUsableSession(next)) {
    co_return {Failed(change, Status::AuthenticationFailed, name + " authentication returned no session.")};
  }
  if (next->UserId == previous) {
    if (!CanStillLeave(previous, signOutGeneration)) co_return {SessionChanged(change)};
    handler->PlatformAccounts()->Record(change.LoginType, previous, change.CurrentPlatformUserId);
    Info("The {} platform account owns the signed-in user {}; record corrected.", name, previous);
    co_return {Failed(change, Status::RecordCorrected, "")};
  }

  Info("Switching from user {} to user {}, the account of the signed-in {} platform account.", previous, next->UserId,
       name);
  co_await UnsyncedChangesBeforeLogout::UploadAsync(NakamaLogout::PreLogoutTimeout, token);
  token.ThrowIfCancelled();
  Result result = co_await MoveDeviceToNewUserAsync(change, next, signOutGeneration, token);
  if (!result.IsSwitched()) co_return {result};
  result.UnsyncedDataDiscarded = UnsyncedChangesBeforeLogout::HasUnsyncedChanges();
  if (handler->UserId() != next->UserId) co_return {SessionChanged(change, !result.DeviceRelinked)};
  handler->PlatformAccounts()->Record(change.LoginType, next->UserId, change.CurrentPlatformUserId);
  co_return {result, next};
}

// ---- the game account of the platform's account ----

SharedTask<NakamaAuthenticatorInfo> PlatformAccountSwitch::FetchPlatformTokenAsync(NakamaLoginType loginType,
                                                                                   Token token) {
  const std::string name = NakamaLoginTypeNames::ToName(loginType);
  const sdk::AuthProviderType provider = NakamaAuthProviderMapping::ToAuthProviderType(loginType);
  if (provider == sdk::AuthProviderType::None) {
    Warn("{} has no Morvik Identity provider to fetch a token from.", name);
    co_return {};
  }
  const auto fetching = co_await base::Settled(sdk::InvokeAsync([identity = needs_.identityService, provider, token] {
    return identity->GetUserAuthInfoAsync(provider, token);
  }));
  token.ThrowIfCancelled();
  const auto answer =
      fetching.Failure() ? sdk::UserAuthInfoResult::Failed(base::Describe(fetching.Failure())) : fetching.Result();
  // Without a token, the sign-in would fetch a new one, maybe for another platform account.
  if (answer.Success && answer.UserAuthInfo && !answer.UserAuthInfo->Token.empty()) {
    co_return NakamaAuthenticatorInfo::FromUserAuthInfo(answer.UserAuthInfo, loginType);
  }
  Warn("Fetching the {} token failed: {}", name, answer.Error);
  co_return {};
}

SharedTask<SessionRef> PlatformAccountSwitch::AuthenticateAsync(NakamaAuthenticatorInfo info, Token token) {
  const auto signIn = [this, info](Token limit) {
    return needs_.handler->AuthenticateWithPlatformAsyncFromAuthInfo(info, std::move(limit));
  };
  const auto signingIn =
      co_await base::Settled(WithinTimeAsync<SessionRef>(needs_.settings->ResolveInitTimeoutMs(), signIn, token));
  token.ThrowIfCancelled();
  if (!signingIn.Failure()) co_return signingIn.Result();
  Warn("{} authentication failed; the signed-in user is unchanged: {}", NakamaLoginTypeNames::ToName(info.LoginType),
       base::Describe(signingIn.Failure()));
  co_return nullptr;
}

// ---- moving the device ----

SharedTask<Result> PlatformAccountSwitch::MoveDeviceToNewUserAsync(Check change, SessionRef next, int signOutGeneration,
                                                                   Token token) {
  const auto& handler = needs_.handler;
  const std::string previous = change.NakamaUserId,
                    deviceId = NakamaDeviceId::Get(*needs_.settings, *needs_.identityService);
  const auto client = DeviceLink::TryGetAccountClient(*needs_.server);
  const auto block = handler->BlockDeviceAuthForPlatformAccountSwitch();
  if (!handler->SwitchGate()->TryEnterDeviceId()) co_return AccountCallInProgress(change);
  co_await handler->DrainDeviceIdSendsAsync(NakamaLogout::PreLogoutTimeout);
  token.ThrowIfCancelled();  // cannot be cancelled from here on
  if (!CanStillLeave(previous, signOutGeneration)) co_return SessionChanged(change);

  const DeviceLink::UnlinkOutcome unlinked = co_await DeviceLink::UnlinkAsync(client, deviceId, previous);
  if (unlinked == DeviceLink::UnlinkOutcome::StillLinked) {
    co_return Failed(change, Status::DeviceUnlinkFailed,
                     "The device could not be unlinked from user " + previous + "; nothing was switched.");
  }
  if (unlinked == DeviceLink::UnlinkOutcome::Unknown) {
    const bool isBack = co_await RestoreDeviceLinkAsync(client, deviceId, previous);
    co_return Failed(change, Status::DeviceUnlinkFailed,
                     "The device unlink from user " + previous + " did not answer; nothing was switched.", !isBack);
  }
  if (!CanStillLeave(previous, signOutGeneration)) {
    const bool isBack = co_await RestoreDeviceLinkAsync(client, deviceId, previous);
    co_return SessionChanged(change, !isBack);
  }
  handler->SwitchGate()->NoteInstalled();
  handler->ReplaceSession(next);
  const bool isLinked = co_await DeviceLink::LinkAsync(client, deviceId, next->UserId);
  co_return {.Status = Status::Switched,
             .LoginType = change.LoginType,
             .PreviousUserId = previous,
             .NewUserId = next->UserId,
             .DeviceRelinked = isLinked};
}

SharedTask<bool> PlatformAccountSwitch::RestoreDeviceLinkAsync(std::shared_ptr<IAccountClient> client,
                                                               std::string deviceId, std::string previousUserId) {
  if (needs_.handler->UserId() == previousUserId) {
    co_return co_await DeviceLink::RelinkAsync(client, deviceId, previousUserId);
  }
  Warn("The device was not linked back: user {} is no longer signed in, so its id may belong to no account.",
       previousUserId);
  co_return false;
}

// ---- announcing the new player ----

SharedTask<std::string> PlatformAccountSwitch::AnnounceAsync(SessionRef next, std::string previousUserId) {
  const auto announcing =
      co_await base::Settled(needs_.handler->ProcessAuthenticationResult(next, false, previousUserId, next));
  if (!announcing.Failure()) co_return "";
  Warn("The switch announced user {} with an error: {}", next->UserId, base::Describe(announcing.Failure()));
  co_return base::MessageOf(announcing.Failure());
}

}  // namespace server
