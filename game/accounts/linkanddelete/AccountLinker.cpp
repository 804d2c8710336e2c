#include "game/accounts/linkanddelete/AccountLinker.h"

#include "base/Log.h"
#include "base/SharedTask.h"

namespace game {
using base::CancellationSource;
using base::CancellationToken;
using base::SharedTask;
using server::LinkOrMergeErrorCode;
using server::LinkOrMergeResult;
using server::LinkOrMergeStatus;
using server::NakamaLoginType;
using Outcome = AccountLinkOutcome;

static constexpr std::int64_t patienceMs = 5000;

AccountLinker::AccountLinker(std::shared_ptr<IAccountLinkApi> api, Conflicts resolver,
                             std::optional<double> timeoutSeconds)
    : api_(std::move(api)), resolver_(std::move(resolver)), timeout_(timeoutSeconds) {
  if (!api_) throw base::ArgumentNullError("api");
}

SharedTask<Outcome> AccountLinker::LinkAsync(NakamaLoginType loginType, CancellationToken token) {
  if (loginType == NakamaLoginType::EmailCode || loginType == NakamaLoginType::EmailPassword) {
    throw base::ArgumentError("Use LinkEmailPasswordAsync or LinkEmailCodeAsync for email.", "loginType");
  }
  const Link link = [=, this](CancellationToken until) { return api_->LinkOrMergeAsync(loginType, resolver_, until); };
  return RunAsync(loginType, link, std::move(token));
}

SharedTask<Outcome> AccountLinker::LinkEmailPasswordAsync(std::string email, std::string password,
                                                          CancellationToken token) {
  const Link link = [=, this](CancellationToken until) {
    return api_->LinkOrMergeEmailPasswordAsync(email, password, resolver_, until);
  };
  return RunAsync(NakamaLoginType::EmailPassword, link, std::move(token));
}

SharedTask<Outcome> AccountLinker::LinkEmailCodeAsync(std::string email, CancellationToken token) {
  const Link link = [=, this](CancellationToken until) {
    return api_->LinkOrMergeEmailCodeAsync(email, resolver_, until);
  };
  return RunAsync(NakamaLoginType::EmailCode, link, std::move(token));
}

static Outcome WhyEnded(const CancellationToken& token, const CancellationSource& limit, Outcome otherwise) {
  if (token.IsCancelled()) return Outcome::Cancelled;
  return limit.IsCancelled() ? Outcome::TimedOut : otherwise;
}

SharedTask<Outcome> AccountLinker::RunAsync(NakamaLoginType loginType, Link link, CancellationToken token) {
  if (linking_.exchange(true)) co_return Outcome::InProgress;
  const CancellationSource limit;
  const auto trying = co_await Settled(TryAsync(loginType, link, token, limit));
  linking_ = false;
  if (trying.HasSucceeded()) co_return trying.Result();
  if (trying.WasCancelled()) co_return WhyEnded(token, limit, Outcome::Failed);
  base::LogError("Accounts: link failed: {}", base::Describe(trying.Failure()));
  co_return Outcome::Failed;
}

static void Report(const LinkOrMergeResult& result) {
  if (result.Status != LinkOrMergeStatus::Failed) {
    return base::LogInfo("Accounts: link ended [{}]", base::NameOf(result.Status));
  }
  const std::string code = base::NameOf(result.ErrorCode);
  const bool lacksResolver = AccountLinkOutcomes::FromError(result.ErrorCode) == Outcome::ResolverMissing;
  if (!lacksResolver) return base::LogWarning("Accounts: link failed [{}]: {}", code, result.ErrorMessage);
  base::LogError(
      "Accounts: link failed [{}]: {} (set Account Conflict > Resolver Class in Nakama Settings, or pass a resolver)",
      code, result.ErrorMessage);
}

SharedTask<Outcome> AccountLinker::TryAsync(NakamaLoginType loginType, Link link, CancellationToken token,
                                            CancellationSource limit) {
  if (base::MainThread::IsKnown()) co_await base::OnMainThread();  // the server client is used on the main thread
  if (const std::optional<Outcome> ineligible = co_await CheckEligibilityAsync(loginType, token)) co_return *ineligible;
  if (timeout_) limit.CancelAfter(static_cast<std::int64_t>(*timeout_ * 1000));
  const CancellationSource either({token, limit.Token()});
  const LinkOrMergeResult result = co_await link(either.Token());
  Report(result);
  if (result.Status == LinkOrMergeStatus::Aborted) co_return WhyEnded(token, limit, Outcome::Aborted);
  co_return AccountLinkOutcomes::From(result);
}

SharedTask<std::optional<Outcome>> AccountLinker::CheckEligibilityAsync(NakamaLoginType loginType,
                                                                        CancellationToken token) {
  if (!api_->IsUserAuthenticated()) co_return Outcome::NotAuthenticated;
  if (!api_->IsLoginTypeSupported(loginType)) co_return Outcome::NotSupported;
  // Waits only a short time, since the player is waiting. Without an answer, the linking itself finds out whether the
  // login is already linked.
  const SharedTask<bool> asking = api_->IsLinkedAsync(loginType, token);
  if (co_await EndsWithin(asking, patienceMs, token) && asking.Result()) co_return Outcome::AlreadyLinked;
  co_return std::nullopt;
}

}  // namespace game
