#include "server/accounts/linking/NakamaLinkingHandler.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/CancelLogged.h"
#include "server/auth/EmailAuthenticators.h"
#include "server/core/calls/ReadyClient.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using base::SharedTask;
using Type = NakamaLoginType;

namespace {
constexpr auto tag = "NakamaLinkingHandler";
const sdk::LogCategory& Log() { return NakamaLogger::Linking(); }
std::string Name(Type loginType) { return NakamaLoginTypeNames::ToName(loginType); }
bool IsEmail(Type loginType) { return loginType == Type::EmailPassword || loginType == Type::EmailCode; }

// Log texts for a link that was not made. Arguments: the name of the login, then the state of the conflict or the
// failure.
struct Texts {
  const char *cancelled, *failed;
};
Texts TextsOf(Type loginType) {
  if (loginType == Type::EmailPassword) return {"Email link cancelled{1}.", "Email link failed: {1}"};
  if (loginType == Type::EmailCode) return {"Email code link cancelled{1}.", "Email code link failed: {1}"};
  return {"Link cancelled for {0}{1}.", "Link failed for {0}: {1}"};
}
}  // namespace

NakamaLinkingHandler::NakamaLinkingHandler(const AccountNeeds& needs,
                                           std::shared_ptr<LinkedProvidersService> linkedProviders)
    : needs_(needs.Checked()), linkedProviders_(base::Given(std::move(linkedProviders), "linkedProviders")) {}

NakamaLinkingHandler::Authenticator NakamaLinkingHandler::GetAuthenticator(Type loginType) const {
  return needs_.GetAuthenticator(tag, loginType);
}
NakamaLinkingHandler::Authenticator NakamaLinkingHandler::GetEmailCodeAuthenticator() const {
  return std::dynamic_pointer_cast<EmailCodeNakamaAuthenticator>(GetAuthenticator(Type::EmailCode));
}

// ---- linking ----

SharedTask<LinkResult> NakamaLinkingHandler::LinkAccountAsync(Type loginType, Token token) {
  const std::string name = Name(loginType);
  Log().WarnTag(tag, "Attempting to link account to {}", name);
  if (IsEmail(loginType)) {
    Log().ErrorTag(tag,
                   "{} is not supported via LinkAccountAsync. Use LinkEmailAccountAsync or "
                   "LinkEmailAccountWithCodeAsync.",
                   name);
    co_return LinkResult::Fail;
  }
  if (loginType == Type::Device) {
    Log().ErrorTag(tag,
                   "Device login cannot be linked. Install exactly one of com.google.signin or io.morvik.play.games.");
    co_return LinkResult::Fail;
  }
  const Authenticator by = GetAuthenticator(loginType);
  if (!by) {
    Log().ErrorTag(tag, "Authenticator for {} not available.", name);
    co_return LinkResult::Fail;
  }
  const std::string linkingUserId = linkedProviders_->CurrentUserId();
  const LinkInfoFetchResult fetched =
      co_await NakamaPlatformLinkInfoFetcher::FetchAsync(needs_.identityService, loginType, token);
  if (fetched.EarlyResult == LinkResult::Fail) co_return Fail(loginType, fetched.Failure);
  if (fetched.EarlyResult) co_return RaiseAccountLinked(*fetched.EarlyResult);
  if (SignedInPlayerChangedDuringFetch(loginType, linkingUserId)) co_return Fail(loginType, {});
  co_return co_await LinkAsync(by, *fetched.Info, token);
}

bool NakamaLinkingHandler::SignedInPlayerChangedDuringFetch(Type loginType, const std::string& linkingUserId) const {
  if (linkedProviders_->CurrentUserId() == linkingUserId) return false;
  Log().ErrorTag(tag,
                 "Link to {} aborted: the signed-in player changed during the token fetch (a logout or another "
                 "sign-in); nothing was sent.",
                 Name(loginType));
  return true;
}

SharedTask<LinkResult> NakamaLinkingHandler::LinkEmailAccountAsync(std::string email, std::string password,
                                                                   Token token) {
  const Authenticator by = GetAuthenticator(Type::EmailPassword);
  if (!by) {
    Log().ErrorTag(tag, "Email password authenticator not available.");
    co_return LinkResult::Fail;
  }
  co_return co_await LinkAsync(by, NakamaAuthenticatorInfo::ForEmailPassword(email, password), token);
}

