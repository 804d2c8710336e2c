/*
 * Passes an account conflict to a merge prompt and returns the player's choice. Without a prompt,
 * or when the prompt fails, the answer is Abort.
 */
#include "game/accounts/linkanddelete/GameAccountConflictResolver.h"

#include "base/Log.h"
#include "sdk/core/AsyncExtensions.h"

namespace game {
using base::SharedTask;
using server::AccountConflictChoice;

// Null is refused here, so an empty prompt_ can only come from the default constructor and means
// that AccountPrompts::Merge is looked up at each call.
GameAccountConflictResolver::GameAccountConflictResolver(std::shared_ptr<IAccountMergePrompt> prompt)
    : prompt_(std::move(prompt)) {
  if (!prompt_) throw base::ArgumentNullError("prompt");
}

SharedTask<AccountConflictChoice> GameAccountConflictResolver::ResolveAsync(server::AccountConflict conflict,
                                                                            base::CancellationToken token) {
  const std::shared_ptr<IAccountMergePrompt> prompt = prompt_ ? prompt_ : AccountPrompts::Merge;
  if (!prompt) {
    base::LogError(
        "Accounts: an account conflict needs a choice but no merge popup is registered "
        "(AccountsBootstrap.RegisterMergePrompt): aborting the merge");
    co_return AccountConflictChoice::Abort;
  }
  const auto choosing = co_await Settled(sdk::InvokeAsync([=] { return prompt->ChooseAsync(conflict, token); }));
  if (choosing.HasSucceeded()) co_return choosing.Result();
  // Throws if the caller's own token was cancelled. A cancellation from elsewhere goes on to the
  // log and Abort.
  if (choosing.WasCancelled()) token.ThrowIfCancelled();
  base::LogError("Accounts: the choice between two accounts failed: {}", base::Describe(choosing.Failure()));
  co_return AccountConflictChoice::Abort;
}

}  // namespace game
