#include "server/accounts/linking/NakamaLinkingHandler.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/core/NakamaLogger.h"
#include "server/core/ReadyClient.h"
#include "server/core/RpcStatus.h"

namespace server {
using Type = NakamaLoginType;

namespace {
constexpr auto tag = "NakamaLinkingHandler";
const sdk::LogCategory& Log() { return NakamaLogger::Linking(); }
std::string Name(Type loginType) { return NakamaLoginTypeNames::ToName(loginType); }
}  // namespace

NakamaLinkingHandler::Authenticator NakamaLinkingHandler::GetAuthenticator(Type loginType) const {
  auto authenticator = needs_.handler->Providers().GetAuthenticator(loginType);
  if (!authenticator) Log().ErrorTag(tag, "Authenticator for {} not available.", Name(loginType));
  return authenticator;
}

// ---- linking ----

base::SharedTask<LinkResult> NakamaLinkingHandler::LinkAccountAsync(Type loginType, Token token) {
  Log().WarnTag(tag, "Attempting to link account to {}", Name(loginType));
  if (NakamaAuthProviderMapping::ToAuthProviderType(loginType) == AuthProviderType::None) {
    Log().ErrorTag(tag, "{} is no login of the platform and cannot be linked as one.", Name(loginType));
    co_return LinkResult::Fail;
  }
  if (!GetAuthenticator(loginType)) co_return LinkResult::Fail;
  const std::string userId = needs_.handler->UserId();
  const LinkInfoFetchResult fetched =
      co_await NakamaPlatformLinkInfoFetcher::FetchAsync(needs_.identityService, loginType, token);
  if (!fetched.Info) {
    co_return fetched.EarlyResult == LinkResult::Fail ? Fail(loginType, fetched.Failure) : End(fetched.EarlyResult);
  }
  if (needs_.handler->UserId() != userId) {
    Log().ErrorTag(tag,
                   "Link to {} aborted: the signed-in player changed during the token fetch (a logout or another "
                   "sign-in); nothing was sent.",
                   Name(loginType));
    co_return Fail(loginType, {});
  }
  co_return co_await LinkAsync(*fetched.Info, token);
}

base::SharedTask<LinkResult> NakamaLinkingHandler::LinkEmailAccountAsync(std::string email, std::string password,
                                                                         Token token) {
  return LinkAsync({.LoginType = Type::EmailPassword, .Email = std::move(email), .Password = std::move(password)},
                   std::move(token));
}
base::SharedTask<LinkResult> NakamaLinkingHandler::LinkEmailAccountWithCodeAsync(std::string email, std::string code,
                                                                                 Token token) {
  return LinkAsync({.LoginType = Type::EmailCode, .Email = std::move(email), .VerificationCode = std::move(code)},
                   std::move(token));
}

base::SharedTask<LinkResult> NakamaLinkingHandler::LinkAsync(NakamaAuthenticatorInfo info, Token token) {
  if (!GetAuthenticator(info.LoginType)) co_return LinkResult::Fail;
  const LinkInfo ours = lastLinkInfo_ = std::make_shared<const NakamaAuthenticatorInfo>(info);
  const auto account = needs_.handler->TryGetAnnouncedAccount();
  const base::CancellationSource until(  // he may be asked for a code, and leave meanwhile
      {token, session_.Token(), account ? account->Scope : Token()});
  const auto linking = SendAsync(info, until.Token());
  co_await base::Settled(linking);
  const bool isConflict = linking.HasSucceeded() && linking.Result() == LinkResult::AnotherAccountAlreadyExists;
  if (lastLinkInfo_ == ours) {  // a sign-out or another link has taken it else
    info.Token = info.VerificationCode = "";
    lastLinkInfo_ = isConflict ? std::make_shared<const NakamaAuthenticatorInfo>(info) : nullptr;
  }
  if (IsCancellation(linking.Failure())) {
    Log().WarnTag(tag, "Link cancelled for {}.", Name(info.LoginType));
    co_return End(LinkResult::Cancel);
  }
  if (linking.Failure()) {
    Log().ErrorTag(tag, "Link failed for {}: {}: {}", Name(info.LoginType), base::TypeNameOf(linking.Failure()),
                   base::MessageOf(linking.Failure()));
    co_return Fail(info.LoginType, AccountLinkFailure::FromException(linking.Failure()));
  }
  if (linking.Result() == LinkResult::Fail) co_return Fail(info.LoginType, {});
  if (linking.Result() == LinkResult::Success) {
    needs_.trackerRegistry->NotifyAccountLinkSuccess(info.LoginType);
    sdk::Forget(linkedProviders_->RecordLinkedProviderAsync(info.LoginType));
  }
  co_return End(linking.Result());
}

base::SharedTask<LinkResult> NakamaLinkingHandler::SendAsync(NakamaAuthenticatorInfo info, Token token) {
  const auto client = GetReadyClient<IAccountClient>(*needs_.server);
  co_return co_await GetAuthenticator(info.LoginType)->LinkAsync(client, info, token);
}

LinkResult NakamaLinkingHandler::Fail(Type loginType, const AccountLinkFailure& failure) {
  needs_.trackerRegistry->NotifyAccountLinkFailed(loginType, failure);
  return End(LinkResult::Fail);
}
LinkResult NakamaLinkingHandler::End(LinkResult result) {
  OnAccountLinked.Raise(result);
  return result;
}

void NakamaLinkingHandler::ResetSessionState() {
  std::exchange(session_, base::CancellationSource()).Cancel();
  linkedProviders_->ClearInMemoryCache();
  ClearLastLinkInfo();
}

// ---- the rest ----

base::SharedTask<bool> NakamaLinkingHandler::UnlinkAccountAsync(Type loginType, Token token) {
  const auto authenticator = GetAuthenticator(loginType);
  if (!authenticator) co_return false;
  const auto unlink = [](auto self, auto by, Token until) -> base::SharedTask<bool> {
    co_return co_await by->UnlinkAsync(GetReadyClient<IAccountClient>(*self->needs_.server), until);
  };
  const base::CancellationSource until({token, session_.Token()});
  const base::SharedTask<bool> unlinking = unlink(shared_from_this(), authenticator, until.Token());
  co_await base::Settled(unlinking);
  if (unlinking.WasCancelled()) {
    Log().WarnTag(tag, "Unlink cancelled for {}.", Name(loginType));
  } else if (unlinking.HasFailed()) {
    Log().ErrorTag(tag, "Unlink failed for {}: {}", Name(loginType), base::MessageOf(unlinking.Failure()));
  }
  const bool success = unlinking.HasSucceeded() && unlinking.Result();
  if (success) sdk::Forget(linkedProviders_->RemoveLinkedGroupAsync(loginType));
  OnAccountUnlinked.Raise(success);
  co_return success;
}

base::SharedTask<bool> NakamaLinkingHandler::IsLinkedAsync(Type loginType, Token token) {
  const auto authenticator = GetAuthenticator(loginType);
  if (!authenticator) co_return false;
  const auto ask = [](auto self, auto by, Token until) -> base::SharedTask<bool> {
    co_return co_await by->IsLinkedAsync(GetReadyClient<IAccountClient>(*self->needs_.server), until);
  };
  const base::SharedTask<bool> asking = ask(shared_from_this(), authenticator, token);
  co_await base::Settled(asking);
  if (!asking.Failure()) co_return asking.Result();
  Log().ErrorTag(tag, "IsLinked check failed for {}: {}", Name(loginType), base::MessageOf(asking.Failure()));
  co_return false;
}

}  // namespace server
