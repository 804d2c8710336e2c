/*
 * Decides whether the start ends because the player has to update. RunLiveCheckAsync asks the
 * server, clears or stores the cached answer, and hands an update to ResolveAsync; if the call
 * fails, a cached answer takes the same path through ConsumeCachedAsync. ResolveAsync waits for
 * the game's decision on a recommended update, but for a forced one it ends the start while the
 * resolver runs in the background. The attempts share forcedUpdateResolverUrl_, which marks that
 * the resolver has been called and holds the URL in use until ReleaseForcedUpdateWall.
 */
#include "server/core/updates/NakamaUpdateCheckRunner.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/PlatformUtils.h"
#include "server/core/tracking/NakamaLogger.h"
#include "server/core/updates/GrpcUpdateCheckClient.h"

namespace server {

NakamaUpdateCheckRunner::NakamaUpdateCheckRunner(std::shared_ptr<INakamaServer> server,
                                                 std::shared_ptr<const NakamaSettingsAsset> settings)
    : server_(base::Given(std::move(server), "server")), settings_(base::Given(std::move(settings), "settings")) {}

std::optional<MobilePlatform> NakamaUpdateCheckRunner::TryResolvePlatform(const std::string& name) {
  try {
    // An unsupported name is reported by ArgumentRangeError, which becomes an empty result; other
    // exceptions pass through.
    return MobilePlatformExtensions::FromRuntimePlatform(name);
  } catch (const base::ArgumentRangeError&) {
    NakamaLogger::Auth().Info("Update check skipped: platform '{}' is not supported.", name);
    return std::nullopt;
  }
}

// A resolver that is null, throws at the call or returns no task counts as failed.
static base::SharedTask<UpdateCheckResolution> AskAsync(NakamaUpdateCheckRunner::Resolver resolver,
                                                        UpdateCheckResponse response, base::CancellationToken token) {
  // The null check is inside the lambda, so that it fails the task just as a throw from Resolve
  // does.
  return sdk::InvokeAsync([=] { return base::Given(resolver, "resolver")->Resolve(response, token); });
}

base::SharedTask<NakamaUpdateCheckRunner::Outcome> NakamaUpdateCheckRunner::RunLiveCheckAsync(
    Resolver resolver, base::CancellationToken token) {
  const std::string version = sdk::PlatformUtils::Version();
  const std::optional<MobilePlatform> platform = TryResolvePlatform(sdk::PlatformUtils::PlatformString());
  if (!platform) co_return std::nullopt;
  const auto client = server_->TryGetClient<IUpdateCheckClient>();
  if (!client) {
    NakamaLogger::Auth().Warn(
        "UpdateCheckResolver registered but no IUpdateCheckClient is available; skipping update check.");
    co_return std::nullopt;
  }
  const auto ask = [=] { return client->UpdateCheck(*platform, version, token); };
  const auto asking = co_await base::Settled(sdk::InvokeAsync(ask));
  // Comes before the other checks, so that a cancelled start ends as cancelled whatever the call
  // returned, and touches neither the cache nor the resolver.
  token.ThrowIfCancelled();
  if (asking.WasCancelled()) std::rethrow_exception(asking.Failure());  // the server's "cancelled" is a failure
  if (asking.Failure()) co_return co_await FallBackToCacheAfterRpcFailureAsync(resolver, version, asking.Failure());

  const UpdateCheckResponse response = asking.Result();
  if (response.Action == UpdateCheckAction::None) {
    // The server asks for no update now, so an older answer must not be replayed when a later call
    // fails.
    UpdateCheckCache::Clear();
    co_return std::nullopt;
  }
  // Stored before the resolver is asked, so the answer is kept even if the resolver throws. The
  // fallback reads the cache under the same setting.
  if (settings_->updateCheckOncePerVersion) {
    UpdateCheckCache::Persist(version, response, settings_->updateCheckCacheTtlMinutes);
  }
  co_return co_await ResolveAsync(resolver, response, token, "Update check resolver threw; proceeding to auth.");
}

base::SharedTask<NakamaUpdateCheckRunner::Outcome> NakamaUpdateCheckRunner::FallBackToCacheAfterRpcFailureAsync(
    Resolver resolver, std::string version, std::exception_ptr failure) {
  NakamaLogger::Auth().Exception(failure, "Update check call failed; falling back to cache if available.");
  const auto entry = settings_->updateCheckOncePerVersion ? UpdateCheckCache::TryRead(version) : std::nullopt;
  // Without a usable entry the start goes on: a failed check alone does not block the player.
  if (!entry) co_return std::nullopt;
  NakamaLogger::Auth().Info("Replaying cached update check (age {:.1f} min, action={}) after RPC failure.",
                            entry->AgeMinutes(), base::NameOf(entry->Response.Action));
  co_return co_await ConsumeCachedAsync(resolver, *entry);
}

// Not a coroutine: it returns the task of ResolveAsync, so a cached forced update ends the start
// just as a live one does.
base::SharedTask<NakamaUpdateCheckRunner::Outcome> NakamaUpdateCheckRunner::ConsumeCachedAsync(
    Resolver resolver, UpdateCheckCacheEntry entry, base::CancellationToken token) {
  return ResolveAsync(std::move(resolver), entry.Response, std::move(token),
                      "Update check resolver threw on cached response; treating as Proceed.");
}

// The game decides about a recommended update, but only shows a forced one.
base::SharedTask<NakamaUpdateCheckRunner::Outcome> NakamaUpdateCheckRunner::ResolveAsync(Resolver resolver,
                                                                                         UpdateCheckResponse response,
                                                                                         base::CancellationToken token,
                                                                                         const char* whenItThrows) {
  if (response.Action == UpdateCheckAction::Force) co_return StartForcedUpdateResolver(resolver, response);
  const auto asking = co_await base::Settled(AskAsync(resolver, response, token));
  // A cancelled resolver ends this task as cancelled too, while a failed one is logged below and
  // lets the start go on.
  if (asking.WasCancelled()) std::rethrow_exception(asking.Failure());
  if (asking.HasFailed()) {
    NakamaLogger::Auth().Exception(asking.Failure(), whenItThrows);
    co_return std::nullopt;
  }
  // Only Block ends the start; another answer lets it continue.
  co_return asking.Result() == UpdateCheckResolution::Block ? Outcome(BuildUpdateRequiredArgs(response)) : std::nullopt;
}

NakamaInitEventArgs NakamaUpdateCheckRunner::StartForcedUpdateResolver(const Resolver& resolver,
                                                                       const UpdateCheckResponse& response) {
  // Read before the URL is set, as it decides below whether the resolver is called. If the first
  // forced answer has URL A, the resolver is called and the result carries A. If the next one has
  // B before the release, the result still carries A, a warning is logged and the resolver is not
  // called again.
  const bool isNew = !forcedUpdateResolverUrl_;
  if (isNew) forcedUpdateResolverUrl_ = response.UpdateUrl;
  // The result is built first, since the game may sign out as soon as it is asked, which removes the wall.
  const NakamaInitEventArgs result = BuildUpdateRequiredArgs({*forcedUpdateResolverUrl_, UpdateCheckAction::Force});
  if (isNew) {
    sdk::Forget(ResolveForcedUpdateInBackgroundAsync(resolver, response));
  } else if (*forcedUpdateResolverUrl_ != response.UpdateUrl) {
    NakamaLogger::Auth().Warn(
        "Force update URL changed while its resolver UI was still running; the existing wall and its URL remain "
        "authoritative for this attempt.");
  } else {
    NakamaLogger::Auth().Debug("Force update resolver is already running; reusing its update wall.");
  }
  return result;
}

// Takes its arguments by value, since it may go on after StartForcedUpdateResolver has returned.
// It is static and uses no field, so it does not need the runner to stay alive.
base::SharedTask<> NakamaUpdateCheckRunner::ResolveForcedUpdateInBackgroundAsync(Resolver resolver,
                                                                                 UpdateCheckResponse response) {
  // The empty token separates the resolver from the attempt: cancelling the start does not cancel
  // it.
  const auto showing = co_await base::Settled(AskAsync(resolver, response, {}));
  // The answer is only logged, since the result has been built without it. Block agrees with that
  // result and logs nothing.
  const sdk::LogCategory& log = NakamaLogger::Auth();
  if (showing.HasFailed()) {
    log.Exception(
        showing.Failure(),
        "Update check resolver failed while presenting a Force update; the server block remains authoritative.");
  } else if (showing.WasCancelled()) {
    log.Info(
        "Update check resolver cancelled while presenting a Force update; the server block remains authoritative.");
  } else if (showing.Result() == UpdateCheckResolution::Proceed) {
    log.Warn("Update check resolver returned Proceed for Force action; the server block remains authoritative.");
  }
}

// Forgets the URL only; a resolver that is still running is not stopped.
void NakamaUpdateCheckRunner::ReleaseForcedUpdateWall() { forcedUpdateResolverUrl_ = std::nullopt; }

// With Force and the URL "u" the message is "Forced update required by server. Update URL: u";
// with an empty URL it ends after "server". The URL is also passed on its own, so callers need not
// parse the message.
NakamaInitEventArgs NakamaUpdateCheckRunner::BuildUpdateRequiredArgs(const UpdateCheckResponse& response) const {
  std::string message = response.Action == UpdateCheckAction::Force ? "Forced update required by server"
                                                                    : "Update required (resolver returned Block)";
  if (!response.UpdateUrl.empty()) message += ". Update URL: " + response.UpdateUrl;
  return NakamaInitEventArgs(NakamaInitResult::UpdateRequired, settings_->environment, server_->UserId(), message,
                             response.UpdateUrl);
}

}  // namespace server