SharedTask<LinkResult> NakamaLinkingHandler::LinkEmailAccountWithCodeAsync(std::string email, std::string code,
                                                                           Token token) {
  const Authenticator by = GetEmailCodeAuthenticator();
  if (!by) {
    Log().ErrorTag(tag,
                   "Email code code-request APIs require EmailCodeNakamaAuthenticator (or a subclass). A custom "
                   "INakamaAuthenticator override of EmailCode supports AuthenticateAsync/LinkAsync only.");
    co_return LinkResult::Fail;
  }
  co_return co_await LinkAsync(by, NakamaAuthenticatorInfo::ForEmailCode(email, code), token);
}

SharedTask<LinkResult> NakamaLinkingHandler::LinkAsync(Authenticator by, NakamaAuthenticatorInfo info, Token token) {
  const Type loginType = info.LoginType;
  FollowPlayer();
  const std::string userId = userId_;
  const LinkInfo ours = lastLinkInfo_ = std::make_shared<const NakamaAuthenticatorInfo>(info);
  const auto account = needs_.handler->TryGetAnnouncedAccount();
  const base::CancellationSource until(  // the player may be asked for a code, and sign out before answering
      {token, session_.Token(), account ? account->Scope : Token()});
  const auto linking =
      co_await base::Settled(sdk::InvokeAsync([server = needs_.server, by, info, token = until.Token()] {
        return by->LinkAsync(GetReadyClient<IAccountClient>(*server), info, token);
      }));
  const bool isOurs = lastLinkInfo_ == ours;  // false if a sign-out or another link has replaced the conflict
  if (isOurs && linking.HasSucceeded() && linking.Result() == LinkResult::AnotherAccountAlreadyExists) {
    if (loginType == Type::EmailCode) {
      lastLinkInfo_ =
          std::make_shared<const NakamaAuthenticatorInfo>(NakamaAuthenticatorInfo::ForEmailCode(info.Email, ""));
    }
    NormalizeLastLinkInfoForMerge(loginType);
  } else if (isOurs) {
    ClearLastLinkInfo();
  }
  if (const std::exception_ptr error = linking.Failure()) {
    if (base::As<base::Cancelled>(error)) {
      Log().WarnTag(tag, TextsOf(loginType).cancelled, Name(loginType),
                    isOurs ? " (LastLinkInfo cleared)" : " (no pending conflict touched)");
      co_return RaiseAccountLinked(LinkResult::Cancel);
    }
    Log().ErrorTag(tag, TextsOf(loginType).failed, Name(loginType), base::Describe(error));
    co_return Fail(loginType, AccountLinkFailure::FromException(error));
  }
  if (linking.Result() == LinkResult::Fail) co_return Fail(loginType, {});
  if (linking.Result() == LinkResult::Success) {
    needs_.trackerRegistry->NotifyAccountLinkSuccess(loginType);
    if (needs_.handler->UserId() == userId) {
      co_await base::EndsWithin(linkedProviders_->RecordLinkedProviderAsync(loginType),
                                LinkedProvidersService::PatienceMs);
    }
  }
  co_return RaiseAccountLinked(linking.Result());
}

LinkResult NakamaLinkingHandler::Fail(Type loginType, const AccountLinkFailure& failure) {
  needs_.trackerRegistry->NotifyAccountLinkFailed(loginType, failure);
  return RaiseAccountLinked(LinkResult::Fail);
}
LinkResult NakamaLinkingHandler::RaiseAccountLinked(LinkResult result) const {
  const auto report = [result](const std::exception_ptr& error) {
    Log().ExceptionTag(error, tag,
                       "An OnAccountLinked subscriber threw while handling '{}'. The link result itself is unaffected.",
                       base::NameOf(result));
  };
  OnAccountLinked.RaiseReporting(report, result);
  return result;
}

// ---- the pending conflict ----

bool NakamaLinkingHandler::IsSingleUseToken(Type loginType) {
  return loginType == Type::GooglePlayGames || loginType == Type::GameCenter || loginType == Type::GoogleSignIn;
}

void NakamaLinkingHandler::NormalizeLastLinkInfoForMerge(Type loginType) {
  if (!lastLinkInfo_ || !IsSingleUseToken(loginType) || lastLinkInfo_->Token.empty()) return;
  Log().InfoTag(tag, "Dropping consumed {} token from LastLinkInfo; merge re-auth will fetch a fresh token.",
                Name(loginType));
  NakamaAuthenticatorInfo info = *lastLinkInfo_;
  info.Token.clear();
  lastLinkInfo_ = std::make_shared<const NakamaAuthenticatorInfo>(info);
}

void NakamaLinkingHandler::SetLastLinkInfo(LinkInfo info) {
  FollowPlayer();  // otherwise it would be dropped with the former player's conflict
  lastLinkInfo_ = std::move(info);
}

