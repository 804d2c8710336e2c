/*
 * Brings a feature's containers in line with the server after sign-in and then syncs them.
 * RunAsync first calls BindAsync, which asks the server for the feature's instances and binds
 * them, unbinds everything if there are none, or falls back to kept containers if the list is
 * unavailable. BindAsync either ends the run with a status or lets RunAsync go on to the sync.
 * Since the user can change during any wait, the steps check this again before they act on a
 * result. The policy decides which failures are logged and which end the run with an exception.
 */
#include "server/liveops/PostAuthInitialization.h"

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/Text.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/liveops/LiveOpsCaches.h"
#include "server/liveops/LiveOpsRetry.h"

namespace server {
namespace {
// Skipped means that no usable list was obtained or the user changed, and that `bind` was not
// called, so earlier bindings can still serve. BindFailed also covers a failed unbinding after an
// empty list.
enum class ResolveOutcome { Skipped = 0, EmptyList = 1, Bound = 2, BindFailed = 3 };

// Without an `isCurrentUser` callback, the user counts as unchanged.
bool IsStillCurrent(const PostAuthInitialization& run) { return !run.isCurrentUser || run.isCurrentUser(); }

// Returns whether the step succeeded. A recoverable failure is logged, any other is thrown.
base::FreeTask<bool> Try(std::function<base::SharedTask<>()> step, PostAuthModulePolicy policy, const char* failure,
                         std::string featureId) {
  const auto trying = co_await base::Settled(sdk::InvokeAsync(std::move(step)));
  if (trying.HasSucceeded()) co_return true;
  const std::exception_ptr error = trying.Failure();
  // A cancellation is rethrown without asking the policy, so that it cannot pass for a recoverable
  // failure and let the run go on.
  if (trying.WasCancelled() || !policy.IsRecoverableException(error)) std::rethrow_exception(error);
  // The template's arguments are {0} the feature, {1} the error's category and {2} its
  // description.
  policy.LogWarn(base::Format(failure, featureId, policy.CategorizeException(error), base::Describe(error)));
  co_return false;
}

base::FreeTask<ResolveOutcome> ResolveContainersAsync(PostAuthInitialization run, base::CancellationToken token) {
  if (!run.instances) {
    run.policy.LogWarn("IFeatureInstanceService is not registered. Skipping container resolution.");
    co_return ResolveOutcome::Skipped;
  }
  std::optional<IFeatureInstanceService::ListResult> answer;
  // Try reports just success or failure, so the step hands over the list through `answer`. Its
  // references stay valid because this coroutine waits for Try to finish.
  const auto ask = [&]() -> base::FreeTask<> { answer = co_await run.instances->List(token); };
  constexpr const char* unlisted = "Failed to list Feature Instance for feature '{0}' ({1}): {2}";
  if (!co_await Try(ask, run.policy, unlisted, run.featureId)) co_return ResolveOutcome::Skipped;
  const IFeatureInstanceService::ListResult& list = *answer;
  // This comes before the failure check, so a failed answer for a user who has left is dropped and
  // does not throw.
  if (!IsStillCurrent(run)) {
    run.policy.LogInfo(
        base::Format("Discarding Feature Instance result for feature '{}' because the user changed.", run.featureId));
    co_return ResolveOutcome::Skipped;
  }
  // The service can also report a failure as a value, which Try counts as a success. This call
  // either throws or logs, and after logging the run continues without a list.
  if (list.IsFailure()) {
    PostAuthListFailure::ThrowOrLogSkip(list.GetError(), run.policy, run.featureId, token);
    co_return ResolveOutcome::Skipped;
  }
  const auto entries = FeatureInstanceContainerFilter::Enumerate(list.Value(), run.featureId);
  // An empty answer is a valid statement by the server, unlike a failed request: existing bindings
  // are removed, not kept.
  if (entries.empty()) {
    run.policy.LogWarn(base::Format(
        "No feature instance found for featureId='{}'. Applying authoritative empty online snapshot.", run.featureId));
    const auto outcome = co_await AuthoritativeEmptyOnlineSnapshot::ApplyAsync(run, token);
    using enum AuthoritativeEmptyOnlineSnapshot::ApplyOutcome;
    co_return outcome == UnbindFailed ? ResolveOutcome::BindFailed : ResolveOutcome::EmptyList;
  }
  if (run.associations) run.associations->UpdateFromList(entries);
  // Last check before the bindings change, so that the old user's containers are not bound for a
  // new one.
  if (!IsStillCurrent(run)) co_return ResolveOutcome::Skipped;

  const auto bind = [&] { return run.bind(entries, token); };
  constexpr const char* unbound = "Failed to bind container ids for feature '{0}' ({1}): {2}";
  if (!co_await Try(bind, run.policy, unbound, run.featureId)) co_return ResolveOutcome::BindFailed;
  run.policy.LogInfo(base::Format("Resolved {} container(s) for feature '{}': [{}]", entries.size(), run.featureId,
                                  base::Joined(FeatureInstanceContainerFilter::ContainerIds(entries))));
  co_return ResolveOutcome::Bound;
}
}  // namespace

base::FreeTask<PostAuthInitStatus> PostAuthInitializationHelper::RunAsync(PostAuthInitialization run,
                                                                          base::CancellationToken token) {
  using enum PostAuthInitStatus;
  base::Given(run.syncAllAsync, "syncAllAsync");
  const Binding binding = co_await BindAsync(run, token);
  // A set End finishes the run without a sync, for example with NoActiveInstance after an empty
  // list.
  if (binding.End) co_return *binding.End;
  const bool isSynced = co_await run.syncAllAsync(token);
  if (!IsStillCurrent(run)) co_return UserChanged;
  // A successful sync is not enough. Example: the list request fails recoverably, two containers
  // are still bound and their sync succeeds; IsListed is false, so the status is NotSynced,
  // because the server did not confirm which containers exist.
  const bool isReady = isSynced && binding.IsListed;
  co_return isReady ? Ready : NotSynced;
}

base::FreeTask<PostAuthInitializationHelper::Binding> PostAuthInitializationHelper::BindAsync(
    PostAuthInitialization run, base::CancellationToken token) {
  using enum PostAuthInitStatus;
  if (base::IsBlank(run.featureId)) throw base::ArgumentError("featureId is required.", "featureId");
  if (base::IsBlank(run.userId)) {
    throw base::ArgumentError("userId is required (use the same value as Nakama auth / QdParams.UserId).", "userId");
  }
  base::Given(run.bind, "bind");
  base::Given(run.getContainerCount, "getContainerCount");
  token.ThrowIfCancelled();
  if (!IsStillCurrent(run)) {
    run.policy.LogInfo(base::Format("{}: post-auth initialization skipped because the user changed.", run.moduleName));
    co_return {UserChanged};
  }
  run.policy.LogInfo(base::Format("{}: initializing after authentication for user {}", run.moduleName, run.userId));

  const auto hasUserChanged = [&] {
    // Cancellation is tested before the user, so a cancelled run throws even if the user has
    // changed too.
    token.ThrowIfCancelled();
    if (IsStillCurrent(run)) return false;
    run.policy.LogInfo(base::Format("{}: discarding post-auth result because the user changed.", run.moduleName));
    return true;
  };
  const ResolveOutcome outcome = co_await ResolveContainersAsync(run, token);
  if (hasUserChanged()) co_return {UserChanged};
  if (outcome == ResolveOutcome::BindFailed) {
    run.policy.LogWarn(base::Format(run.bindFailed, run.featureId));
    co_return {NotSynced};
  }
  if (outcome == ResolveOutcome::EmptyList) {
    run.policy.LogInfo(
        base::Format("Applied authoritative empty online snapshot for featureId='{}'. Sync skipped.", run.featureId));
    co_return {NoActiveInstance};
  }
  // Kept containers are a fallback for a missing list when nothing is bound. After an empty list
  // or a failed bind they are not used, as the server's answer is known by then.
  if (outcome == ResolveOutcome::Skipped && run.getContainerCount() == 0 && run.bindKept) {
    const auto bind = [&] { return run.bindKept(token); };
    // The result of Try is not needed: the container count below shows whether anything was bound.
    co_await Try(bind, run.policy, "Failed to bind kept containers for feature '{0}' ({1}): {2}", run.featureId);
    if (hasUserChanged()) co_return {UserChanged};
  }
  // This also applies after a successful bind that left no container, since there would be nothing
  // to sync.
  if (run.getContainerCount() == 0) {
    run.policy.LogWarn(base::Format(run.nothingBound, run.featureId));
    co_return {NotSynced};
  }
  co_return {.End = {}, .IsListed = outcome == ResolveOutcome::Bound};
}

PostAuthModulePolicy::PostAuthModulePolicy(Log logInfo, Log logWarn,
                                           std::function<bool(const std::exception_ptr&)> isRecoverableException,
                                           std::function<std::string(const std::exception_ptr&)> categorizeException)
    : LogInfo(base::Given(std::move(logInfo), "logInfo")),
      LogWarn(base::Given(std::move(logWarn), "logWarn")),
      IsRecoverableException(base::Given(std::move(isRecoverableException), "isRecoverableException")),
      CategorizeException(base::Given(std::move(categorizeException), "categorizeException")) {}

// The lambdas keep the bare pointer, so the log category must outlive this policy and its copies.
// They do not use it until something is logged, so the check in the body comes early enough.
PostAuthModulePolicy::PostAuthModulePolicy(const sdk::LogCategory* log)
    : PostAuthModulePolicy([log](const std::string& text) { log->Info(text); },
                           [log](const std::string& text) { log->Warn(text); }, PostAuthExceptionPolicy::IsRecoverable,
                           PostAuthExceptionPolicy::Categorize) {
  base::Given(log, "log");
}

void PostAuthListFailure::ThrowIfNotRecoverable(const sdk::Error<FeatureInstanceError>& error,
                                                const PostAuthModulePolicy& policy,
                                                const base::CancellationToken& token) {
  const std::exception_ptr& cause = error.Exception();
  // The one case that returns: a failed request whose cause the policy accepts. A failed request
  // without a cause goes on to the InvalidOperation below.
  if (error.GetCode() == FeatureInstanceError::RequestFailed && cause && policy.IsRecoverableException(cause)) return;
  if (error.GetCode() == FeatureInstanceError::Cancelled) {
    // If the caller's token is cancelled, this throws. Otherwise the service was cancelled for
    // another reason, and the next line still reports it as a cancellation rather than a failure.
    token.ThrowIfCancelled();
    throw base::Cancelled(token, error.Message().empty() ? "The operation was cancelled." : error.Message());
  }
  // Rethrowing the cause keeps its original type for the callers.
  if (cause) std::rethrow_exception(cause);
  throw base::InvalidOperation("Feature Instance list failed and cannot be recovered from: " + error.ToText());
}

void PostAuthListFailure::ThrowOrLogSkip(const sdk::Error<FeatureInstanceError>& error,
                                         const PostAuthModulePolicy& policy, const std::string& featureId,
                                         const base::CancellationToken& token) {
  // If this returns, the error has a cause, so the category below is taken from a real exception.
  ThrowIfNotRecoverable(error, policy, token);
  policy.LogWarn(base::Format("Failed to list Feature Instance for feature '{}' ({}): {}", featureId,
                              policy.CategorizeException(error.Exception()), error.Describe()));
}

base::FreeTask<AuthoritativeEmptyOnlineSnapshot::ApplyOutcome> AuthoritativeEmptyOnlineSnapshot::ApplyAsync(
    PostAuthInitialization run, base::CancellationToken token) {
  base::Given(run.bind, "bind");
  if (run.associations) run.associations->UpdateFromList({});
  // An empty list asks `bind` to remove the feature's containers, so a `bind` implementation must
  // accept one.
  const auto unbind = [&] { return run.bind({}, token); };
  constexpr const char* bound = "Failed to unbind containers for empty feature '{0}' ({1}): {2}";
  if (!co_await Try(unbind, run.policy, bound, run.featureId)) co_return ApplyOutcome::UnbindFailed;
  // The empty state is written after the unbinding succeeded, and not if the user has changed, as
  // the write could then affect the new user's data.
  if (run.emptySnapshot && IsStillCurrent(run)) {
    const auto flush = [&] { return run.emptySnapshot->ApplyEmptyOnlineSnapshotAsync(token); };
    constexpr const char* unwritten = "Failed to flush persisted state for empty feature '{0}' ({1}): {2}";
    // A recoverable write failure is logged and the outcome stays Applied, because the containers
    // are already unbound.
    co_await Try(flush, run.policy, unwritten, run.featureId);
  }
  co_return ApplyOutcome::Applied;
}

}  // namespace server
