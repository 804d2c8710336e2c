#include "server/accounts/platform/PlatformAccountChangeResolution.h"

#include "server/core/NakamaLogger.h"
#include "server/core/TimeLimit.h"

namespace server {

PlatformAccountChangeResolution::Resolver PlatformAccountChangeResolution::FindResolver() const {
  const Resolver resolver = PlatformAccountChangeResolverRegistry::Registered();
  const std::string& name = needs_.settings->platformAccountChangeResolverClass;
  if (!resolver && !name.empty()) {
    NakamaLogger::Auth().Error(
        "PlatformAccountChangeResolverClass '{}' is set but no resolver was registered for the player build. Register "
        "it with PlatformAccountChangeResolverRegistry before the packages start. The current account is kept.",
        name);
  }
  return resolver;
}

base::SharedTask<PlatformAccountChangeResolution::Outcome> PlatformAccountChangeResolution::ResolveAsync(
    SessionRef session, Checks changes, Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const Resolver resolver = FindResolver();
  if (!resolver) co_return {.Unresolved = changes};
  Checks unresolved;
  bool isInstalled = false;
  for (const PlatformAccountCheck& change : changes) {
    const std::string name = NakamaLoginTypeNames::ToName(change.LoginType);
    const Decision decision = co_await DecideAsync(resolver, change, token);
    log.Info("The platform account change resolver chose {} for {}.", base::NameOf(decision), name);
    if (decision != Decision::SwitchToPlatformAccount) {
      unresolved.push_back(change);
      continue;
    }
    if (!std::exchange(isInstalled, true) && needs_.handler->CurrentSession() != session) {
      needs_.handler->ReplaceSession(session);
    }
    const PlatformAccountSwitch::Outcome outcome = co_await switch_->SwitchAsync(change, false, token);
    if (token.IsCancelled()) {
      if (outcome.CompleteAnnounce) outcome.CompleteAnnounce();
      token.ThrowIfCancelled();
    }
    const PlatformAccountSwitchResult& result = outcome.Result;
    if (result.IsSwitched()) {
      co_return {
          .Switched = result, .SwitchedSession = outcome.NewSession, .CompleteBootAnnounce = outcome.CompleteAnnounce};
    }
    if (result.Status == PlatformAccountSwitchStatus::RecordCorrected) continue;
    log.Warn("The switch to the {} platform account failed ({}); the current account is kept: {}", name,
             base::NameOf(result.Status), result.Error);
    unresolved.push_back(change);
  }
  co_return {.Unresolved = unresolved};
}

// Who does not decide in time, or throws, keeps the account.
base::SharedTask<PlatformAccountChangeDecision> PlatformAccountChangeResolution::DecideAsync(
    Resolver resolver, PlatformAccountCheck change, Token token) {
  const int limitMs = needs_.settings->platformAccountDecisionTimeoutMs;
  const auto ask = [=](Token limit) { return resolver->ResolveAsync(change, std::move(limit)); };
  const base::SharedTask<Decision> deciding = WithinTimeAsync<Decision>(limitMs < 1 ? -1 : limitMs, ask, token);
  co_await base::Settled(deciding);
  token.ThrowIfCancelled();
  if (!deciding.Failure()) co_return deciding.Result();
  if (base::As<base::TimeoutError>(deciding.Failure())) {
    NakamaLogger::Auth().Warn(
        "The platform account change resolver did not decide within {} ms; the current account is kept.", limitMs);
  } else {
    NakamaLogger::Auth().Exception(deciding.Failure(),
                                   "The platform account change resolver threw; the current account is kept");
  }
  co_return Decision::KeepCurrentAccount;
}

}  // namespace server