void NakamaLinkingHandler::FollowPlayer() {
  const std::string userId = needs_.handler->UserId();
  if (userId == userId_) return;
  userId_ = userId;
  ClearLastLinkInfo();
  CancelLogged(std::exchange(session_, base::CancellationSource()), Log(), "Linking cancellation callback threw");
}

void NakamaLinkingHandler::ResetSessionState() {
  linkedProviders_->ClearInMemoryCache();
  if (const auto manager = needs_.handler->ProviderManager()) manager->InvalidateLinkedCaches();
  FollowPlayer();
}

// ---- unlinking, and asking for links ----

SharedTask<bool> NakamaLinkingHandler::UnlinkAccountAsync(Type loginType, Token token) {
  const std::string name = Name(loginType);
  if (IsEmail(loginType)) {
    Log().ErrorTag(tag, "{} is not supported via UnlinkAccountAsync. Use UnlinkEmailAccountAsync.", name);
    co_return false;
  }
  if (loginType == Type::Device) {
    Log().ErrorTag(tag, "Device login cannot be unlinked — there is no platform identity without a Google package.");
    co_return false;
  }
  const Authenticator by = GetAuthenticator(loginType);
  if (!by) {
    Log().ErrorTag(tag, "Authenticator for {} not available.", name);
    co_return false;
  }
  co_return co_await UnlinkAsync(by, loginType, std::nullopt, "Unlink failed for {}: {}", token);
}

SharedTask<bool> NakamaLinkingHandler::UnlinkEmailAccountAsync(std::string email, Token token) {
  const Authenticator by = GetAuthenticator(Type::EmailPassword);
  if (!by) {
    Log().ErrorTag(tag, "Email authenticator not available.");
    co_return false;
  }
  const NakamaAuthenticatorInfo info{.LoginType = Type::EmailPassword, .Email = email};
  co_return co_await UnlinkAsync(by, Type::EmailPassword, info, "Email unlink failed: {1}", token);
}

SharedTask<bool> NakamaLinkingHandler::UnlinkAsync(Authenticator by, Type loginType, INakamaAuthenticator::Info info,
                                                   const char* failed, Token token) {
  const auto gate = needs_.handler->SwitchGate();
  const auto hold = gate->BeginAccountCall();
  const std::string userId = needs_.handler->UserIdTheGameKnows();  // no other player may lose a login
  const bool isAdmitted = co_await gate->AdmitAsync(PlatformAccountSwitchWaiter::AccountCall, token);
  if (!isAdmitted || needs_.handler->UserId() != userId) {
    Log().WarnTag(tag, "Unlink of {} refused: the device is moving to another account.", Name(loginType));
    co_return RaiseAccountUnlinked(false);
  }
  FollowPlayer();
  const base::CancellationSource until({token, session_.Token()});
  const auto unlinking =
      co_await base::Settled(sdk::InvokeAsync([server = needs_.server, by, info, token = until.Token()] {
        return by->UnlinkAsync(GetReadyClient<IAccountClient>(*server), info, token);
      }));
  if (unlinking.Failure()) Log().ErrorTag(tag, failed, Name(loginType), base::Describe(unlinking.Failure()));
  const bool success = unlinking.HasSucceeded() && unlinking.Result();
  if (success && needs_.handler->UserId() == userId) {
    co_await base::EndsWithin(linkedProviders_->RemoveLinkedGroupAsync(loginType), LinkedProvidersService::PatienceMs);
  }
  co_return RaiseAccountUnlinked(success);
}

bool NakamaLinkingHandler::RaiseAccountUnlinked(bool success) const {
  const auto report = [success](const std::exception_ptr& error) {
    Log().ExceptionTag(
        error, tag,
        "An OnAccountUnlinked subscriber threw while handling '{}'. The unlink result itself is unaffected.",
        success ? "True" : "False");
  };
  OnAccountUnlinked.RaiseReporting(report, success);
  return success;
}

SharedTask<bool> NakamaLinkingHandler::IsLinkedAsync(Type loginType, Token token) {
  const Authenticator by = GetAuthenticator(loginType);
  if (!by) {
    Log().ErrorTag(tag, "Authenticator for {} not available.", Name(loginType));
    co_return false;
  }
  const auto asking = co_await base::Settled(sdk::InvokeAsync([server = needs_.server, by, token] {
    return by->IsLinkedAsync(GetReadyClient<IAccountClient>(*server), token);
  }));
  if (!asking.Failure()) co_return asking.Result();
  Log().ErrorTag(tag, "IsLinked check failed for {}: {}", Name(loginType), base::Describe(asking.Failure()));
  co_return false;
}

}  // namespace server
