#pragma once
#include "game/accounts/linkanddelete/AccountPrompts.h"

namespace game {

// Called when a login belongs to another account: lets the game's merge prompt decide. If anything fails, both accounts
// stay as they are.
class GameAccountConflictResolver : public server::IAccountConflictResolver {
 public:
  GameAccountConflictResolver() = default;  // uses the prompt that is registered when ResolveAsync is called
  explicit GameAccountConflictResolver(std::shared_ptr<IAccountMergePrompt> prompt);
  base::SharedTask<server::AccountConflictChoice> ResolveAsync(server::AccountConflict conflict,
                                                               base::CancellationToken token) override;

 private:
  std::shared_ptr<IAccountMergePrompt> prompt_;
};

}  // namespace game
