#include "server/accounts/platform/PlatformAccountChangeResolution.h"

#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/CancelLogged.h"
#include "server/accounts/ExtensionLookup.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

PlatformAccountChangeResolution::Resolver PlatformAccountChangeResolution::FindResolver() const {
  Resolver resolver;
  std::string problem;
  const auto lookup = PlatformAccountChangeResolverProvider::TryGet(needs_.settings.get(), resolver, problem);
  if (lookup == PlatformAccountChangeResolverLookup::LoadFailed) {
    NakamaLogger::Auth().Error("{} The current account is kept.", problem);
  }
  return resolver;
}

base::SharedTask<PlatformAccountChangeResolution::Outcome> PlatformAccountChangeResolution::ResolveAsync(
    SessionRef session, Checks changes, Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const Resolver resolver = FindResolver();
  if (!resolver) co_return {.Unresolved = changes};
  const auto& handler = needs_.handler;
  const SessionRef before = handler->CurrentSession();
  Checks unresolved;
  for (const PlatformAccountCheck& change : changes) {
    const std::string name = NakamaLoginTypeNames::ToName(change.LoginType);
    const Decision decision = co_await DecideAsync(resolver, change, token);
    log.Info("The platform account change resolver chose {} for {}.", base::NameOf(decision), name);
    if (decision != Decision::SwitchToPlatformAccount) {
      unresolved.push_back(change);
      continue;
    }
    token.ThrowIfCancelled();
    // A session that was installed during the decision is newer than this one, and stays.
    if (before != session && handler->CurrentSession() == before) handler->ReplaceSession(session);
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

// If the resolver throws or does not decide in time, the player keeps the account.
base::SharedTask<PlatformAccountChangeDecision> PlatformAccountChangeResolution::DecideAsync(
    Resolver resolver, PlatformAccountCheck change, Token token) {
  const int limitMs = needs_.settings->platformAccountDecisionTimeoutMs;
  const base::CancellationSource wanted({token});
  const base::SharedTask<Decision> deciding =
      sdk::InvokeAsync([resolver, change, until = wanted.Token()] { return resolver->ResolveAsync(change, until); });
  const auto waiting = co_await base::Settled(base::EndsWithin(deciding, limitMs < 1 ? -1 : limitMs, token));
  token.ThrowIfCancelled();
  if (!waiting.Result()) {
    NakamaLogger::Auth().Warn(
        "The platform account change resolver did not decide within {} ms; the current account is kept.", limitMs);
    CancelLogged(wanted, NakamaLogger::Auth(), "Platform account decision cancellation callback threw");
  } else if (!deciding.Failure()) {
    co_return deciding.Result();
  } else {
    NakamaLogger::Auth().Exception(deciding.Failure(),
                                   "The platform account change resolver threw; the current account is kept");
  }
  co_return Decision::KeepCurrentAccount;
}

}  // namespace server
