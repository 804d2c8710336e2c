#include "server/liveops/PostAuthInitialization.h"

#include "base/Letters.h"
#include "server/liveops/LiveOpsCaches.h"
#include "server/liveops/LiveOpsRetry.h"

namespace server {
namespace {
enum class ResolveOutcome { Skipped = 0, EmptyList = 1, Bound = 2, BindFailed = 3 };

bool IsStillCurrent(const PostAuthInitialization& run) { return !run.isCurrentUser || run.isCurrentUser(); }

// Whether the step went well. A failure that a feature can live with is logged, any other goes on to the caller.
base::SharedTask<bool> Try(base::SharedTask<> step, const sdk::LogCategory* log, std::string what,
                           std::string featureId) {
  co_await base::Settled(step).Anywhere();
  if (step.HasSucceeded()) co_return true;
  if (!PostAuthExceptionPolicy::IsRecoverable(step.Failure())) std::rethrow_exception(step.Failure());
  log->Warn("Failed to {} feature '{}' ({}): {}", what, featureId, PostAuthExceptionPolicy::Categorize(step.Failure()),
            base::MessageOf(step.Failure()));
  co_return false;
}

base::SharedTask<ResolveOutcome> ResolveContainersAsync(PostAuthInitialization run, base::CancellationToken token) {
  if (!run.instances) {
    run.log->Warn("IFeatureInstanceService is not registered. Skipping container resolution.");
    co_return ResolveOutcome::Skipped;
  }
  const auto list = co_await run.instances->List(token).Anywhere();
  if (!IsStillCurrent(run)) {
    run.log->Info("Discarding Feature Instance result for feature '{}' because the user changed.", run.featureId);
    co_return ResolveOutcome::Skipped;
  }
  if (list.IsFailure()) {
    PostAuthListFailure::ThrowOrLogSkip(list.GetError(), *run.log, run.featureId, token);
    co_return ResolveOutcome::Skipped;
  }
  const auto entries = FeatureInstanceContainerFilter::Enumerate(list.Value(), run.featureId);
  if (entries.empty()) {
    run.log->Warn("No feature instance found for featureId='{}'. Applying authoritative empty online snapshot.",
                  run.featureId);
    const auto outcome = co_await AuthoritativeEmptyOnlineSnapshot::ApplyAsync(run, token).Anywhere();
    using enum AuthoritativeEmptyOnlineSnapshot::ApplyOutcome;
    co_return outcome == UnbindFailed ? ResolveOutcome::BindFailed : ResolveOutcome::EmptyList;
  }
  if (run.associations) run.associations->UpdateFromList(entries);
  if (!IsStillCurrent(run)) co_return ResolveOutcome::Skipped;

  const auto binding = Try(run.bind(entries, token), run.log, "bind container ids for", run.featureId);
  if (!co_await binding.Anywhere()) co_return ResolveOutcome::BindFailed;
  run.log->Info("Resolved {} container(s) for feature '{}': [{}]", entries.size(), run.featureId,
                JoinedIds(FeatureInstanceContainerFilter::ContainerIds(entries)));
  co_return ResolveOutcome::Bound;
}
}  // namespace

base::SharedTask<PostAuthInitStatus> PostAuthInitializationHelper::RunAsync(PostAuthInitialization run,
                                                                            base::CancellationToken token) {
  using enum PostAuthInitStatus;
  if (run.featureId.empty()) throw base::ArgumentError("featureId is required.", "featureId");
  if (base::IsBlank(run.userId)) {
    throw base::ArgumentError("userId is required (use the same value as Nakama auth / QdParams.UserId).", "userId");
  }
  token.ThrowIfCancelled();
  if (!IsStillCurrent(run)) {
    run.log->Info("{}: post-auth initialization skipped because the user changed.", run.moduleName);
    co_return UserChanged;
  }
  run.log->Info("{}: initializing after authentication for user {}", run.moduleName, run.userId);

  const ResolveOutcome outcome = co_await ResolveContainersAsync(run, token).Anywhere();
  token.ThrowIfCancelled();
  if (!IsStillCurrent(run)) {
    run.log->Info("{}: discarding post-auth result because the user changed.", run.moduleName);
    co_return UserChanged;
  }
  if (outcome == ResolveOutcome::BindFailed) {
    run.log->Warn(
        "{} skipped: BindContainerIds failed for feature '{}'. See preceding warning for the underlying error.",
        run.syncName, run.featureId);
    co_return NotSynced;
  }
  if (outcome == ResolveOutcome::EmptyList) {
    run.log->Info("Applied authoritative empty online snapshot for featureId='{}'. Sync skipped.", run.featureId);
    co_return NoActiveInstance;
  }
  if (outcome == ResolveOutcome::Skipped && run.getContainerCount() == 0 && run.bindKept) {
    co_await Try(run.bindKept(token), run.log, "bind kept containers for", run.featureId).Anywhere();
  }
  if (run.getContainerCount() == 0) {
    run.log->Warn("{} skipped: no containers are bound for feature '{}'.", run.syncName, run.featureId);
    co_return NotSynced;
  }
  const bool isSynced = co_await run.syncAllAsync(token).Anywhere();
  if (!IsStillCurrent(run)) co_return UserChanged;
  const bool isReady = isSynced && outcome == ResolveOutcome::Bound;
  co_return isReady ? Ready : NotSynced;
}

void PostAuthListFailure::ThrowIfNotRecoverable(const sdk::Error<FeatureInstanceError>& error,
                                                const base::CancellationToken& token) {
  const std::exception_ptr& cause = error.Exception();
  if (error.GetCode() == FeatureInstanceError::RequestFailed && PostAuthExceptionPolicy::IsRecoverable(cause)) return;
  if (error.GetCode() == FeatureInstanceError::Cancelled) {
    token.ThrowIfCancelled();
    throw base::Cancelled(token, error.Message().empty() ? "The operation was cancelled." : error.Message());
  }
  if (cause) std::rethrow_exception(cause);
  throw base::InvalidOperation("Feature Instance list failed and cannot be recovered from: " + error.ToText());
}

void PostAuthListFailure::ThrowOrLogSkip(const sdk::Error<FeatureInstanceError>& error, const sdk::LogCategory& log,
                                         const std::string& featureId, const base::CancellationToken& token) {
  ThrowIfNotRecoverable(error, token);
  log.Warn("Failed to list Feature Instance for feature '{}' ({}): {}", featureId,
           PostAuthExceptionPolicy::Categorize(error.Exception()), error.Message());
}

base::SharedTask<AuthoritativeEmptyOnlineSnapshot::ApplyOutcome> AuthoritativeEmptyOnlineSnapshot::ApplyAsync(
    PostAuthInitialization run, base::CancellationToken token) {
  if (run.associations) run.associations->UpdateFromList({});
  const auto unbinding = Try(run.bind({}, token), run.log, "unbind containers for empty", run.featureId);
  if (!co_await unbinding.Anywhere()) co_return ApplyOutcome::UnbindFailed;
  if (run.emptySnapshot) {
    const auto flushing = run.emptySnapshot->ApplyEmptyOnlineSnapshotAsync(token);
    co_await Try(flushing, run.log, "flush persisted state for empty", run.featureId).Anywhere();
  }
  co_return ApplyOutcome::Applied;
}

}  // namespace server
